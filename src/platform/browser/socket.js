// WebSockets for socket.cpp.
mergeInto(LibraryManager.library, {
  $makeGameLines: function() {
    const lines = new Map();
    let last = 0;
    return {
      open(address) {
        const line = {parts: [], offset: 0, state: 0, reason: ''};
        lines.set(++last, line);
        const closed = (reason) => {
          if (line.state !== 2) line.reason = reason;
          line.state = 2;
        };
        try {
          line.socket = new WebSocket(address);
        } catch (error) {
          closed(error.message);
          return last;
        }
        line.socket.binaryType = 'arraybuffer';
        line.socket.onopen = () => { line.state = 1; };
        line.socket.onmessage = ({data}) => {
          if (data instanceof ArrayBuffer && data.byteLength) line.parts.push(new Uint8Array(data));
        };
        line.socket.onclose = ({code, reason}) => closed(`closed with ${code} ${reason}`);
        return last;
      },
      get: (number) => lines.get(number),
      close(number) {
        const {socket} = lines.get(number);
        lines.delete(number);
        if (socket) socket.close();
      },
    };
  },
  $gameLines: '=makeGameLines()',
  $gameLines__deps: ['$makeGameLines', '$stringToNewUTF8'],

  web_line_open: function(address) { return gameLines.open(UTF8ToString(address)); },
  web_line_open__deps: ['$gameLines'],
  web_line_state: function(number) { return gameLines.get(number).state; },
  web_line_read: function(number, to, room) {
    const line = gameLines.get(number);
    let count = 0;
    while (count < room && line.parts.length) {
      const part = line.parts[0].subarray(line.offset, line.offset + room - count);
      HEAPU8.set(part, to + count);
      count += part.length;
      line.offset += part.length;
      if (line.offset < line.parts[0].length) break;
      line.parts.shift();
      line.offset = 0;
    }
    return count;
  },
  web_line_send: function(number, bytes, size, most) {
    const {socket} = gameLines.get(number);
    if (socket.readyState !== 1 || socket.bufferedAmount + size > most) return false;
    socket.send(HEAPU8.slice(bytes, bytes + size));
    return true;
  },
  web_line_reason: function(number) { return stringToNewUTF8(gameLines.get(number).reason); },
  web_line_close: function(number) { gameLines.close(number); },
});
