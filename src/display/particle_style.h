#pragma once

#include <optional>
#include <string_view>

#include "display/geometry.h"

namespace quennary {

/// How particles are born and what becomes of them. Sizes in units, times in seconds, angles in radians,
/// clockwise from the right.
struct ParticleStyle {
  /// Somewhere between value - spread and value + spread.
  struct Around {
    float value = 0, spread = 0;
  };
  struct Color {
    float red = 1, green = 1, blue = 1, alpha = 1;
    Color() = default;
    Color(Rgb color, float alpha = 1)
        : red(float(color >> 16 & 255) / 255),
          green(float(color >> 8 & 255) / 255),
          blue(float(color & 255) / 255),
          alpha(alpha) {}
  };

  int most = 100;      ///< alive at once; so many are born in each lifespan
  float duration = 0;  ///< of the emission, 0 for ever
  bool adds = false;   ///< additive blending
  Around lifespan{1, 0};
  Point placeSpread;  ///< around the emitter

  Around startSize{32, 0}, endSize{32, 0};  ///< width of the texture
  Around startTurn, endTurn;                ///< of the texture
  Color startColor, endColor;
  Color startColorSpread{0, 0}, endColorSpread{0, 0};

  Around angle, speed;
  Point gravity;
  Around outward, sideways;  ///< acceleration away from where it was born, and round it

  /// Instead of flying freely they circle the emitter, from one distance to the other.
  bool circles = false;
  Around startDistance, endDistance, circling;

  /// Reads the XML that particle editors write. Nothing, with a log line that names it, when it is broken.
  static std::optional<ParticleStyle> read(std::string_view xml, std::string_view name);
};

}  // namespace quennary
