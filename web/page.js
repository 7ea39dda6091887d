'use strict';
// The page's side of the game. Scripts that follow this one may change `quennary.parameters` and add
// `quennary.functions`: the game is only loaded when the whole page is there.

const loading = {
  element: document.getElementById('loading'),
  bytes: {},
  total: Number('@bytes@') || 0,
  show(part, bytes) {
    this.bytes[part] = bytes;
    const loaded = Object.values(this.bytes).reduce((sum, count) => sum + count, 0);
    document.querySelector('#bar i').style.width = `${Math.min(100, (100 * loaded) / this.total)}%`;
  },
};

const quennary = {
  parameters: Object.fromEntries(new URLSearchParams(location.search)),
  /** What the game may call in the page, by name. */
  functions: {
    /** After a logout. */
    reload() {
      location.reload();
      return true;
    },
  },

  /** One line for the game's console; gives its answer, or fails with it. */
  console(line) {
    line = line.trim();
    if (!line || line.startsWith('#')) return Promise.resolve('');
    return this.started.then(() => new Promise((resolve, reject) => {
      this.answers.push({resolve, reject});
      Module.ccall('quennary_console', null, ['string'], [line]);
    }));
  },
  answers: [],

  failed(message) {
    loading.element.className = 'failed';
    document.getElementById('message').textContent = message;
  },
};
quennary.started = new Promise((resolve) => { quennary.start = resolve; });

// Payments through the test store of the game's own server, which charges nothing. A site that takes real money
// replaces `callJSEvent` and `callFacebookPayment`.

const testStore = {
  words: {
    en: {
      question: 'Test store: no money is charged. Buy this pack?', failed: 'The purchase did not work.',
      buy: 'Buy', cancel: 'Cancel', close: 'Close',
    },
    de: {
      question: 'Test-Shop: Es wird kein Geld abgebucht. Dieses Paket kaufen?', failed: 'Der Kauf hat nicht geklappt.',
      buy: 'Kaufen', cancel: 'Abbrechen', close: 'Schließen',
    },
  },
  say(key) { return (this.words[navigator.language.slice(0, 2)] ?? this.words.en)[key]; },
  selling: false,

  /** Gives the choice that was made. The browser's own confirm() would stop the game, and so lose its connection. */
  ask(question, ...choices) {
    const dialog = document.getElementById('store');
    dialog.querySelector('p').textContent = this.say(question);
    dialog.querySelector('form').replaceChildren(...choices.map((value) =>
      Object.assign(document.createElement('button'), {value, textContent: this.say(value)})));
    dialog.returnValue = '';
    dialog.showModal();
    return new Promise((resolve) => {
      dialog.addEventListener('close', () => {
        canvas.focus();
        resolve(dialog.returnValue);
      }, {once: true});
    });
  },

  /** `order` gives the address to pay at and its fields. A double tap asks once and pays once. */
  async sell(order) {
    if (this.selling) return;
    this.selling = true;
    let status;
    try {
      if (await this.ask('question', 'cancel', 'buy') === 'buy') {
        const {address, fields} = await order();
        const answer = await fetch(address, {method: 'POST', body: new URLSearchParams(fields)});
        ({status} = await answer.json());
      }
    } catch {
      await this.ask('failed', 'close');
    }
    this.selling = false;
    status ? quennary.call('setPaymentStatus', status) : quennary.call('paymentCancelled', {});
  },
};

Object.assign(quennary.functions, {
  browser: () => ({name: navigator.appName, version: navigator.appVersion}),
  leaveFullScreen() { if (document.fullscreenElement) document.exitFullscreen(); },

  callJSEvent([event, user, product]) {
    if (event !== 'payment') return;
    testStore.sell(async () => {
      const {addresses} = await (await fetch('settings.json')).json();
      if (!addresses.test_store) throw new Error('This server sells nothing.');
      return {address: `${addresses.test_store}/pay`, fields: {user, product}};
    });
  },
  callFacebookPayment([productAddress, address]) {
    testStore.sell(async () => {
      const {product} = await (await fetch(productAddress)).json();
      return {address, fields: {user: new URL(address).searchParams.get('user'), product}};
    });
  },
});

// A page that the browser keeps for the way back isn't closed: its player comes back, to the same group.
addEventListener('pagehide', ({persisted}) => quennary.call?.(persisted ? 'onPageKept' : 'onCloseGame', {}));
addEventListener('pageshow', ({persisted}) => { if (persisted) quennary.call?.('onPageBack', {}); });

const canvas = document.getElementById('canvas');
// The game listens for keys at the canvas only, so that text inputs of the page get theirs.
canvas.addEventListener('pointerdown', () => canvas.focus());
canvas.addEventListener('contextmenu', (event) => event.preventDefault());
canvas.focus();

var Module = {
  canvas,
  locateFile: (name) => `${name}?@version@`,
  quennaryReply(text, good) {
    const answer = quennary.answers.shift();
    if (answer) good ? answer.resolve(text) : answer.reject(new Error(text));
  },

  postRun() {
    if (loading.element.className) return;
    loading.element.className = 'done';
    quennary.start();
  },
  onAbort() {
    quennary.failed('The game has stopped. Please load the page again.');
  },
  /** The game's whole log comes this way, so the page's console would be full of errors that are none. */
  printErr(text) {
    const [, level] = text.match(/^\[[^\]]+\] (warning|error)?/) ?? [text, 'error'];
    console[{error: 'error', warning: 'warn'}[level] ?? 'info'](text);
  },
};

function loadingFailed(error) {
  console.error(error);
  quennary.failed('The game could not be loaded. Please try again.');
}

/**
 * Loads a part of the game and moves the bar. Each lies in the folder a second time, packed: so a third of the
 * bytes do, whatever the web server knows. Browsers that can't unpack take the plain file.
 */
async function load(name) {
  const packed = 'DecompressionStream' in window;
  const response = await fetch(Module.locateFile(packed ? `${name}.packed` : name));
  if (!response.ok) throw new Error(`${name}: ${response.status} ${response.statusText}`);
  let bytes = 0;
  const counted = response.body.pipeThrough(new TransformStream({
    transform(part, to) {
      loading.show(name, (bytes += part.length));
      to.enqueue(part);
    },
  }));
  const file = packed ? counted.pipeThrough(new DecompressionStream('gzip')) : counted;
  return new Response(file, {headers: {'Content-Type': types[name.split('.').pop()]}});
}
const types = {js: 'text/javascript', wasm: 'application/wasm', data: 'application/octet-stream'};

addEventListener('error', () => {
  if (!loading.element.className) quennary.failed('The game could not be started. Please load the page again.');
});

if (document.createElement('canvas').getContext('webgl2')) {
  const name = 'gallery' in quennary.parameters ? 'quennary-gallery' : 'quennary';
  Promise.all([
    load(`${name}.js`).then((file) => file.blob()),
    load(`${name}.wasm`).then((file) => WebAssembly.compileStreaming(file)),
    load(`${name}.data`).then((file) => file.arrayBuffer()),
    new Promise((resolve) => { addEventListener('DOMContentLoaded', resolve); }),
  ]).then(([code, program, files]) => {
    Module.getPreloadedPackage = () => files;
    Module.instantiateWasm = (imports, done) => {
      WebAssembly.instantiate(program, imports).then((instance) => done(instance, program)).catch(loadingFailed);
      return {};
    };
    const script = document.createElement('script');
    script.src = URL.createObjectURL(code);
    document.body.append(script);
  }).catch(loadingFailed);
} else {
  quennary.failed('This browser can’t show the game: it needs WebGL 2.');
}
