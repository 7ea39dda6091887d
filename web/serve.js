'use strict';
// A small web server for one folder, reached from this machine only. Browsers ask again each
// time, so a new build is seen at once.
const fs = require('fs');
const http = require('http');
const path = require('path');

const types = {
  '.css': 'text/css', '.html': 'text/html', '.jpg': 'image/jpeg', '.js': 'text/javascript',
  '.json': 'application/json', '.mp3': 'audio/mpeg', '.png': 'image/png', '.wasm': 'application/wasm',
};

/** The file that an address means, or nothing when it leads out of the folder. */
function fileFor(folder, url) {
  let name;
  try {
    name = decodeURIComponent(url.split(/[?#]/)[0]);
  } catch {
    return null;
  }
  if (name.endsWith('/')) name += 'index.html';
  const file = path.join(folder, name);
  return name.includes('\0') || !file.startsWith(folder + path.sep) ? null : file;
}

function serve(folder, port = 0) {
  folder = path.resolve(folder);
  const server = http.createServer((request, response) => {
    const file = fileFor(folder, request.url);
    fs.stat(file || '', (error, facts) => {
      if (error || !facts.isFile()) {
        response.writeHead(404).end('There is no such file.');
        return;
      }
      const tag = `"${facts.mtimeMs}-${facts.size}"`;
      const headers = {'Cache-Control': 'no-cache', ETag: tag};
      if (request.headers['if-none-match'] === tag) {
        response.writeHead(304, headers).end();
        return;
      }
      headers['Content-Type'] = types[path.extname(file)] || 'application/octet-stream';
      headers['Content-Length'] = facts.size;
      response.writeHead(200, headers);
      fs.createReadStream(file).on('error', () => response.destroy()).pipe(response);
    });
  });
  return new Promise((resolve, reject) => {
    server.on('error', reject);
    server.listen(port, '127.0.0.1', () => {
      resolve({address: `http://127.0.0.1:${server.address().port}/`, close: () => server.close()});
    });
  });
}

module.exports = {serve};
