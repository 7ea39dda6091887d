'use strict';
// A web server that knows nothing of packed files, as any host of the folder may be.

const fs = require('fs');
const http = require('http');
const path = require('path');

const types = {'.html': 'text/html', '.js': 'text/javascript', '.wasm': 'application/wasm'};

function serve(folder) {
  const server = http.createServer((request, response) => {
    const {pathname} = new URL(request.url, 'http://localhost');
    const file = path.join(folder, pathname.endsWith('/') ? `${pathname}index.html` : pathname);
    fs.readFile(file, (error, bytes) => {
      const type = types[path.extname(file)] ?? 'application/octet-stream';
      response.writeHead(error ? 404 : 200, {'Content-Type': type}).end(bytes);
    });
  });
  return new Promise((resolve) => {
    server.listen(0, '127.0.0.1', () => {
      resolve({address: `http://127.0.0.1:${server.address().port}/`, close: () => server.close()});
    });
  });
}

module.exports = {serve};
