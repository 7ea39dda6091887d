#pragma once

#include <cstdint>

#include "content/tool/vector.h"

namespace quennary {

inline uint32_t scramble(uint32_t v) {
  v = (v ^ v >> 16) * 0x7feb352du;
  v = (v ^ v >> 15) * 0x846ca68bu;
  return v ^ v >> 16;
}
/// A number that belongs to a cell of a grid, always the same.
inline uint32_t cellHash(int x, int y, int z, uint32_t seed = 0) {
  return scramble(uint32_t(x) * 0x9E3779B1u ^
                  scramble(uint32_t(y) * 0x85EBCA77u ^ uint32_t(z) * 0xC2B2AE3Du ^ seed));
}
inline float share(uint32_t hash) { return float(hash >> 8) * (1.f / 16777216); }  ///< 0 to 1

/// A row of chances for recipes: the same seed draws the same picture.
class SeededRandom {
 public:
  explicit SeededRandom(uint32_t seed) : state_(seed * 747796405u + 1) {}
  float next() {
    state_ = state_ * 1664525u + 1013904223u;
    return share(scramble(state_));
  }
  float next(float from, float to) { return from + (to - from) * next(); }
  float normal() { return std::sqrt(-2 * std::log(next() + 1e-7f)) * std::cos(2 * kPi * next()); }
  Vec3 direction() { return unit({normal(), normal(), normal()}); }

 private:
  uint32_t state_;
};

/// Smooth noise, about -1 to 1, one bump for each unit of length.
float noise(Vec3 p, uint32_t seed = 0);
/// Several layers of noise, each finer and weaker than the one before.
float cloudy(Vec3 p, int layers, uint32_t seed = 0, float gain = 0.5f);
/// Sharp crests, 0 to 1: threads, mountain ridges, cracks.
float ridged(Vec3 p, int layers, uint32_t seed = 0, float gain = 0.5f);

}  // namespace quennary
