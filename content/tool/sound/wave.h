#pragma once

#include <cmath>
#include <cstdint>
#include <string>
#include <vector>

namespace quennary {

constexpr float kRate = 44100;
constexpr float kTurn = 6.28318531f;

/// Sound that is being made: two channels, any loudness.
struct Wave {
  Wave() = default;
  explicit Wave(double seconds) : left(size_t(seconds * kRate)), right(left.size()) {}

  size_t size() const { return left.size(); }
  double seconds() const { return double(size()) / kRate; }
  void add(const Wave& other, size_t from, float level = 1);
  /// Adds what still rings after the end to the start, so that a loop has no seam.
  void fold(double seconds);
  /// Fades what comes after the end into the start: for sounds that never fall silent.
  void blend(double seconds);

  std::vector<float> left, right;
};

/// A reverb: eight delay lines that feed each other.
struct Room {
  float mix = 0.2f;    ///< how much of it is heard
  float size = 0.5f;   ///< 0.3 a cabin, 1.3 a hangar, 2.6 a hall
  float decay = 0.5f;  ///< seconds until it has gone
  float bright = 0.5f;
};
void addRoom(Wave& wave, const Room& room);

/// Phones play nothing below 300 hertz: takes low tones back until this share of the energy lies above.
void keepAudible(Wave& wave, float share);

/// Makes a sound as loud as ears judge it: decibels of the parts that are heard, with a soft ceiling for the
/// peaks, -1.5 decibels if nothing else is wanted.
void level(Wave& wave, float decibels, float ceiling = 0.841f);

/// How loud a sound is, and how its energy spreads: what can be checked without ears.
struct Measure {
  float loudness = 0, peak = 0;  ///< decibels
  float above300 = 0;            ///< share of the energy that small speakers play
  float centre = 0;              ///< mean frequency, weighted by energy
};
Measure measure(const Wave& wave);

/// An MP3 file whose exact length is kept, so that loops close.
std::string writeMp3(const Wave& wave, int kilobits);

// --- What sounds are made of. Each holds the state of one voice.

/// A band-limited sawtooth, which does not alias.
struct Saw {
  double phase = 0;
  float next(float hertz) {
    const double step = hertz / kRate;
    phase += step;
    if (phase >= 1) phase -= 1;
    return float(2 * phase - 1 - edge(phase, step));
  }
  static double edge(double at, double step) {
    if (at < step) {
      at /= step;
      return at + at - at * at - 1;
    }
    if (at > 1 - step) {
      at = (at - 1) / step;
      return at * at + at + at + 1;
    }
    return 0;
  }
};

/// A filter that gives low, middle and high tones at once and may be moved at any time.
struct Filter {
  float low = 0, band = 0, high = 0;
  void tune(float hertz, float q) {
    g_ = std::tan(kTurn / 2 * std::fmin(0.45f, hertz / kRate));
    k_ = 1 / q;
    a_ = 1 / (1 + g_ * (g_ + k_));
  }
  void next(float x) {
    const float v3 = x - second_, v1 = a_ * first_ + g_ * a_ * v3, v2 = second_ + g_ * v1;
    first_ = 2 * v1 - first_, second_ = 2 * v2 - second_;
    low = v2, band = v1, high = x - k_ * v1 - v2;
  }

 private:
  float first_ = 0, second_ = 0, g_ = 0.1f, k_ = 1, a_ = 0.9f;
};

}  // namespace quennary
