/*
 * Reads the lines that describe layers and plays them into a wave. A line becomes a Layer once,
 * and play then takes it through pitch, source, filter, envelope and tremolo for each sample,
 * adding the result to what the wave already holds; layers mix by being played one after another.
 * Noise and crackle draw from the caller's Random, so the order of the calls shapes what they
 * sound like. Echoes and the loudness rule serve the callers that finish the wave.
 */
#include "content/tool/sound/layer.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>

namespace quennary {

float pitchOf(const std::string& note, const Statement& where) {
  constexpr int kSteps[] = {9, 11, 0, 2, 4, 5, 7};  // of A to G above C
  size_t i = 1;
  if (note.empty() || note[0] < 'A' || note[0] > 'G') where.fail(fmt::format("\"{}\" is no tone", note));
  int step = kSteps[note[0] - 'A'];
  if (note.size() > i && (note[i] == '#' || note[i] == 'b')) step += note[i++] == '#' ? 1 : -1;
  if (i >= note.size() || !std::isdigit(uint8_t(note[i])))
    where.fail(fmt::format("\"{}\" has no octave", note));
  const int octave = note[i] - '0';
  // Counts half tones from C0, where A4 is 4 * 12 + 9 = 57. "C#5" is 61, four above it, which
  // gives 440 * 2^(4/12), about 554 hertz.
  return 440 * std::pow(2.f, float(octave * 12 + step - 57) / 12);
}

namespace {

// "1700>220" glides, a single value has both ends alike and stays. Each end may be a number or a
// tone's name, told apart by a letter in front.
Glide readGlide(const std::string& word, const Statement& line) {
  const size_t arrow = word.find('>');
  const auto one = [&](const std::string& text) {
    if (!text.empty() && std::isalpha(uint8_t(text[0]))) return pitchOf(text, line);
    char* end = nullptr;
    const float value = std::strtof(text.c_str(), &end);
    if (text.empty() || *end) line.fail(fmt::format("\"{}\" is no pitch", word));
    return value;
  };
  const float from = one(word.substr(0, arrow));
  return {from, arrow == std::string::npos ? from : one(word.substr(arrow + 1))};
}

}  // namespace

Layer readLayer(const Statement& line) {
  Layer layer;
  const std::string& kind = line.kind();
  size_t i = 1;
  if (kind == "noise" || kind == "crackle") {
    layer.kind = kind == "noise" ? Layer::Kind::noise : Layer::Kind::crackle;
    // A crackle needs its rate as the first word; noise has no pitch, so its options begin at
    // once.
    if (kind == "crackle") layer.pitch = readGlide(line.word(i++), line);  // how many a second
  } else {
    if (kind == "saw") layer.kind = Layer::Kind::saw;
    if (kind == "square") layer.kind = Layer::Kind::square;
    if (kind != "saw" && kind != "square" && kind != "sine")
      line.fail(fmt::format("what does \"{}\" sound like?", kind));
    layer.pitch = readGlide(line.word(i++), line);
  }
  // Options that take one number, each with the field it fills. Another one of this sort needs
  // just a row here.
  const std::pair<const char*, float Layer::*> numbers[] = {
      {"fall", &Layer::fall},   {"at", &Layer::at},       {"attack", &Layer::attack}, {"hold", &Layer::hold},
      {"decay", &Layer::decay}, {"level", &Layer::level}, {"pan", &Layer::pan},       {"wide", &Layer::wide},
      {"sweep", &Layer::sweep}, {"q", &Layer::q},         {"twins", &Layer::twins}};
  while (i < line.words.size()) {
    const std::string word = line.words[i++];
    const auto number = std::find_if(std::begin(numbers), std::end(numbers),
                                     [&](const auto& one) { return word == one.first; });
    if (number != std::end(numbers)) {
      layer.*number->second = line.number(i++);
    } else if (word == "low" || word == "band" || word == "high") {
      layer.pass = word == "low" ? Layer::Pass::low : word == "band" ? Layer::Pass::band : Layer::Pass::high;
      layer.cut = readGlide(line.word(i++), line);
    } else if (word == "bell") {  // bell RATIO DEPTH FADE
      layer.ratio = line.number(i), layer.depth = line.number(i + 1), layer.fade = line.number(i + 2);
      i += 3;
    } else if (word == "vibrato") {
      layer.vibrato = line.number(i), layer.vibratoDepth = line.number(i + 1);
      i += 2;
    } else if (word == "drift") {
      layer.drift = line.number(i), layer.driftDepth = line.number(i + 1);
      i += 2;
    } else if (word == "long") {
      // Takes no number: play works out the hold from the length of the note.
      layer.lasts = true;
    } else if (word == "tremolo") {
      layer.tremolo = line.number(i), layer.tremoloDepth = line.number(i + 1);
      i += 2;
    } else {
      line.fail(fmt::format("what is \"{}\" here?", word));
    }
  }
  return layer;
}

namespace {

/// The sine of a whole number of turns and a part, to a thousandth: many times as quick as the library's.
float sineOf(float turns) {
  // Brings the turns to between -0.5 and 0.5, where a parabola stands in for the sine and the last
  // line bends it closer. An eighth of a turn gives 0.75 first and 0.7078 after that; the true
  // value is 0.7071.
  turns -= std::floor(turns + 0.5f);
  const float wave = turns * (8 - 16 * std::fabs(turns));
  return 0.225f * (wave * std::fabs(wave) - wave) + wave;
}

/// Rises in a line, stays, and dies away; one step for each sample.
class Envelope {
 public:
  // At least one sample of attack keeps the division sound, and full level is then reached at
  // once. The fall leaves e^-2, about 0.14, after the decay time.
  explicit Envelope(const Layer& layer)
      : rise_(1 / std::max(1.f, layer.attack * kRate)),
        wait_(int((layer.attack + layer.hold) * kRate)),
        fall_(std::exp(-2 / (layer.decay * kRate))) {}
  float next() {
    // The level climbs from zero just while this counts down, so attack and hold together have to
    // last a sample or more for anything to be heard.
    if (wait_ > 0) {
      --wait_;
      now_ = std::min(1.f, now_ + rise_);
    } else {
      now_ *= fall_;
    }
    return now_;
  }

