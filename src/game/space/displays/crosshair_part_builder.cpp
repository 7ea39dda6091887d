#include "game/space/displays/crosshair_part_builder.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "game/core/angles.h"

namespace quennary {
namespace {

struct Light {
  float red, green, blue;
};

constexpr Light kBestLight{0.20f, 0.90f, 0.50f}, kPoorLight{1, 0.24f, 0.22f}, kMiningLight{1, 0.70f, 0.25f};
constexpr int kLongestPart = 2000;  // the ranges come from the server
constexpr float kFadeOut = 20;      // units before the longest range
constexpr float kFill = 0.17f, kEdgeLight = 0.20f, kArcLight = 0.4f;
constexpr float kHullClearance = 90;

float ramp(float from, float to, float value) {
  return to > from ? std::clamp((value - from) / (to - from), 0.f, 1.f) : float(value >= to);
}

/// A thin line, by the distance from it.
float stroke(float distance, float width = 1.6f) { return std::max(0.f, 1 - std::abs(distance) / width); }

/// Light adds to the sky and covers only a little of it.
void setLight(uint8_t* pixel, Light color, float strength) {
  const float full = std::min(1.f, strength) * 255;
  pixel[0] = uint8_t(color.red * full + 0.5f);
  pixel[1] = uint8_t(color.green * full + 0.5f);
  pixel[2] = uint8_t(color.blue * full + 0.5f);
  pixel[3] = uint8_t(0.4f * full + 0.5f);
}

/// What a wedge looks like at one distance from the ship.
struct Band {
  Light color;
  float strength, arc;
};

Band bandAt(WeaponRange range, float radius) {
  const float min = float(range.min), best = float(range.optimal), max = float(range.max);
  const float far = std::max(best, max - kFadeOut);
  const bool red = range.optimal < range.max - 15;
  const float poor = !red ? 0 : radius < min ? 1 - ramp(0, min, radius) : ramp(best, far, radius);
  const float strength = radius < min    ? std::lerp(0.3f, 1.f, ramp(0, min, radius))
                         : radius <= far ? std::lerp(1.f, 0.2f, red ? ramp(best, far, radius) : 0)
                                         : (red ? 0.2f : 1) * (1 - ramp(far, max, radius));
  // Arcs mark where the best range begins and ends, and the longest range.
  const float arc = (range.min > 0 ? stroke(radius - min) : 0) + (red ? stroke(radius - best) : 0) +
                    stroke(radius - (max - 3), 2.2f);
  return {
      {std::lerp(kBestLight.red, kPoorLight.red, poor), std::lerp(kBestLight.green, kPoorLight.green, poor),
       std::lerp(kBestLight.blue, kPoorLight.blue, poor)},
      strength * ramp(0, kHullClearance, radius),
      arc};
}

}  // namespace

TexturePtr CroshairPartBuilder::getCrosshairPart(WeaponRange range, double degrees) {
  constexpr int kBandsPerUnit = 4;
  const int length = std::clamp(range.max, 1, kLongestPart);
  const float slope = float(std::tan(degrees / 2 * MathUtils::DEG_TO_RAD));
  const int half = int(float(length) * slope) + 2;
  std::vector<Band> bands;
  for (int i = 0; i < length * kBandsPerUnit; ++i) bands.push_back(bandAt(range, float(i) / kBandsPerUnit));

  Picture picture(length, 2 * half);
  for (int y = 0; y < half; ++y)
    for (int x = int(float(y) / slope); x < length; ++x) {
      const float along = float(x) + 0.5f, aside = float(y) + 0.5f;
      const size_t index = size_t(std::sqrt(along * along + aside * aside) * kBandsPerUnit);
      if (index >= bands.size()) break;
      const Band& band = bands[index];
      // Wedges leave a small gap between them, and their edges are brighter.
      const float inside = along * slope - aside - 1.5f;
      const float light = band.strength * (kFill + kEdgeLight * stroke(inside, 5)) + kArcLight * band.arc;
      setLight(picture.at(x, half + y), band.color, light * ramp(0, 1.2f, inside));
      std::copy_n(picture.at(x, half + y), 4, picture.at(x, half - 1 - y));
    }
  return Texture::whole(std::move(picture));
}

TexturePtr CroshairPartBuilder::getMiningLine(int length) {
  constexpr int kHeight = 28, kDash = 26;
  Picture picture(std::clamp(length, 1, kLongestPart), kHeight);
  for (int y = 0; y < kHeight; ++y)
    for (int x = 0; x < picture.width; ++x) {
      const float aside = float(y) + 0.5f - kHeight / 2, left = float(picture.width - x);
      const float dash = std::min(1.f, 6 * stroke(float(x % kDash) - kDash / 2, kDash / 3.f));
      const float line = (0.8f * dash * stroke(aside, 2.2f) + 0.18f * stroke(aside, 10)) * ramp(0, 12, left);
      const float tip = stroke(left - 3 - std::abs(aside), 2.5f) * ramp(0, 3, kHeight / 2 - std::abs(aside));
      setLight(picture.at(x, y), kMiningLight, line * ramp(0, kHullClearance, float(x)) + tip);
    }
  return Texture::whole(std::move(picture));
}

}  // namespace quennary
