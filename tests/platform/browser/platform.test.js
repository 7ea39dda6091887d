'use strict';
// The platform in a real browser: a page with the program of probe.cpp, and a player who is played by the browser's
// own means for tests.
const assert = require('node:assert/strict');
const crypto = require('node:crypto');
const fs = require('node:fs');
const http = require('node:http');
const path = require('node:path');
const {after, before, beforeEach, test} = require('node:test');
const {openBrowser, patience} = require('../../../web/tests/browser');

const page404 = 'no such thing';
const html = `<!doctype html><meta charset="utf-8">
<style>html, body { margin: 0; height: 100%; overflow: hidden } canvas { display: block; width: 100%; height: 100% }</style>
<canvas id="canvas"></canvas>
<script>
  var quennary = {parameters: {from: 'page'}, functions: {share: (values) => ({shared: values})}};
  var Module = {canvas: document.getElementById('canvas')};
</script>
<script src="platform-probe.js"></script>`;

let server, browser, page, cdp, address;

function answer(request, response) {
  const name = request.url.slice(1);
  if (name === '') return response.setHeader('Content-Type', 'text/html').end(html);
  if (name.startsWith('platform-probe'))
    return response.setHeader('Content-Type', name.endsWith('js') ? 'text/javascript' : 'application/wasm')
      .end(fs.readFileSync(path.join(process.env.QUENNARY_PAGE, name)));
  if (name === 'tone.mp3') return response.end(fs.readFileSync(path.join(__dirname, '..', name)));
  if (name === 'silent') return undefined;
  if (name === 'long') return response.end(Buffer.alloc(200001));
  if (name !== 'echo') return response.writeHead(404).end(page404);
  let body = '';
  request.on('data', (part) => { body += part; });
  request.on('end', () => response.end([request.method, request.headers['x-token'], request.headers['content-type'], body].join(' ')));
  return undefined;
}

/** A WebSocket that sends the first message back in two, and hangs up. */
function upgrade(request, socket) {
  const key = request.headers['sec-websocket-key'] + '258EAFA5-E914-47DA-95CA-C5AB0DC85B11';
  const accepted = crypto.createHash('sha1').update(key).digest('base64');
  socket.write(`HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: ${accepted}\r\n\r\n`);
  socket.on('error', () => {});
  socket.once('data', (frame) => {
    const text = frame.subarray(6).map((byte, index) => byte ^ frame[2 + (index % 4)]);
    for (const part of [text.subarray(0, 2), text.subarray(2)]) socket.write(Buffer.from([0x82, part.length, ...part]));
    socket.end(Buffer.from([0x88, 2, 3, 232]));
  });
}

const call = (name, values) => page.evaluate((...words) => quennary.call(...words), name, values);
const pause = (milliseconds) => new Promise((resolve) => { setTimeout(resolve, milliseconds); });

/** What the program has reported, once it holds `last`. */
async function events(last) {
  const all = [];
  for (const end = Date.now() + patience; Date.now() < end && !JSON.stringify(all).includes(JSON.stringify(last));) {
    all.push(...await call('events'));
    await pause(20);
  }
  return all;
}

async function open() {
  await page.goto(address);
  await page.waitForFunction(() => quennary.call);
  await events(['resized']);
}

before(async () => {
  server = http.createServer(answer).on('upgrade', upgrade);
  await new Promise((resolve) => { server.listen(0, '127.0.0.1', resolve); });
  address = `http://127.0.0.1:${server.address().port}/`;
  browser = await openBrowser();
  await browser.defaultBrowserContext().overridePermissions(address, ['clipboard-read', 'clipboard-write', 'clipboard-sanitized-write']);
  page = await browser.newPage();
  page.setDefaultTimeout(patience);
  cdp = await page.createCDPSession();
  await page.setViewport({width: 800, height: 600, deviceScaleFactor: 2});
  await open();
});
after(async () => {
  if (browser) await browser.close();
  server.close();
  server.closeAllConnections();
});
beforeEach(() => call('events'));

