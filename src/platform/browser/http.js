// Requests for transfers.cpp. Each has a number; the program asks how far it is.
mergeInto(LibraryManager.library, {
  $makeGameRequests: function() {
    const requests = new Map();
    let last = 0;

    async function run(request, address, options, most) {
      try {
        const response = await fetch(address, options);
        request.total = Number(response.headers.get('Content-Length')) || 0;
        const reader = response.body ? response.body.getReader() : {read: async () => ({done: true})};
        for (let part; !(part = await reader.read()).done;) {
          request.parts.push(part.value);
          request.received += part.value.length;
          if (request.received > request.total) request.total = 0;  // it was packed
          if (request.received <= most) continue;
          request.stopper.abort();
          throw new Error('the answer is too long');
        }
        request.status = response.status;
      } catch (error) {
        request.error = error.message || 'no answer';
      }
      request.done = true;
    }

    return {
      start(address, headers, body, most) {
        const request = {stopper: new AbortController(), parts: [], received: 0, total: 0, status: 0, done: false, error: ''};
        requests.set(++last, request);
        const method = body ? 'POST' : 'GET';
        // Browsers send this header by themselves when told so. Given by a page, it would make them ask another host
        // for leave first, which no plain store of files grants.
        const cache = headers.pragma ? 'no-store' : 'default';
        delete headers.pragma;
        run(request, address, {method, headers, body, cache, credentials: 'omit', signal: request.stopper.signal}, most);
        return last;
      },
      get: (number) => requests.get(number),
      stop(number) {
        requests.get(number).stopper.abort();
        requests.delete(number);
      },
    };
  },
  $gameRequests: '=makeGameRequests()',
  $gameRequests__deps: ['$makeGameRequests', '$stringToNewUTF8'],

  web_http_start: function(address, headers, body, size, most) {
    return gameRequests.start(UTF8ToString(address), JSON.parse(UTF8ToString(headers)),
      size ? HEAPU8.slice(body, body + size) : undefined, most);
  },
  web_http_start__deps: ['$gameRequests'],
  /** Writes bytes received, bytes expected and status; true when it has ended. */
  web_http_state: function(number, numbers) {
    const request = gameRequests.get(number);
    HEAPF64.set([request.received, request.total, request.status], numbers >> 3);
    return request.done;
  },
  web_http_body: function(number, to) {
    for (const part of gameRequests.get(number).parts) {
      HEAPU8.set(part, to);
      to += part.length;
    }
  },
  web_http_error: function(number) { return stringToNewUTF8(gameRequests.get(number).error); },
  web_http_stop: function(number) { gameRequests.stop(number); },
});
