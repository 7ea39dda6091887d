'use strict';
const {execFileSync, spawn} = require('child_process');
const {once} = require('events');
const fs = require('fs');
const net = require('net');
const os = require('os');
const path = require('path');
const readline = require('readline');

const project = path.join(__dirname, '../..');
const programs = process.env.QUENNARY_PROGRAMS;

function linesOf(stream) {
  const lines = readline.createInterface({input: stream})[Symbol.asyncIterator]();
  return async () => {
    const {value} = await lines.next();
    if (value === undefined) throw new Error('the server has ended');
    return JSON.parse(value);
  };
}

/**
 * A server with a world of its own that hands out the game. Words are all the content it has, which spares the
 * browser the drawing, unless `store` or QUENNARY_CONTENT names a whole store.
 */
async function startWorld(store = process.env.QUENNARY_CONTENT) {
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'quennary-browser-'));
  const content = store ?? `${folder}/content`;
  if (!store) {
    execFileSync(`${programs}/content-tool`, ['--recipes', `${project}/content`, '--only', 'texts', '--out', content],
      {stdio: 'ignore'});
  }
  const server = spawn(`${programs}/quennary-server`,
    ['--quiet', '--data', `${folder}/data`, '--content', content, '--client', process.env.QUENNARY_PAGE, '--control', '0'],
    {stdio: ['ignore', 'pipe', 'inherit']});
  const ports = await linesOf(server.stdout)();
  const line = net.connect(ports.control, '127.0.0.1');
  const nextAnswer = linesOf(line);
  return {
    address: `http://127.0.0.1:${ports.web}/`,
    /** One command for the server's control line. */
    async control(command) {
      line.write(`${command}\n`);
      const {ok, result, error} = await nextAnswer();
      if (!ok) throw new Error(`${command}: ${error}`);
      return result;
    },
    async stop() {
      line.end();
      if (server.kill()) await once(server, 'exit');
      fs.rmSync(folder, {recursive: true, force: true});
    },
  };
}

module.exports = {project, startWorld};
