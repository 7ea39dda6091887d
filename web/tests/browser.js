'use strict';
const {execFileSync} = require('child_process');
const puppeteer = require('puppeteer-core');

/** Chromium from the PATH, or the browser that QUENNARY_BROWSER names, drawing without a graphics card. */
function openBrowser() {
  const executablePath = process.env.QUENNARY_BROWSER || execFileSync('sh', ['-c', 'command -v chromium'], {encoding: 'utf8'}).trim();
  if (executablePath.includes('firefox')) {
    // Without a display Firefox has no WebGL: run it under Xvfb.
    const extraPrefsFirefox = {'webgl.force-enabled': true};
    return puppeteer.launch({browser: 'firefox', headless: false, executablePath, extraPrefsFirefox});
  }
  return puppeteer.launch({
    executablePath,
    pipe: true, // so that it ends with this program, however that ends
    args: [
      '--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--disable-quic', '--no-first-run',
      '--disable-background-networking', '--disable-component-update', '--disable-sync',
      // Chromium does not start as root with its sandbox.
      ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
    ],
  });
}

module.exports = {openBrowser};
