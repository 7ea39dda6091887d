'use strict';
// Serves the browser build and opens it: node play.js FOLDER [options of the game]
// The options go into the address: "--gallery text --as iphone" is "?gallery=text&as=iphone".
const {spawn} = require('child_process');
const {serve} = require('./serve');

// The same port each time, since browsers keep logins and settings for each address.
const port = 8717;

function query(words) {
  const parameters = new URLSearchParams();
  for (let i = 0; i < words.length; ++i) {
    const name = words[i].replace(/^--/, '');
    const hasValue = i + 1 < words.length && !words[i + 1].startsWith('--');
    parameters.set(name, hasValue ? words[++i] : '1');
  }
  const text = parameters.toString();
  return text && `?${text}`;
}

async function main([folder, ...options]) {
  const {address} = await serve(folder, port).catch((error) => {
    if (error.code !== 'EADDRINUSE') throw error;
    return serve(folder);
  });
  const page = address + query(options);
  console.log(`The game is at ${page}\nCtrl+C ends it.`);
  if (process.env.DISPLAY || process.env.WAYLAND_DISPLAY)
    spawn('xdg-open', [page], {stdio: 'ignore', detached: true}).on('error', () => {}).unref();
}

main(process.argv.slice(2));
