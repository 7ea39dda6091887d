'use strict';
const {execFileSync} = require('child_process');
const puppeteer = require('puppeteer-core');

/** How long a test waits for anything, in milliseconds. Without a graphics card a busy machine draws very slowly. */
const patience = 120000;

/** How long one line of a script may take, in milliseconds: some fight for minutes. */
const protocolTimeout = 900000;

/** Chromium from the PATH, or the browser that QUENNARY_BROWSER names, drawing without a graphics card. */
function openBrowser(options = []) {
  const executablePath = process.env.QUENNARY_BROWSER || execFileSync('sh', ['-c', 'command -v chromium'], {encoding: 'utf8'}).trim();
  if (executablePath.includes('firefox')) {
    // Without a display Firefox has no WebGL: run it under Xvfb.
    const extraPrefsFirefox = {'webgl.force-enabled': true};
    return puppeteer.launch({browser: 'firefox', headless: false, executablePath, extraPrefsFirefox, protocolTimeout});
  }
  return puppeteer.launch({
    executablePath,
    timeout: patience,
    protocolTimeout,
    // Tabs in the background are slowed down as they are for players.
    ignoreDefaultArgs: [
      '--disable-background-timer-throttling', '--disable-backgrounding-occluded-windows', '--disable-renderer-backgrounding',
    ],
    pipe: true, // so that it ends with this program, however that ends
    args: [
      '--screen-info={1920x1080}', // or it says 800x600, for which the game takes the art of small phones
      '--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--disable-quic', '--no-first-run',
      '--disable-background-networking', '--disable-component-update', '--disable-sync',
      // It needs namespaces, which containers forbid, and only pages of this project are opened.
      '--no-sandbox', ...options,
    ],
  });
}

module.exports = {openBrowser, patience};
