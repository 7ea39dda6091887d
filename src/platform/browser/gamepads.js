// For gamepads.cpp. The browsers' standard layout has its buttons and axes in the order of gamepads.h.
mergeInto(LibraryManager.library, {
  /** Returns 0 without a device, 1 with only unknown ones, 2 with a known one. */
  web_gamepads_read: function(buttons, axes) {
    const keep = (at, value) => {
      if (Math.abs(value) > Math.abs(HEAPF32[at])) HEAPF32[at] = value;
    };
    const pads = Array.from(navigator.getGamepads ? navigator.getGamepads() : []).filter(Boolean);
    const known = pads.filter((pad) => pad.mapping === 'standard');
    for (const pad of known) {
      pad.buttons.slice(0, (axes - buttons) >> 2).forEach((button, i) => keep((buttons >> 2) + i, button.value));
      pad.axes.slice(0, 4).forEach((value, i) => keep((axes >> 2) + i, value));
    }
    return known.length ? 2 : pads.length ? 1 : 0;
  },
});
