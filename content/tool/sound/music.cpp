/*
 * Plays a whole song from its recipe and folds it into a loop. Song does its work in the
 * constructor: one pass reads tempo and chords, because the length of the wave and the harmony
 * must be known before a second pass plays the parts in the order written. Each part sounds in a
 * wave of its own, gets its echoes there and is added to the shared one, which then goes through
 * room, filter, fold and level. All parts draw from one Random, so a change to one can alter the
 * chances of those after it.
 */
#include "content/tool/sound/music.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>
#include <map>

#include "content/tool/sound/layer.h"

namespace quennary {

namespace {

constexpr int kBeats = 4;

/// Five tones, from a low root to the colours above: "Dm9", "Bbmaj7", "Csus2".
std::vector<float> readChord(const std::string& name, const Statement& where) {
  // Half tones above the root. Root and fifth are put below them for every chord, which makes the
  // five tones that playSteps and sprinkle index without a check; each row needs three numbers.
  static const std::map<std::string, std::vector<int>, std::less<>> kinds = {
      {"", {4, 7, 12}},      {"m", {3, 7, 12}},    {"7", {4, 10, 14}},    {"m7", {3, 10, 14}},
      {"maj7", {4, 11, 14}}, {"m9", {3, 10, 14}},  {"maj9", {4, 11, 14}}, {"6", {4, 9, 14}},
      {"sus2", {2, 7, 14}},  {"sus4", {5, 7, 12}}, {"add9", {4, 7, 14}},  {"m6", {3, 9, 14}},
      {"m11", {3, 10, 17}},  {"dim", {3, 6, 9}},   {"5", {7, 12, 12}}};
  // "Bbmaj7" splits into "Bb" and "maj7". An empty name passes as a plain chord here and is
  // refused by pitchOf, which gets just "2".
  const size_t root = name.size() > 1 && (name[1] == '#' || name[1] == 'b') ? 2 : 1;
  const auto kind = kinds.find(name.substr(std::min(root, name.size())));
  if (kind == kinds.end()) where.fail(fmt::format("\"{}\" is no chord", name));
  // The root between B flat 1 and A 2, everything else around the middle of the keyboard.
  float low = pitchOf(name.substr(0, root) + "2", where);
  if (low > 112) low /= 2;
  std::vector<float> tones = {low, low * std::pow(2.f, 7 / 12.f)};
  for (const int step : kind->second) {
    // The range from 165 to 370 is wider than an octave, so each tone finds a place in it. For
    // "Dm9" the root is 73.4 hertz, and the steps 3, 10 and 14 end at 174.6, 261.6 and 329.6.
    float tone = low * std::pow(2.f, float(step) / 12);
    while (tone < 165) tone *= 2;
    while (tone > 370) tone /= 2;
    tones.push_back(tone);
  }
  // Root and fifth keep the first two places; the tones above them rise from the third to the
  // fifth.
  std::sort(tones.begin() + 2, tones.end());
  return tones;
}

class Song {
 public:
  explicit Song(const Statement& recipe) : chance_(seedOf(recipe.word(1))) {
    // A later line of chords or tempo replaces an earlier one, for the whole song.
    for (const Statement& line : recipe.inside) {
      if (line.kind() == "tempo") {
        beat_ = 60 / line.number(1);
        bars_ = int(line.number(2));
      } else if (line.kind() == "chords") {
        chords_.clear();
        for (size_t i = 1; i < line.words.size(); ++i) chords_.push_back(readChord(line.words[i], line));
      }
    }
    if (chords_.empty() || bars_ <= 0) recipe.fail("a song needs \"tempo BEATS BARS\" and \"chords\"");
    // The tail gives the last notes, echoes and the room space to ring out beyond the loop's
    // length.
    wave_ = Wave(length() + kTail);
    for (const Statement& line : recipe.inside) playPart(line);
    addRoom(wave_, room_);
    keepAudible(wave_, 0.34f);
    // Folded after room and filter, so that their tails are in the loop as well. Level comes last,
    // since folding adds sound to sound and changes the peaks.
    wave_.fold(length());
    level(wave_, loudness_, kPeaks);
  }
  // Moves the wave out, so it can be taken once.
  Wave take() { return std::move(wave_); }

