'use strict';
// A browser joins a public server: node friend.js ADDRESS KEY
// KEY is the SHA-256 digest of the one public key that it accepts from servers it doesn't know.
const {openBrowser, patience} = require('./browser');

async function main([address, key]) {
  const browser = await openBrowser([`--ignore-certificate-errors-spki-list=${key}`]);
  try {
    const page = await browser.newPage();
    page.setDefaultTimeout(patience);
    const problems = [];
    page.on('console', (message) => message.type() === 'error' && problems.push(message.text()));
    await page.goto(address);
    for (const line of ['wait-for guest_btn 120', 'tap guest_btn', 'until state space 120', 'until ready true 120'])
      await page.evaluate((text) => quennary.console(text), line);
    if (problems.length) throw new Error(problems.join('\n'));
  } finally {
    await browser.close();
  }
}

main(process.argv.slice(2));