test('the canvas has the size and the density of its page', async () => {
  assert.deepEqual(await call('window'), [800, 600, 2, false]);
  await page.setViewport({width: 500, height: 400, deviceScaleFactor: 2});
  assert.deepEqual(await events(['resized']), [['resized']]);
  assert.deepEqual(await call('window'), [500, 400, 2, false]);
  await call('fullscreen', true);
  await page.waitForFunction(() => quennary.call('window')[3]);
  await call('fullscreen', false);
  await page.waitForFunction(() => !quennary.call('window')[3]);
  await page.evaluate(() => {
    const context = Module.canvas.getContext('webgl2').getExtension('WEBGL_lose_context');
    context.loseContext();
    setTimeout(() => context.restoreContext(), 50);
  });
  const seen = await events(['contextRestored']);
  assert.ok(seen.findIndex(([what]) => what === 'contextLost') >= 0);
});

test('mouse and fingers', async () => {
  await page.mouse.move(100, 100);
  await page.mouse.down();
  await page.mouse.move(900, 120); // out of the page, but held
  await page.mouse.up();
  await page.mouse.move(200, 200);
  await page.mouse.wheel({deltaY: 250});
  // Half of it, as the page has two pixels for each unit.
  assert.deepEqual(await events(['wheel', 0, 1.25]), [
    [0, 'hover', 100, 100], [0, 'began', 100, 100], [0, 'moved', 900, 120], [0, 'ended', 900, 120],
    [0, 'left', 900, 120], [0, 'hover', 200, 200], ['wheel', 0, 1.25],
  ]);
  const touch = (type, ...places) =>
    cdp.send('Input.dispatchTouchEvent', {type, touchPoints: places.map(([id, x, y]) => ({id, x, y}))});
  await touch('touchStart', [7, 10, 20]);
  await touch('touchStart', [7, 10, 20], [8, 50, 60]);
  await touch('touchMove', [7, 10, 20], [8, 50, 90]);
  await touch('touchEnd', [8, 50, 90]);
  await touch('touchEnd');
  const fingers = await events([1, 'ended', 10, 20]);
  assert.deepEqual(fingers.filter(([, phase]) => phase !== 'moved'),
    [[1, 'began', 10, 20], [2, 'began', 50, 60], [2, 'ended', 50, 90], [1, 'ended', 10, 20]]);
});

test('keys', async () => {
  await page.keyboard.down('Shift');
  await page.keyboard.press('a');
  await page.keyboard.up('Shift');
  for (const key of ['ArrowLeft', ';', 'NumpadEnter']) await page.keyboard.press(key);
  assert.deepEqual((await events(['key', 108, 'up', false, false])).filter((event) => event[2] === 'down'), [
    ['key', 16, 'down', true, false], ['key', 65, 'down', true, false], ['key', 37, 'down', false, false],
    ['key', 186, 'down', false, false], ['key', 108, 'down', false, false],
  ]);
});

test('the browser keeps its own keys', async () => {
  const leftToBrowser = (key, held) => page.evaluate((event) => {
    const canvas = document.querySelector('canvas');
    const left = canvas.dispatchEvent(new KeyboardEvent('keydown', {cancelable: true, ...event}));
    canvas.dispatchEvent(new KeyboardEvent('keyup', event));
    return left;
  }, {key, [held]: true});
  for (const [key, held] of [['f', 'ctrlKey'], ['=', 'ctrlKey'], ['a', 'ctrlKey'], ['ArrowLeft', 'altKey'], ['F3'], ['Tab']])
    assert.equal(await leftToBrowser(key, held), true, key);
  for (const key of ['f', 'ArrowLeft', 'F11']) assert.equal(await leftToBrowser(key), false, key);
  await call('startText', 0);
  assert.equal(await leftToBrowser('a', 'ctrlKey'), false, 'selects all of a text');
  await call('stopText');
});