 private:
  static constexpr double kTail = 14;
  static constexpr float kPeaks = 0.27f;  // the drums leave room for the shots

  // Static, because it runs while the first member is being made and must not touch the others.
  static uint64_t seedOf(const std::string& name) {
    uint64_t seed = 11;
    for (const char c : name) seed = seed * 31 + uint8_t(c);
    return seed;
  }
  double length() const { return double(bars_) * kBeats * beat_; }
  const std::vector<float>& chordAt(float bar) const {
    // The chords go round. With two chords of four bars each, bar 9.5 is in the third stretch and
    // gets the first chord again. Parts of a bar count too.
    return chords_[size_t(bar / perChord_) % chords_.size()];
  }

  void playPart(const Statement& line) {
    const std::string& kind = line.kind();
    if (kind == "tempo" || kind == "chords") return;
    if (kind == "room") {
      // Room and loudness are used after all parts have played, so their place doesn't matter and
      // the last one holds.
      room_ = {line.number(1), line.number(2), line.number(3), line.number(4, 0.3f)};
    } else if (kind == "loudness") {
      loudness_ = readLoudness(line);
    } else if (kind == "each") {
      // Counts from here on: parts above this line keep the earlier number of bars for each chord.
      perChord_ = line.number(1);
    } else {
      // Every part has a wave of its own, for its own echoes.
      Wave own(wave_.seconds());
      std::vector<Layer> layers;
      for (const Statement& below : line.inside)
        if (below.kind() != "echo") layers.push_back(readLayer(below));
      // A pattern or a rate stands before the gain in these two.
      const size_t first = kind == "steps" || kind == "sprinkle" ? 2 : 1;
      const float gain = line.number(first, 1);
      // Bars count from 0 and the last one is left out: 4 8 plays four bars. Without them a part
      // fills the song.
      const int from = int(line.number(first + 1, 0)), to = int(line.number(first + 2, float(bars_)));
      if (kind == "pad") {
        playPad(layers, own, gain, from, to);
      } else if (kind == "steps") {
        playSteps(line.word(1), layers, own, gain, from, to, line);
      } else if (kind == "tune") {
        playTune(line, layers, own, gain, from, to);
      } else if (kind == "sprinkle") {
        sprinkle(line.number(1), layers, own, gain, from, to);
      } else {
        line.fail(fmt::format("what does \"{}\" play?", kind));
      }
      for (const Statement& below : line.inside)
        if (below.kind() == "echo")
          addEchoes(own, below.number(1) * beat_, below.number(2), int(below.number(3)));
      // Added with its echoes, which thus repeat this part and none of the others.
      wave_.add(own, 0);
    }
  }

  void playAll(const std::vector<Layer>& layers, Wave& wave, const Note& note) {
    for (const Layer& layer : layers) play(layer, wave, note, chance_);
  }

  /// All tones of each chord, for as long as it lasts.
  void playPad(const std::vector<Layer>& layers, Wave& wave, float gain, int from, int to) {
    for (float bar = float(from); bar < float(to); bar += perChord_) {
      // The last chord is cut where the part ends: four bars a chord from 0 to 6 hold the second
      // one for two bars.
      const float length = std::min(perChord_, float(to) - bar) * kBeats * beat_;
      const std::vector<float>& chord = chordAt(bar);
      for (size_t i = 0; i < chord.size(); ++i)
        playAll(layers, wave, {bar * kBeats * beat_, chord[i], gain * (i < 2 ? 0.75f : 1), length});
    }
  }

