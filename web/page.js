'use strict';
// The page's side of the game. Scripts that follow this one may change `quennary.parameters` and add
// `quennary.functions`: the game is only loaded when the whole page is there.

const loadingFailed = 'The game could not be loaded. Please try again.';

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
  functions: {},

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

  // Loads the program with a progress bar, and whatever type the web server gives the file.
  instantiateWasm(imports, done) {
    (async () => {
      const response = await fetch(Module.locateFile('quennary.wasm'));
      if (!response.ok) throw new Error(`${response.status} ${response.statusText}`);
      let bytes = 0;
      const counted = response.body.pipeThrough(new TransformStream({
        transform(part, to) {
          loading.show('program', (bytes += part.length));
          to.enqueue(part);
        },
      }));
      const headers = {'Content-Type': 'application/wasm'};
      const {instance, module} = await WebAssembly.instantiateStreaming(new Response(counted, {headers}), imports);
      done(instance, module);
    })().catch((error) => {
      console.error(error);
      quennary.failed(loadingFailed);
    });
    return {};
  },
  setStatus() {
    for (const [name, file] of Object.entries(Module.dataFileDownloads || {})) loading.show(name, file.loaded);
  },
  postRun() {
    if (loading.element.className) return;
    loading.element.className = 'done';
    quennary.start();
  },
  onAbort() {
    quennary.failed('The game has stopped. Please load the page again.');
  },
  printErr: (text) => console.error(text),
};

addEventListener('error', () => {
  if (!loading.element.className) quennary.failed('The game could not be started. Please load the page again.');
});

if (document.createElement('canvas').getContext('webgl2')) {
  addEventListener('DOMContentLoaded', () => {
    const script = document.createElement('script');
    script.src = Module.locateFile('quennary.js');
    script.onerror = () => quennary.failed(loadingFailed);
    document.body.append(script);
  });
} else {
  quennary.failed('This browser can’t show the game: it needs WebGL 2.');
}
