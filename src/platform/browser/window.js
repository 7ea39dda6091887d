// The page's side of Window: keeps what happens at the canvas until the program asks for it in its frame.
// Numbers of kinds, phases and changes are those of window.h and window.cpp.
mergeInto(LibraryManager.library, {
  $makeGameWindow: function() {
    const Kind = {key: 1, pointer: 2, wheel: 3, text: 4, change: 5};
    const Phase = {hover: 0, began: 1, moved: 2, ended: 3, cancelled: 4, left: 5};
    const Change = {
      resized: 0, focused: 1, unfocused: 2, suspended: 3, resumed: 4, contextLost: 5, contextRestored: 6, closing: 7,
    };
    const inputs = [];
    let taken = 0;
    let canvas;
    const size = {width: 1, height: 1, across: 1, down: 1};

    const change = (what) => inputs.push([Kind.change, what]);

    // --- mouse and fingers: the mouse is 0, fingers get the lowest free number
    const pointers = [];
    const place = (event) => (event.target === canvas ? [event.offsetX, event.offsetY] : [event.clientX, event.clientY]);

    function pointed(event) {
      const mouse = event.pointerType === 'mouse';
      let number = mouse ? 0 : pointers.findIndex((pointer, index) => index > 0 && pointer && pointer.id === event.pointerId);
      if (number < 0) {
        if (event.type !== 'pointerdown') return;
        for (number = 1; pointers[number]; ++number);
      }
      const held = event.type !== 'pointercancel' && (event.buttons & 1) === 1;
      const before = pointers[number];
      // A button that was held when the pointer was cancelled does not begin anew.
      if (held && !before && event.type !== 'pointerdown' && event.button !== 0) return;
      const [x, y] = place(event);
      let phase = held ? Phase.moved : Phase.hover;
      if (held && !before) phase = Phase.began;
      if (!held && before) phase = event.type === 'pointercancel' ? Phase.cancelled : Phase.ended;
      if (!held && !before && event.type !== 'pointermove') return;
      pointers[number] = held ? {id: event.pointerId, x, y} : undefined;
      inputs.push([Kind.pointer, number, phase, x, y]);
      // Keyboards, the clipboard and the full screen open only inside the player's own event.
      if (phase !== Phase.ended) return;
      gameFrames.now();
      textField.restore();
    }

    function cancelPointers() {
      pointers.forEach((pointer, number) => {
        if (pointer) inputs.push([Kind.pointer, number, Phase.cancelled, pointer.x, pointer.y]);
      });
      pointers.length = 0;
    }

    function wheeled(event) {
      event.preventDefault();
      // A notch of a common wheel is 100 pixels, 3 lines, or a page.
      const unit = [100, 3, 1][event.deltaMode];
      inputs.push([Kind.wheel, ...place(event), event.deltaX / unit, event.deltaY / unit]);
    }

    // --- keys: the browser's numbers are the game's, but for a few
    function keyNumber(event) {
      if (event.code === 'NumpadEnter') return 108;
      if (event.key === 'GoBack' || event.key === 'BrowserBack') return 16777238;
      if (event.keyCode) return {59: 186, 61: 187, 173: 189}[event.keyCode] || event.keyCode;
      return /^Key[A-Z]$/.test(event.code) ? event.code.charCodeAt(3) : 0;
    }

    /** Its own shortcuts, as for a reload, a search or the way back. Only an input field has some, too. */
    function isForBrowser(event, command) {
      if (/^F\d/.test(event.key)) return event.key !== 'F11';
      if (event.key === 'Tab') return !textField.active() && !gamePage().usesTab;
      if (!(command || event.altKey) || /^(Control|Meta|Alt|Shift)$/.test(event.key)) return false;
      return !textField.active() || !/^([acxyz]|Arrow.*|Home|End|Backspace|Delete)$/i.test(event.key);
    }

    const held = new Set();
    function keyed(event) {
      if (event.isComposing || event.keyCode === 229) return;
      const altGraph = event.getModifierState('AltGraph');
      const command = (event.ctrlKey || event.metaKey) && !altGraph;
      const key = keyNumber(event);
      const down = event.type === 'keydown';
      // Whatever else is held by then, a key that the game knows as pressed is let go.
      if (down ? isForBrowser(event, command) : !held.delete(key)) return;
      if (down) held.add(key);
      const writes = event.key === 'Dead' || (event.key.length === 1 && !command);
      if (!writes || !textField.active()) event.preventDefault();
      inputs.push([Kind.key, key, down, event.repeat, event.shiftKey, command, event.altKey]);
      if (down && ((command && /^[cCxX]$/.test(event.key)) || event.key === 'F11')) gameFrames.now();
    }

    // --- text
    const text = (value, composing) => inputs.push([Kind.text, composing, value]);
    function press(key, command) {
      for (const down of [true, false]) inputs.push([Kind.key, key, down, false, false, command, false]);
    }
    const textField = makeTextField({keyed, text, press});

    // --- the canvas follows its size on the page
    function measure(entry) {
      const box = entry && entry.devicePixelContentBoxSize && entry.devicePixelContentBoxSize[0];
      size.width = canvas.clientWidth || 1;
      size.height = canvas.clientHeight || 1;
      size.across = Math.round(size.width * devicePixelRatio);
      size.down = Math.round(size.height * devicePixelRatio);
      // The browser knows it to the pixel; but not when the density is only pretended, as tests do.
      if (box && Math.abs(box.inlineSize - size.across) < 2) {
        size.across = box.inlineSize;
        size.down = box.blockSize;
      }
    }

    return {
      textField,
      open() {
        canvas = Module.canvas;
        canvas.tabIndex = 0;
        canvas.style.touchAction = 'none';
        for (const type of ['pointerdown', 'pointermove', 'pointerup', 'pointercancel'])
          canvas.addEventListener(type, pointed);
        canvas.addEventListener('pointerdown', (event) => {
          canvas.setPointerCapture(event.pointerId);
          if (!textField.active()) canvas.focus({preventScroll: true});
        });
        canvas.addEventListener('pointerleave', (event) => {
          if (event.pointerType === 'mouse' && !pointers[0])
            inputs.push([Kind.pointer, 0, Phase.left, ...place(event)]);
        });
        // After a touch browsers imitate a press of the mouse. It would take the focus from the text input that the
        // touch has just opened, and so close the soft keyboard.
        canvas.addEventListener('mousedown', (event) => event.preventDefault());
        canvas.addEventListener('contextmenu', (event) => event.preventDefault());
        canvas.addEventListener('wheel', wheeled, {passive: false});
        canvas.addEventListener('keydown', keyed);
        canvas.addEventListener('keyup', keyed);
        canvas.addEventListener('webglcontextlost', (event) => {
          event.preventDefault();
          change(Change.contextLost);
        });
        canvas.addEventListener('webglcontextrestored', () => change(Change.contextRestored));
        addEventListener('focus', () => change(Change.focused));
        addEventListener('blur', () => {
          cancelPointers();
          change(Change.unfocused);
        });
        document.addEventListener('visibilitychange', () => {
          if (document.hidden) cancelPointers();
          change(document.hidden ? Change.suspended : Change.resumed);
          gameFrames.now();  // a phone may freeze the page before the next frame
        });
        // Only a page that is being unloaded ends the program; one that the browser keeps is merely hidden.
        addEventListener('pagehide', (event) => {
          if (event.persisted) return;
          change(Change.closing);
          gameFrames.now();
        });
        const observer = new ResizeObserver((entries) => measure(entries[0]));
        try {
          observer.observe(canvas, {box: 'device-pixel-content-box'});
        } catch (error) {
          observer.observe(canvas);
        }
        measure();
      },

      /** Gives the canvas the pixels that its place on the page has; only now, as that empties it. */
      fit(numbers) {
        if (canvas.width !== size.across || canvas.height !== size.down) {
          canvas.width = size.across;
          canvas.height = size.down;
          change(Change.resized);
        }
        HEAPF64.set([size.width, size.height, size.across / size.width], numbers >> 3);
      },
      next(numbers) {
        if (taken === inputs.length) {
          taken = inputs.length = 0;
          return 0;
        }
        const input = inputs[taken++];
        for (let i = 1; i < input.length; ++i) HEAPF64[(numbers >> 3) + i - 1] = Number(input[i]) || 0;
        return input[0];
      },
      nextText: () => stringToNewUTF8(inputs[taken - 1][2]),

      setHandCursor(hand) { canvas.style.cursor = hand ? 'pointer' : ''; },
      setFullscreen(on) {
        const page = document.documentElement;
        const change = on ? page.requestFullscreen && page.requestFullscreen() : document.exitFullscreen && document.exitFullscreen();
        if (change) change.catch((error) => console.warn(`full screen: ${error.message}`));
      },
      keyboardHeight() {
        const view = window.visualViewport;
        const covered = view ? innerHeight - view.height * view.scale : 0;
        return covered > 80 ? covered : 0;  // less is the browser's address bar
      },
    };
  },
  $makeGameWindow__deps: ['$makeTextField', '$gamePage', '$gameFrames', '$stringToNewUTF8'],
  $gameWindow: '=makeGameWindow()',
  $gameWindow__deps: ['$makeGameWindow'],

  web_window_open: function() { gameWindow.open(); },
  web_window_open__deps: ['$gameWindow'],
  web_window_fit: function(numbers) { gameWindow.fit(numbers); },
  web_window_next: function(numbers) { return gameWindow.next(numbers); },
  web_window_next_text: function() { return gameWindow.nextText(); },
  web_window_hand: function(hand) { gameWindow.setHandCursor(hand); },
  web_window_fullscreen: function() { return Boolean(document.fullscreenElement); },
  web_window_set_fullscreen: function(on) { gameWindow.setFullscreen(on); },
  web_window_keyboard: function() { return gameWindow.keyboardHeight(); },
  web_window_start_text: function(kind, x, y, width, height) { gameWindow.textField.start(kind, x, y, width, height); },
  web_window_stop_text: function() { gameWindow.textField.stop(); },
});
