'use strict';
const assert = require('assert');
const {after, afterEach, before, test} = require('node:test');
const {openBrowser, patience} = require('./browser');
const {serve} = require('./serve');

let browser;
let server;
before(async () => {
  server = await serve(process.env.QUENNARY_PAGE);
  browser = await openBrowser();
});
after(async () => {
  await browser?.close();
  server?.close();
});

// A game that is left running takes the machine from the next test.
afterEach(async () => Promise.all((await browser.pages()).slice(1).map((page) => page.close())));

/** A new page, and what went wrong in it. */
async function newPage() {
  const page = await browser.newPage();
  page.setDefaultTimeout(patience);
  await page.setViewport({width: 1024, height: 700});
  const problems = [];
  page.on('pageerror', (error) => problems.push(String(error)));
  page.on('console', (message) => message.type() === 'error' && problems.push(message.text()));
  return {page, problems};
}

async function openGame(address) {
  const {page, problems} = await newPage();
  await page.goto(server.address + address);
  await page.waitForSelector('#loading.done').catch((error) => {
    throw new Error(`${error.message}\n${problems.join('\n')}`);
  });
  return {page, problems, command: (line) => page.evaluate((text) => quennary.console(text), line)};
}

/** Share of the picture's most frequent colour, 0 to 1. */
async function dullness(page) {
  await page.waitForFunction(() => getComputedStyle(document.getElementById('loading')).opacity === '0');
  const picture = await page.screenshot({encoding: 'base64'});
  return page.evaluate(async (data) => {
    const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${data}`)).blob());
    const context = new OffscreenCanvas(image.width, image.height).getContext('2d');
    context.drawImage(image, 0, 0);
    const counts = new Map();
    for (const colour of new Uint32Array(context.getImageData(0, 0, image.width, image.height).data.buffer))
      counts.set(colour, (counts.get(colour) || 0) + 1);
    return Math.max(...counts.values()) / (image.width * image.height);
  }, picture);
}

test('the game draws, takes commands and leaves the page its keys', async () => {
  const {page, problems, command} = await openGame('?gallery=1');
  await command('wait-for text:Quennary 120');
  const share = await dullness(page);
  assert(share < 0.99, `${share} of the picture is one colour`);
  await assert.rejects(command('tap nothing-of-this-name'), /failed: tap/);

  await page.evaluate(() => {
    const input = document.createElement('input');
    input.style = 'position: fixed; right: 0; bottom: 0';
    document.body.append(input);
  });
  await page.click('input');
  await page.keyboard.type('hello');
  assert.strictEqual(await page.$eval('input', (input) => input.value), 'hello');
  await page.mouse.click(600, 400);
  assert.strictEqual(await page.evaluate(() => document.activeElement.id), 'canvas');
  assert.deepStrictEqual(problems, []);
});

test('little travels before the game begins', async () => {
  const {page} = await newPage();
  await page.setCacheEnabled(false);
  const devtools = await page.createCDPSession();
  await devtools.send('Network.enable');
  let bytes = 0;
  devtools.on('Network.loadingFinished', (file) => { bytes += file.encodedDataLength; });
  await page.goto(server.address);
  await page.waitForSelector('#loading.done');
  assert(bytes > 1e6 && bytes < 4e6, `${bytes} bytes`);
});

test('a game that can’t be loaded says so in the player’s language, and is loaded again', async () => {
  const {page} = await newPage();
  await page.evaluateOnNewDocument(() => Object.defineProperty(navigator, 'language', {value: 'de-AT'}));
  await page.setRequestInterception(true);
  let lost = true;
  page.on('request', (request) => (lost && request.url().includes('.wasm') ? request.abort() : request.continue()));
  await page.goto(server.address);
  await page.waitForSelector('#loading.failed');
  assert.match(await page.$eval('#message', (message) => message.textContent), /konnte nicht geladen werden/);
  assert.strictEqual(await page.evaluate(() => document.documentElement.lang), 'de');
  lost = false;
  await page.click('#again');
  await page.waitForSelector('#loading.done');
});

test('without scripts the page says what is missing', async () => {
  const {page} = await newPage();
  await page.setJavaScriptEnabled(false);
  await page.goto(server.address);
  assert.match(await page.$eval('#loading', (loading) => loading.innerText), /needs JavaScript.*/);
});
