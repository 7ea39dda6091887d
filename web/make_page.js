'use strict';
// Puts the page beside the program: node make_page.js TO CONTENT
// The page gets its words, and a version, so that no browser mixes an old script with a new program. What is loaded
// is packed once for all visitors, as FILE.br and FILE.gz.
const {createHash} = require('crypto');
const fs = require('fs');
const path = require('path');
const {promisify} = require('util');
const zlib = require('zlib');

const [to, content] = process.argv.slice(2);
const read = (name) => fs.readFileSync(path.join(to, name));
const parts = ['js', 'wasm', 'data'];

async function pack(name) {
  const bytes = read(name);
  const {BROTLI_PARAM_LGWIN: window, BROTLI_PARAM_SIZE_HINT: size} = zlib.constants;
  const packed = {
    br: promisify(zlib.brotliCompress)(bytes, {params: {[window]: 24, [size]: bytes.length}}),
    gz: promisify(zlib.gzip)(bytes, {level: 9}),
  };
  for (const [ending, result] of Object.entries(packed)) fs.writeFileSync(path.join(to, `${name}.${ending}`), await result);
}

/** The texts whose keys the page names, by language. */
function pageTexts(page) {
  const keys = [...page.matchAll(/'([a-z_]+(?:\.[a-z_]+)+)'/g)].map(([, key]) => key).concat('page.no_scripts');
  return Object.fromEntries(fs.readdirSync(`${content}/locale`).map((file) => {
    const all = JSON.parse(fs.readFileSync(`${content}/locale/${file}`));
    return [path.parse(file).name, Object.fromEntries(keys.filter((key) => key in all).map((key) => [key, all[key]]))];
  }));
}

async function main() {
  await Promise.all(['quennary', 'quennary-gallery'].flatMap((name) => parts.map((part) => pack(`${name}.${part}`))));
  for (const file of fs.readdirSync(`${content}/page`)) fs.copyFileSync(`${content}/page/${file}`, path.join(to, file));
  fs.copyFileSync(`${content}/library/splash.webp`, path.join(to, 'splash.webp'));

  const pages = ['index.html', 'page.js', 'app.webmanifest'];
  const sources = pages.map((name) => fs.readFileSync(path.join(__dirname, name), 'utf8'));
  const texts = pageTexts(sources[1]);
  const hash = createHash('sha256').update(JSON.stringify([sources, texts])).update(read('splash.webp'));
  for (const part of parts) for (const name of ['quennary', 'quennary-gallery']) hash.update(read(`${name}.${part}`));
  const values = {
    version: hash.digest('hex').slice(0, 12),
    bytes: parts.reduce((sum, part) => sum + read(`quennary.${part}`).length, 0),
    texts,
    // Without scripts nobody knows the reader's language.
    noscript: Object.entries(texts).map(([language, text]) => `<p lang="${language.replace('jp', 'ja')}">${text['page.no_scripts']}</p>`).join(''),
  };
  pages.forEach((name, i) => {
    const filled = sources[i].replace(/'@(\w+)@'/g, (_, key) => JSON.stringify(values[key])).replace(/@(\w+)@/g, (_, key) => values[key]);
    fs.writeFileSync(path.join(to, name), filled);
  });
}

main();