 private:
  float rise_;
  int wait_;
  float fall_, now_ = 0;
};

/// A glide, one step for each sample.
class Slide {
 public:
  // The same curve as Glide::at, but with one multiplication a sample in place of an exponential.
  // With a rate of 14 about half the way is left after 0.05 seconds. The factor scales both ends,
  // which keeps the interval between them.
  Slide(const Glide& glide, float rate, float factor = 1)
      : to_(glide.to * factor), rest_((glide.from - glide.to) * factor), keep_(std::exp(-rate / kRate)) {}
  float next() {
    const float now = to_ + rest_;
    rest_ *= keep_;
    return now;
  }

 private:
  float to_, rest_, keep_;
};

}  // namespace

void play(const Layer& pattern, Wave& wave, const Note& note, Random& chance) {
  Layer layer = pattern;
  // The attack is part of the note's length; the decay rings on after it.
  if (layer.lasts) layer.hold = std::max(0.f, note.length - layer.attack);
  Envelope envelope(layer);
  Slide pitch(layer.pitch, layer.fall, note.pitch), bending({layer.depth, 0}, layer.fade);
  Saw saws[2];
  Filter filters[2];
  double phase = 0, bend = 0;
  float burst = 0, target = 0;
  const size_t first = size_t((note.start + layer.at) * kRate);
  // After 3.4 decay times the level is e^-6.8, about a thousandth, and the rest can be dropped.
  const float length = layer.attack + layer.hold + layer.decay * 3.4f;
  // A layer that runs past the end of the wave is cut, and one that starts behind it skips the
  // loop.
  const size_t end = std::min(wave.size(), first + size_t(length * kRate));
  const float right = std::clamp(0.5f + layer.pan / 2, 0.f, 1.f);
  // In the middle both sides have full gain. Pan 0.5 makes right 0.75: the left side drops to half
  // and the right one stays.
  const float gainLeft = layer.level * note.gain * std::min(1.f, 2 * (1 - right)),
              gainRight = layer.level * note.gain * std::min(1.f, 2 * right);
  const auto white = [&] { return float(chance.real() * 2 - 1); };

  for (size_t i = first; i < end; ++i) {
    const float time = float(i - first) / kRate;
    float hertz = pitch.next();
    if (layer.vibrato > 0) hertz *= 1 + layer.vibratoDepth * sineOf(layer.vibrato * time);
    float a = 0, b = 0;
    switch (layer.kind) {
      case Layer::Kind::sine:
        bend += hertz * layer.ratio / kRate, phase += hertz / kRate;
        // Wrapped at each step, so the phases stay small and lose nothing when they become floats.
        phase -= std::floor(phase), bend -= std::floor(bend);
        // The second tone pushes the phase of the first. sineOf counts in turns, hence the
        // division of the depth.
        a = layer.depth > 0 ? sineOf(float(phase) + bending.next() / kTurn * sineOf(float(bend)))
                            : sineOf(float(phase));
        b = a;
        break;
      case Layer::Kind::saw:
        a = b = saws[0].next(hertz);
        if (layer.twins > 0) {
          const float twin = saws[1].next(hertz * (1 + layer.twins));
          // Each side leans towards one of the two voices, which spreads the tone across the
          // stereo field.
          a = 0.6f * a + 0.4f * twin, b = 0.4f * b + 0.6f * twin;
        }
        break;
      case Layer::Kind::square:
        a = b = saws[0].next(hertz);
        // The second saw isn't run here, it just holds a phase half a turn away. Taking it from
        // the first leaves a wave that jumps between two levels.
        saws[1].phase = saws[0].phase + 0.5 - (saws[0].phase >= 0.5);
        a = b = (a - float(2 * saws[1].phase - 1)) * 0.7f;
        break;
      case Layer::Kind::noise:
        a = white();
        // Wide blends the right side from a copy of the left, at 0, to a noise of its own, at 1.
        b = layer.wide > 0 ? a + (white() - a) * layer.wide : a;
        break;
      case Layer::Kind::crackle:  // single grains, each a soft burst
        // A chance of hertz / kRate at each sample makes about that many grains a second. The
        // burst follows its target slowly, so that a grain swells and doesn't click.
        if (float(chance.real()) < hertz / kRate) target = 0.3f + 0.7f * float(chance.real());
        target *= 0.9985f;
        burst += (target - burst) * 0.012f;
        a = b = white() * burst;
        break;
    }
    if (layer.pass != Layer::Pass::all) {
      for (int channel = 0; channel < 2; ++channel) {
        Filter& filter = filters[channel];
        float& value = channel ? b : a;
        // Tuning every 16 samples saves work. Counting from the layer's first sample makes sure
        // that the filter is tuned before it is used.
        if (((i - first) & 15) == 0) {
          float cut = layer.cut.at(time, layer.sweep);
          if (layer.drift > 0) cut *= 1 + layer.driftDepth * sineOf(layer.drift * time);
          filter.tune(cut, layer.q);
        }
        filter.next(value);
        value = layer.pass == Layer::Pass::low    ? filter.low
                : layer.pass == Layer::Pass::band ? filter.band
                                                  : filter.high;
      }
    }
    float gain = envelope.next();
    // Tremolo only takes away: a depth of 0.4 moves the gain between 1 and 0.6.
    if (layer.tremolo > 0) gain *= 1 - layer.tremoloDepth * (0.5f + 0.5f * sineOf(layer.tremolo * time));
    wave.left[i] += a * gain * gainLeft;
    wave.right[i] += b * gain * gainRight;
  }
}

float readLoudness(const Statement& line) {
  constexpr float kLift = 9;  // what the game adds to every sound, see src/platform/speaker.cpp
  // "loudness -17 0.3" gives -17 + 10.46 - 9, about -15.5 decibels for the file. The volume has to
  // be above zero.
  return line.number(1) - 20 * std::log10(line.number(2)) - kLift;
}

void addEchoes(Wave& wave, float time, float gain, int count) {
  // Echoes are made from this copy, so they don't echo each other. With a gain of 0.5 they come at
  // 0.5, 0.25, 0.125, and the odd ones swap sides.
  const Wave dry = wave;
  for (int i = 1; i <= count; ++i) {
    Wave turned = dry;
    if (i & 1) std::swap(turned.left, turned.right);
    wave.add(turned, size_t(time * float(i) * kRate), std::pow(gain, float(i)));
  }
}

}  // namespace quennary