  /// A row of steps that fills a bar or several: 1 to 5 are the chord's tones, ' above them lifts by an
  /// octave, x plays at the layers' own pitch, X louder, . is silent.
  void playSteps(const std::string& pattern, const std::vector<Layer>& layers, Wave& wave, float gain,
                 int from, int to, const Statement& line) {
    std::vector<std::pair<char, int>> steps;
    for (const char sign : pattern) {
      if (sign == '"') continue;
      // Lifts the step before it and takes no place in the row, so "1''" is one step, two octaves
      // up.
      if (sign == '\'' && !steps.empty())
        ++steps.back().second;
      else
        steps.emplace_back(sign, 0);
    }
    if (steps.empty() || steps.size() % 16 != 0) line.fail("steps come in bars of 16");
    const float step = beat_ / 4;
    for (int bar = from; bar < to; ++bar)
      for (size_t i = 0; i < 16; ++i) {
        // Counted from the part's first bar, so a pattern always begins at its start. One of 32
        // steps fills two bars and then comes again.
        const auto [sign, up] = steps[(size_t(bar - from) * 16 + i) % steps.size()];
        if (sign == '.') continue;
        // Sixteen steps make a bar. At half a second a beat, step 3 of bar 2 starts at 35 * 0.125
        // = 4.375 seconds.
        Note note{(float(bar) * kBeats * 4 + float(i)) * step, 1, gain, step};
        // Asks for the chord at the step itself, since it may change within a bar.
        if (sign >= '1' && sign <= '5')
          note.pitch = chordAt(float(bar) + float(i) / 16)[size_t(sign - '1')] * float(1 << up);
        else if (sign == 'X')
          note.gain *= 1.5f;
        else if (sign != 'x')
          line.fail(fmt::format("\"{}\" is no step", sign));
        // Drawn once a note, so all its layers get louder or softer together.
        note.gain *= float(chance_.real(0.88, 1));  // no machine hits twice alike
        playAll(layers, wave, note);
      }
  }

  /// Notes by name, each with its length in beats, again and again until the last bar: "A4:1.5 G4:0.5 .:2".
  void playTune(const Statement& line, const std::vector<Layer>& layers, Wave& wave, float gain, int from,
                int to) {
    // Gain and both bars have to be written for a tune, as the notes are found by their place.
    constexpr size_t kFirst = 4;  // after GAIN FROM TO
    if (line.words.size() <= kFirst) line.fail("a tune needs notes");
    const float end = float(to * kBeats);
    size_t i = kFirst;
    for (float beat = float(from * kBeats); beat < end; i = i + 1 < line.words.size() ? i + 1 : kFirst) {
      const std::string& word = line.words[i];
      const size_t colon = word.find(':');
      const float beats = colon == std::string::npos ? 1 : std::strtof(word.c_str() + colon + 1, nullptr);
      // A length that can't be read comes out as 0 and is refused too; with it the beat would
      // stand still and the loop would not end.
      if (beats <= 0) line.fail(fmt::format("\"{}\" has no length", word));
      const std::string name = word.substr(0, colon);
      // A rest plays nothing, but its beats still pass below.
      if (name != ".")
        playAll(layers, wave,
                {beat * beat_, pitchOf(name, line), gain * float(chance_.real(0.88, 1)),
                 std::min(beats, end - beat) * beat_});
      beat += beats;
    }
  }

  /// Single tones here and there, from the upper part of the chord.
  void sprinkle(float perBeat, const std::vector<Layer>& layers, Wave& wave, float gain, int from, int to) {
    for (int beat = from * kBeats; beat < to * kBeats; ++beat) {
      // One draw for each beat, so a beat has one tone at most; 0.25 plays about one beat in four.
      if (chance_.real() >= perBeat) continue;
      const std::vector<float>& chord = chordAt(float(beat) / kBeats);
      // Leaves out the root and fifth at the front of the chord, then lifts the tone by one octave
      // or, about a third of the time, by two.
      const float tone = chord[size_t(chance_.whole(2, 4))] * (chance_.real() < 0.35 ? 4 : 2);
      playAll(layers, wave, {float(beat) * beat_, tone, gain * float(chance_.real(0.5, 1)), beat_});
    }
  }

  Random chance_;
  // Holds where the recipe has no such line. This loudness goes to level as it is, without the sum
  // in readLoudness.
  float beat_ = 0.5f, perChord_ = 4, loudness_ = -21;
  int bars_ = 0;
  std::vector<std::vector<float>> chords_;
  Room room_{0.5f, 2, 4, 0.3f};
  Wave wave_;
};

}  // namespace

Wave makeSong(const Statement& recipe) { return Song(recipe).take(); }

}  // namespace quennary
