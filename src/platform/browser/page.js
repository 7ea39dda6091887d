// What the page around the game offers: functions, parameters, facts about the device, its storage.
mergeInto(LibraryManager.library, {
  $gamePage__deps: ['$stringToNewUTF8', 'free'],
  $gamePage: function() {
    return typeof quennary === 'object' ? quennary : {};
  },

  /** Lets the page call `quennary.call(name, arguments)`. */
  web_page_open__deps: ['$gamePage'],
  web_page_open: function(receive) {
    gamePage().call = (name, values) => {
      const words = [String(name), JSON.stringify(values === undefined ? null : values)].map(stringToNewUTF8);
      try {
        const answer = {{{ makeDynCall('iii', 'receive') }}}(...words);
        const result = JSON.parse(UTF8ToString(answer));
        _free(answer);
        return result;
      } finally {
        words.forEach((word) => _free(word));
      }
    };
  },
  /** JSON text, or null when there is no such thing. */
  web_page_ask__deps: ['$gamePage'],
  web_page_ask: function(part, name, values) {
    const {parameters, functions} = gamePage();
    name = UTF8ToString(name);
    const own = (from) => (from && Object.prototype.hasOwnProperty.call(from, name) ? from[name] : undefined);
    let answer;
    if (part === 0) answer = own(parameters || Object.fromEntries(new URLSearchParams(location.search)));
    if (part === 1) answer = location.href;
    if (part === 3) answer = typeof own(functions) === 'function';
    if (part === 2 && typeof own(functions) === 'function') {
      try {
        answer = functions[name](JSON.parse(UTF8ToString(values)));
      } catch (error) {
        console.error(`the page's ${name}: ${error.message}`);
      }
    }
    const text = JSON.stringify(answer);
    return text === undefined ? 0 : stringToNewUTF8(text);
  },

  /** The answer to a line for the debug console. */
  web_page_answer: function(text, good) {
    if (Module.quennaryReply) Module.quennaryReply(UTF8ToString(text), Boolean(good));
  },

  web_storage_names__deps: ['$stringToNewUTF8'],
  web_storage_names: function() {
    try {
      return stringToNewUTF8(JSON.stringify(Object.keys(localStorage).filter((name) => name.startsWith('quennary/'))));
    } catch (error) {
      console.warn(`nothing can be kept on this page: ${error.message}`);
      return stringToNewUTF8('[]');
    }
  },
  /** Files are kept as texts with one character for each byte. -1 when there is none. */
  web_storage_size: function(name) {
    try {
      const text = localStorage.getItem(UTF8ToString(name));
      return text === null ? -1 : text.length;
    } catch (error) {
      return -1;
    }
  },
  web_storage_read: function(name, to) {
    const text = localStorage.getItem(UTF8ToString(name));
    for (let i = 0; i < text.length; ++i) HEAPU8[to + i] = text.charCodeAt(i);
  },
  web_storage_write: function(name, bytes, size) {
    const parts = [];
    for (let at = bytes; at < bytes + size; at += 8192)
      parts.push(String.fromCharCode(...HEAPU8.subarray(at, Math.min(at + 8192, bytes + size))));
    try {
      localStorage.setItem(UTF8ToString(name), parts.join(''));
      return true;
    } catch (error) {
      console.warn(`${UTF8ToString(name)} can't be kept: ${error.message}`);
      return false;
    }
  },
  web_storage_remove: function(name) {
    try {
      localStorage.removeItem(UTF8ToString(name));
      return true;
    } catch (error) {
      return false;
    }
  },

  web_device_facts__deps: ['$stringToNewUTF8'],
  web_device_facts: function() {
    const agent = navigator.userAgent;
    const system = /Windows NT [\d.]+|Android [\d.]+|(?:iPhone )?OS [\d_]+ like|Mac OS X [\d_.]+|CrOS|Linux/.exec(agent);
    return stringToNewUTF8(JSON.stringify({
      language: navigator.language.slice(0, 2),
      system: system ? system[0].replace(/(?:iPhone )?OS ([\d_]+) like/, 'iOS $1').replaceAll('_', '.') : navigator.platform,
      touch: matchMedia('(pointer: coarse)').matches,
      width: Math.round(window.screen.width * devicePixelRatio),
      height: Math.round(window.screen.height * devicePixelRatio),
      // How large a unit of the page is on phones and tablets is for their makers to say: about this.
      dots: (matchMedia('(pointer: coarse)').matches ? 160 : 96) * devicePixelRatio,
      from: document.referrer && new URL(document.referrer).hostname,
    }));
  },
  web_device_open: function(address) { window.open(UTF8ToString(address), '_blank', 'noopener'); },
  web_device_copy: function(text) {
    if (navigator.clipboard) navigator.clipboard.writeText(UTF8ToString(text)).catch((error) => console.warn(error.message));
  },
  $makeGameWakeLock: function() {
    let wanted = false;
    let lock = Promise.resolve(null);
    const ask = () => {
      if (wanted && navigator.wakeLock && !document.hidden) lock = navigator.wakeLock.request('screen').catch(() => null);
    };
    // Browsers take it back from pages that are hidden.
    document.addEventListener('visibilitychange', ask);
    return (awake) => {
      if (awake === wanted) return;
      wanted = awake;
      if (awake) ask();
      else lock.then((held) => held && held.release());
    };
  },
  $gameWakeLock: '=makeGameWakeLock()',
  $gameWakeLock__deps: ['$makeGameWakeLock'],
  web_device_awake: function(awake) { gameWakeLock(Boolean(awake)); },
  web_device_awake__deps: ['$gameWakeLock'],
});
