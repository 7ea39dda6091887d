// The page's sound output. The browser mixes on a thread of its own, so that a long frame is not heard.
mergeInto(LibraryManager.library, {
  $makeGameSound: function() {
    const fade = 0.008;  // seconds
    const buffers = new Map();
    const voices = new Map();
    let context = null;
    let all = null;
    let paused = false;

    const to = (gain, volume) => gain.gain.setTargetAtTime(volume, context.currentTime, fade / 3);

    return {
      open() {
        if (!window.AudioContext) return false;
        context = new AudioContext({latencyHint: 'interactive'});
        all = context.createGain();
        const limiter = new DynamicsCompressorNode(context, {threshold: -3, knee: 3, ratio: 20, attack: 0.002, release: 0.3});
        // Browsers lift what the limiter lets through by 1.2 decibels. So its ceiling becomes -1.5 as elsewhere.
        const ceiling = new GainNode(context, {gain: 0.84});
        all.connect(limiter).connect(ceiling).connect(context.destination);
        // Browsers keep pages silent until the player has done something.
        const wake = () => { if (!paused && context.state !== 'running') context.resume().catch(() => {}); };
        for (const type of ['pointerdown', 'pointerup', 'keydown']) addEventListener(type, wake, true);
        return true;
      },
      running: () => paused || context.state === 'running',

      add(number, samples, channels, frames, rate) {
        const buffer = context.createBuffer(channels, frames, rate);
        for (let channel = 0; channel < channels; ++channel) {
          const data = buffer.getChannelData(channel);
          for (let i = 0, at = (samples >> 1) + channel; i < frames; ++i, at += channels) data[i] = HEAP16[at] / 32768;
        }
        buffers.set(number, Promise.resolve(buffer));
      },
      addFile(number, file, size) {
        // The browser leaves out what encoders add at the ends, so music begins anew without a gap.
        const buffer = context.decodeAudioData(HEAPU8.slice(file, file + size).buffer);
        buffer.catch((error) => console.error('A sound can not be decoded', error));
        buffers.set(number, buffer);
      },
      remove(number) { buffers.delete(number); },

      start(voice, sound, from, times, pitch, volume) {
        this.stop(voice);
        const gain = new GainNode(context, {gain: from > 0 ? 0 : volume});
        if (from > 0) to(gain, volume);
        const entry = {gain, source: null};
        voices.set(voice, entry);
        buffers.get(sound).then((buffer) => {
          if (voices.get(voice) !== entry) return; // stopped before it was decoded
          const source = new AudioBufferSourceNode(context, {buffer, playbackRate: pitch, loop: times !== 1});
          entry.source = source;
          source.connect(gain).connect(all);
          source.onended = () => {
            gain.disconnect();
            if (voices.get(voice) === entry) voices.delete(voice);
          };
          source.start(0, from);
          if (times > 1) source.stop(context.currentTime + (times * buffer.duration - from) / pitch);
        }, () => {});
      },
      setVolume(voice, volume) {
        if (voices.has(voice)) to(voices.get(voice).gain, volume);
      },
      stop(voice) {
        const entry = voices.get(voice);
        if (!entry) return;
        voices.delete(voice);
        to(entry.gain, 0);
        if (entry.source) entry.source.stop(context.currentTime + 3 * fade);
      },
      setTotalVolume(volume) { to(all, volume); },
      pause(on) {
        if (on) {
          paused = true;
          context.suspend().catch(() => {});
        } else {
          context.resume().catch(() => {}).then(() => { paused = false; });
        }
      },
    };
  },
  $gameSound: '=makeGameSound()',
  $gameSound__deps: ['$makeGameSound'],

  web_sound_open: function() { return gameSound.open(); },
  web_sound_open__deps: ['$gameSound'],
  web_sound_running: function() { return gameSound.running(); },
  web_sound_add: function(number, samples, channels, frames, rate) {
    gameSound.add(number, samples, channels, frames, rate);
  },
  web_sound_add_file: function(number, file, size) { gameSound.addFile(number, file, size); },
  web_sound_remove: function(number) { gameSound.remove(number); },
  web_sound_start: function(voice, sound, from, times, pitch, volume) {
    gameSound.start(voice, sound, from, times, pitch, volume);
  },
  web_sound_volume: function(voice, volume) { gameSound.setVolume(voice, volume); },
  web_sound_stop: function(voice) { gameSound.stop(voice); },
  web_sound_total_volume: function(volume) { gameSound.setTotalVolume(volume); },
  web_sound_pause: function(on) { gameSound.pause(on); },
});
