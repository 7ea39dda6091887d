// Work for remote_work.cpp. Each worker has an instance of the program, which never starts: only the functions that
// it is told to are called.
mergeInto(LibraryManager.library, {
  $makeGameWorkers: function() {
    /** All that runs in a worker. */
    function serve() {
      let program;
      const own = {
        emscripten_memcpy_big(to, from, size) { new Uint8Array(program.memory.buffer).copyWithin(to, from, from + size); },
        emscripten_get_heap_max: () => 2 ** 31,
        emscripten_resize_heap(size) {
          try {
            program.memory.grow(Math.ceil(((size >>> 0) - program.memory.buffer.byteLength) / 65536));
            return 1;
          } catch (error) {
            return 0;
          }
        },
        abort() { throw new Error('aborted'); },
        // Some constructors ask for the time, and all for the environment. Zero means that it went well.
        clock_gettime: () => 0,
        environ_sizes_get: () => 0,
      };
      function start(module) {
        const imports = {};
        for (const wanted of WebAssembly.Module.imports(module)) {
          const group = imports[wanted.module] || (imports[wanted.module] = {});
          group[wanted.name] = own[wanted.name] || (() => 52);  // what needs the page fails: there is none
        }
        program = new WebAssembly.Instance(module, imports).exports;
        program.__wasm_call_ctors();
      }
      function run({work, argument}) {
        const at = program.malloc(argument.length);
        new Uint8Array(program.memory.buffer).set(argument, at);
        const place = program.quennary_work(work, at, argument.length);
        program.free(at);
        const [begin, size] = new Uint32Array(program.memory.buffer, place, 2);
        return program.memory.buffer.slice(begin, begin + size);
      }
      onmessage = ({data}) => {
        if (data instanceof WebAssembly.Module) {
          start(data);
          postMessage(null);
        } else {
          const result = run(data);
          postMessage(result, [result]);
        }
      };
    }

    const tasks = new Map();
    const idle = [];
    let waiting = [];
    let last = 0;
    let living = 0;
    let opened = false;

    function next() {
      while (idle.length && waiting.length) {
        const task = waiting.shift();
        const worker = idle.pop();
        worker.task = task;
        worker.postMessage(task, [task.argument.buffer]);
      }
    }
    function lose(worker) {
      worker.terminate();
      --living;
      if (worker.task) worker.task.state = -1;
      if (living) return;
      for (const task of waiting) task.state = -1;
      waiting = [];
    }
    function open() {
      if (opened || !Module.program) return;
      opened = true;
      const source = URL.createObjectURL(new Blob([`(${serve})()`], {type: 'text/javascript'}));
      for (; living < Math.min(Math.max((navigator.hardwareConcurrency || 2) - 1, 1), 3); ++living) {
        const worker = new Worker(source);
        worker.onmessage = ({data}) => {
          if (worker.task) {
            worker.task.result = new Uint8Array(data);
            worker.task.state = data.byteLength;
          }
          worker.task = null;
          idle.push(worker);
          next();
        };
        worker.onerror = (event) => {
          event.preventDefault();
          lose(worker);
        };
        worker.postMessage(Module.program);
      }
    }
    open();  // they begin while the program does
    return {
      /** Gives 0 when there are no workers. */
      start(work, argument) {
        open();
        if (!living) return 0;
        const task = {work, argument, state: -2};
        tasks.set(++last, task);
        waiting.push(task);
        next();
        return last;
      },
      get: (number) => tasks.get(number),
      stop(number) {
        const task = tasks.get(number);
        waiting = waiting.filter((other) => other !== task);
        tasks.delete(number);
      },
    };
  },
  $gameWorkers: '=makeGameWorkers()',
  $gameWorkers__deps: ['$makeGameWorkers'],

  web_work_start: function(work, argument, size) { return gameWorkers.start(work, HEAPU8.slice(argument, argument + size)); },
  web_work_start__deps: ['$gameWorkers'],
  /** The size of the result; -1 when its worker was lost, -2 while it runs. */
  web_work_state: function(number) { return gameWorkers.get(number).state; },
  web_work_result: function(number, to) { HEAPU8.set(gameWorkers.get(number).result, to); },
  web_work_stop: function(number) { gameWorkers.stop(number); },
});
