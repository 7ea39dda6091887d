'use strict';
const assert = require('assert');
const {execFileSync, spawn} = require('child_process');
const fs = require('fs');
const {test} = require('node:test');
const os = require('os');
const path = require('path');
const {openBrowser} = require('./browser');

const project = path.join(__dirname, '../..');
const programs = process.env.QUENNARY_PROGRAMS;

/** A server with a world of its own that hands out the game. Words are all the content it has: that will do. */
async function startServer(folder) {
  execFileSync(`${programs}/content-tool`,
    ['--recipes', `${project}/content`, '--only', 'texts', '--out', `${folder}/content`], {stdio: 'ignore'});
  const server = spawn(`${programs}/quennary-server`,
    ['--quiet', '--data', `${folder}/data`, '--content', `${folder}/content`, '--client', process.env.QUENNARY_PAGE],
    {stdio: ['ignore', 'pipe', 'inherit']});
  const ready = await new Promise((resolve, reject) => {
    server.stdout.once('data', resolve);
    server.once('exit', () => reject(new Error('the server did not start')));
  });
  return {address: `http://127.0.0.1:${JSON.parse(ready).web}/`, stop: () => server.kill()};
}

test('a new player gets into space, and comes back as the same', async () => {
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'quennary-browser-'));
  let server, browser;
  try {
    server = await startServer(folder);
    browser = await openBrowser();
    // The script that the desktop program is tested with.
    let page;
    for (const line of fs.readFileSync(`${project}/tests/scripts/shell/first_start.txt`, 'utf8').split('\n')) {
      if (!line || line.startsWith('#')) continue;
      if (line === 'play') {
        page = await browser.newPage();
        await page.goto(server.address);
      } else if (line === 'leave') {
        await page.close();
      } else {
        await page.evaluate((text) => quennary.console(text), line);
      }
    }
    assert.strictEqual(await page.evaluate(() => quennary.console('get connected')), 'true');
    // Who logs out leaves a fresh page to the next player.
    await Promise.all([page.waitForNavigation(), page.evaluate(() => { quennary.console('account logout'); })]);
    await page.evaluate(() => quennary.console('wait-for guest_btn 60'));
  } finally {
    await browser?.close();
    server?.stop();
    fs.rmSync(folder, {recursive: true, force: true});
  }
});
