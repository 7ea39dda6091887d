#pragma once

#include "content/tool/vector.h"

namespace quennary {

/// The one light of the game: a warm sun from the upper left, blue sky, a cold rim from behind. Directions
/// are those of the screen with x to the right, y down the ground towards the viewer and z up.
struct Light {
  Vec3 key = unit({-0.66f, -0.34f, 0.66f}), keyColour{2.75f, 2.52f, 2.20f};
  Vec3 sky{0.16f, 0.22f, 0.38f}, ground{0.05f, 0.045f, 0.07f};
  Vec3 rim = unit({0.75f, 0.45f, 0.25f}), rimColour{0.45f, 0.75f, 1.15f};
};
/// Towards the viewer: the ground is seen flattened to 0.8, heights are lifted by 0.6.
constexpr Vec3 kViewer{0, 0.6f, 0.8f};

struct Environment {
  float open = 1;  ///< share of the sky that is seen
  float lit = 1;   ///< share of the sun that is seen
};

/// The light a surface sends to the viewer.
Vec3 shaded(Vec3 colour, float rough, float metal, Vec3 normal, Environment around, const Light& light = {});

}  // namespace quennary