test('text as typed, composed, pasted and filled in', async () => {
  const texts = async (last) => (await events(last)).filter(([what]) => what === 'text' || what === 'composing');
  await call('startText', 0);
  await page.keyboard.type('a1');
  await page.keyboard.press('Backspace');
  const typed = await events(['key', 8, 'up', false, false]);
  assert.deepEqual(typed.filter(([what]) => what === 'text'), [['text', 'a'], ['text', '1']]);

  for (const text of ['か', 'かん']) await cdp.send('Input.imeSetComposition', {text, selectionStart: 1, selectionEnd: 1});
  await cdp.send('Input.insertText', {text: '漢'});
  const composed = await texts(['text', '漢']);
  assert.deepEqual(composed.slice(0, 2), [['composing', 'か'], ['composing', 'かん']]);
  assert.deepEqual(composed.slice(-2), [['composing', ''], ['text', '漢']]);

  await page.keyboard.down('Control');
  await page.keyboard.press('c');
  await page.waitForFunction(async () => await navigator.clipboard.readText() === 'copied');
  await page.keyboard.press('v', {commands: ['Paste']});
  await page.keyboard.up('Control');
  assert.deepEqual(await texts(['text', 'copied']), [['text', 'copied']]);

  await call('startText', 1);
  await page.evaluate(() => {
    for (const [kind, value] of [['username', 'me'], ['current-password', 'secret']]) {
      const input = document.querySelector(`[autocomplete=${kind}]`);
      input.value = value;
      input.dispatchEvent(new Event('input'));
    }
  });
  assert.deepEqual(await texts(['text', 'me']), [['text', 'me']]);
  await call('startText', 2);
  assert.deepEqual(await texts(['text', 'secret']), [['text', 'secret']]);

  await page.mouse.click(300, 300);
  await page.keyboard.type('x');
  assert.deepEqual((await events(['key', 88, 'up', false, false])).filter(([what]) => what === 'text'), [['text', 'x']],
    'a click must not end the entry');
  await call('stopText');
  await page.keyboard.type('y');
  assert.deepEqual((await events(['key', 89, 'up', false, false])).map(([what]) => what), ['key', 'key']);
});

test('requests, connections, workers and sounds', async () => {
  for (const [name, body, reply] of [
    ['echo', 'a=1', [200, 'POST abc application/x-www-form-urlencoded a=1']],
    ['missing', '', [404, page404]],
    ['long', '', [0, 'the answer is too long']],
    ['silent', '', [0, 'nothing arrived for too long']],
  ]) {
    await call('http', {address: address + name, body});
    assert.deepEqual(await events(reply), [reply]);
  }
  await call('connect', server.address().port);
  assert.equal((await events('closed')).join(' ').replace('he llo', 'hello'), 'opened hello closed');
  await call('connect', 1);
  assert.deepEqual(await events('closed'), ['closed']);
  await call('work');
  assert.deepEqual(await events('worked'), ['worked']);
  await page.evaluate(() => {
    const {start} = AudioBufferSourceNode.prototype;
    AudioBufferSourceNode.prototype.start = function(...how) {
      quennary.heard = this.buffer.duration;
      return start.apply(this, how);
    };
  });
  const heard = () => page.waitForFunction(() => quennary.heard).then((value) => value.jsonValue());
  await call('play');
  assert.deepEqual(await events('ended'), ['ended']);
  assert.equal(await heard(), 0.2);
  await page.evaluate(() => { quennary.heard = 0; });
  await call('playFile', address + 'tone.mp3'); // decoded by the browser
  assert.deepEqual(await events('ended'), ['ended']);
  assert(await heard() > 0.05);
});

test('the page and what it keeps', async () => {
  assert.equal(await call('parameter', 'from'), 'page');
  assert.deepEqual(await call('ask', 'share'), {shared: [1, 'ü']});
  assert.equal(await call('ask', 'toString'), null);
  const id = await call('id');
  const saved = {list: [1, 'ü\u0000', 2.5]};
  assert.equal(await call('save', saved), true);
  await open();
  assert.deepEqual(await call('load'), saved);
  assert.equal(await call('id'), id);
});
