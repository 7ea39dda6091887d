#pragma once

#include "base/random.h"
#include "content/tool/interface/script.h"
#include "content/tool/sound/wave.h"

namespace quennary {

/// A number that falls or rises from one value towards another.
struct Glide {
  float from = 0, to = 0;
  float at(float time, float rate) const { return to + (from - to) * std::exp(-time * rate); }
};

struct Layer {
  enum class Kind { sine, saw, square, noise, crackle };
  Kind kind = Kind::sine;
  Glide pitch{440, 440}, cut;
  float fall = 14;  ///< how fast the pitch goes
  float at = 0, attack = 0.002f, hold = 0, decay = 0.1f, level = 1, pan = 0, wide = 0;
  float ratio = 2, depth = 0, fade = 8;  ///< a second tone that bends this one: bells, metal
  float vibrato = 0, vibratoDepth = 0, tremolo = 0, tremoloDepth = 0;
  float sweep = 10, q = 0.8f;
  enum class Pass { all, low, band, high } pass = Pass::all;
  float drift = 0, driftDepth = 0;  ///< moves the filter up and down
  bool lasts = false;               ///< as long as its note
  float twins = 0;                  ///< a second voice this much higher, which makes a tone broad
};

/// Reads one line: "saw 1700>220 fall 22 attack 0.001 decay 0.1 low 7400>400".
Layer readLayer(const Statement& line);

/// What is played once: its pitch is multiplied, and layers marked `long` sound for its length.
struct Note {
  float start = 0, pitch = 1, gain = 1, length = 0;
};
void play(const Layer& layer, Wave& wave, const Note& note, Random& chance);

/// A tone by its name: "A4", "C#5", "Bb3".
float pitchOf(const std::string& note, const Statement& where);

/// "loudness -17 0.3": so many decibels are heard when the game plays it at that volume. Tells what the file
/// needs for that.
float readLoudness(const Statement& line);

void addEchoes(Wave& wave, float time, float gain, int count);

}  // namespace quennary
