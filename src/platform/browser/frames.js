// Calls the program's frame function with each picture that the browser shows.
mergeInto(LibraryManager.library, {
  $makeGameFrames: function() {
    let step = null;
    let running = false;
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
      now();
      if (step) requestAnimationFrame(shown);
    }
    return {
      /** A frame between two pictures, for what can't wait. */
      now,
      run(frame) {
        step = frame;
        requestAnimationFrame(shown);
        // A hidden page gets no animation frames, but the server's pings still need their answers.
        setInterval(() => document.hidden && now(), 1000);
      },
    };
  },
  $gameFrames: '=makeGameFrames()',
  $gameFrames__deps: ['$makeGameFrames'],

  web_run_frames: function(frame) { gameFrames.run({{{ makeDynCall('i', 'frame') }}}); },
  web_run_frames__deps: ['$gameFrames'],
});
