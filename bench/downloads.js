'use strict';
// What a new player's browser downloads until the first button and until the ship flies, and at the next visit:
//
//   node bench/downloads.js [--slow] [--phone] [--files]
//
// Run it from the project's root after tools/content and the builds "release" and "web". --slow has a line of
// 1.6 Mbit/s and 150 ms; --phone plays on a small touch screen; --files names every file with its size.
const programs = process.env.QUENNARY_PROGRAMS ??= `${process.cwd()}/build/release`;
process.env.QUENNARY_PAGE ??= `${process.cwd()}/build/web`;
const {openBrowser, patience} = require('../web/tests/browser');
const {project, startWorld} = require('../web/tests/world');

const slowLine = {offline: false, latency: 150, downloadThroughput: 1.6e6 / 8, uploadThroughput: 0.75e6 / 8};
const phone = {width: 844, height: 390, isMobile: true, hasTouch: true};

function kindOf(name) {
  if (/^(quennary|page|splash)\.|^$/.test(name)) return 'program';
  if (/\.(atf|png|jpg)$/.test(name)) return 'pictures';
  return name.includes('sounds/') ? 'sounds' : 'descriptions and words';
}

async function visit(visitor, title, enter) {
  const page = await visitor.newPage();
  page.setDefaultTimeout(patience);
  const devtools = await page.createCDPSession();
  if (process.argv.includes('--phone')) {
    await page.setViewport(phone);
  } else {
    await devtools.send('Emulation.setDeviceMetricsOverride',
      {width: 1280, height: 720, screenWidth: 1920, screenHeight: 1080, deviceScaleFactor: 1, mobile: false});
  }
  await devtools.send('Network.enable');
  if (process.argv.includes('--slow')) await devtools.send('Network.emulateNetworkConditions', slowLine);
  const names = new Map(), files = [];
  devtools.on('Network.requestWillBeSent', ({requestId, request}) => {
    names.set(requestId, new URL(request.url).pathname.replace(/^\/(storage\/)?/, ''));
  });
  devtools.on('Network.loadingFinished', ({requestId, encodedDataLength}) => {
    files.push({name: names.get(requestId), bytes: encodedDataLength});
  });
  const began = Date.now();
  const report = (moment) => {
    const sums = {};
    for (const {name, bytes} of files) sums[kindOf(name)] = (sums[kindOf(name)] ?? 0) + bytes / 1e6;
    const all = Object.values(sums).reduce((sum, part) => sum + part, 0);
    const parts = Object.entries(sums).map(([kind, part]) => `${kind} ${part.toFixed(1)}`).join(', ');
    console.log(`${title}, ${moment}: ${all.toFixed(1)} MB (${parts}) after ${((Date.now() - began) / 1000).toFixed(1)} s`);
  };
  await page.goto(world.address);
  // The page itself is there when its picture is.
  report('first picture');
  const game = (line) => page.evaluate((text) => quennary.console(text), line);
  await enter(game, report);
  await game('until state space 120');
  await game('until ready true 120');
  report('flying');
  if (process.argv.includes('--files'))
    for (const {name, bytes} of files.sort((a, b) => b.bytes - a.bytes)) console.log(`${(bytes / 1e3).toFixed(0).padStart(8)} kB ${name}`);
  console.log('startup', await game('get startup'));
  await page.close();
}

let world;
(async () => {
  world = await startWorld(`${project}/build/content`);
  const browser = await openBrowser();
  try {
    const visitor = await browser.createBrowserContext();
    await visit(visitor, 'first visit', async (game, report) => {
      await game('wait-for guest_btn 120');
      report('first button');
      await game('tap guest_btn');
    });
    await visit(visitor, 'next visit', async () => {});
  } finally {
    await browser.close();
    await world.stop();
  }
})();
