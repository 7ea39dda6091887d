// Calls the program's frame function with each frame that the browser shows, and four times a second while
// the page is hidden.
mergeInto(LibraryManager.library, {
  $makeGameFrames: function() {
    let step = null;
    let running = false;
    let slow = false;
    let skips = false;
    function now() {
      if (!step || running) return;
      running = true;
      try {
        if (!step()) step = null;
      } finally {
        running = false;
      }
    }
    function shown() {
      skips = slow && !skips;
      if (!skips) now();
      if (step) requestAnimationFrame(shown);
    }
    // A hidden page gets no animation frames, and its timers are slowed to one a minute. A worker's are not,
    // so one keeps the program running, which must go on answering the server.
    const source = URL.createObjectURL(new Blob(['setInterval(() => postMessage(0), 250)'], {type: 'text/javascript'}));
    let ticker = null;
    function tickWhileHidden() {
      if (ticker) ticker.terminate();
      ticker = null;
      if (!document.hidden || !step) return;
      ticker = new Worker(source);
      ticker.onmessage = now;
    }
    return {
      /** A frame between two shown ones, for what can't wait. */
      now,
      /** Whether every second shown frame is left out. */
      setSlow(on) { slow = on; },
      run(frame) {
        step = frame;
        requestAnimationFrame(shown);
        document.addEventListener('visibilitychange', tickWhileHidden);
        tickWhileHidden();
      },
    };
  },
  $gameFrames: '=makeGameFrames()',
  $gameFrames__deps: ['$makeGameFrames'],

  web_run_frames: function(frame) { gameFrames.run({{{ makeDynCall('i', 'frame') }}}); },
  web_run_frames__deps: ['$gameFrames'],
  web_slow_frames: function(on) { gameFrames.setSlow(!!on); },
  web_slow_frames__deps: ['$gameFrames'],
});
