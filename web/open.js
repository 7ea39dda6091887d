'use strict';
// Opens the game in the browser: node open.js ADDRESS [options of the game]
// The options go into the address: "--gallery text --as iphone" is "?gallery=text&as=iphone".
const {spawn} = require('child_process');

const [address, ...words] = process.argv.slice(2);
const parameters = new URLSearchParams();
for (let i = 0; i < words.length; ++i) {
  const name = words[i].replace(/^--/, '');
  const hasValue = i + 1 < words.length && !words[i + 1].startsWith('--');
  parameters.set(name, hasValue ? words[++i] : '1');
}
const page = words.length ? `${address}?${parameters}` : address;

console.log(`The game is at ${page}\nCtrl+C ends it.`);
if (process.env.DISPLAY || process.env.WAYLAND_DISPLAY)
  spawn('xdg-open', [page], {stdio: 'ignore', detached: true}).on('error', () => {}).unref();
