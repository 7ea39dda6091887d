/*
 * Builds one sound by running the lines of its recipe in order on a single wave. Layers add
 * themselves to it, while room, echo and drive work on what has been added so far, so their place
 * among the layers matters. Loudness and loop are just noted on the way and take effect after the
 * last line.
 */
#include "content/tool/sound/effect.h"

#include "content/tool/sound/layer.h"

namespace quennary {

Wave makeEffect(const Statement& recipe, int version) {
  Wave wave(recipe.number(2));
  // The same chances at every build, but others for each sound.
  uint64_t seed = 7;
  for (const char c : recipe.word(1)) seed = seed * 31 + uint8_t(c);
  seed += uint64_t(version - 1);
  Random chance(seed);
  float loudness = -20, loop = 0;
  for (const Statement& line : recipe.inside) {
    const std::string& kind = line.kind();
    if (kind == "tune") {  // tune STEP TONES...: what stands below it, at each tone
      for (size_t i = 2; i < line.words.size(); ++i) {
        if (line.words[i] == ".") continue;
        // "tune 0.1 C4 . E4" starts C4 at 0 and E4 at 0.2 seconds. The tone multiplies the layer's
        // pitch, so a layer at pitch 2 sounds an octave higher.
        const float pitch = pitchOf(line.words[i], line), start = line.number(1) * float(i - 2);
        for (const Statement& below : line.inside) play(readLayer(below), wave, {start, pitch}, chance);
      }
    } else if (kind == "room") {
      addRoom(wave, {line.number(1), line.number(2), line.number(3), line.number(4, 0.5f)});
    } else if (kind == "echo") {
      addEchoes(wave, line.number(1), line.number(2), int(line.number(3)));
    } else if (kind == "drive") {
      const float by = line.number(1);
      for (std::vector<float>* channel : {&wave.left, &wave.right})
        for (float& value : *channel) value = std::tanh(value * by);
    } else if (kind == "loudness") {
      loudness = readLoudness(line);
    } else if (kind == "loop") {
      loop = line.number(1);
    } else {
      play(readLayer(line), wave, {}, chance);
    }
  }
  keepAudible(wave, 0.34f);  // before a loop is closed: filters take a moment to settle
  if (loop > 0) {
    wave.blend(loop);
  } else {
    // Fades the last fiftieth of a second, counted back from the final sample, which becomes zero,
    // so that the end doesn't click.
    const size_t fade = std::min(wave.size(), size_t(0.02f * kRate));
    for (size_t i = 0; i < fade; ++i) {
      const float part = float(i) / float(fade);
      wave.left[wave.size() - 1 - i] *= part, wave.right[wave.size() - 1 - i] *= part;
    }
  }
  level(wave, loudness);
  return wave;
}

}  // namespace quennary
