#pragma once

#include <string_view>
#include <utility>
#include <vector>

#include "content/tool/recipe.h"
#include "content/tool/world/paint.h"

namespace quennary {

/// What a line says about an effect, read once for all pixels.
struct EffectLook {
  explicit EffectLook(const RecipeLine& line, int width, int height)
      : colour(shownColour(line.rgb("colour", 0xFFFFFF))),
        second(shownColour(line.rgb("second", line.rgb("colour", 0xFFFFFF)))),
        hot(shownColour(line.rgb("hot", line.rgb("colour", 0xFFFFFF)))),
        seed(uint32_t(line.whole("seed", 1))),
        amount(line.number("amount", 1)),
        ratio(float(height) / float(width)) {}

  Vec3 colour, second, hot;
  uint32_t seed;
  float amount;
  float ratio;  ///< height by width
};

/// The pixel at a place, counted in half widths from the middle, at a phase from 0 to 1 of the clip.
using Effect = Pixel (*)(Vec2 place, float phase, const EffectLook& look);
using EffectList = std::vector<std::pair<std::string_view, Effect>>;

// Everything a line "effect NAME form=..." can be, by theme.
EffectList shieldEffects();
EffectList shipEffects();
EffectList skyEffects();
EffectList markEffects();
EffectList blastEffects();

/// Lines of a honeycomb: 1 on a border, 0 inside a cell. `cell` gets a number that belongs to the cell.
float honeycomb(Vec2 place, float size, uint32_t& cell);

}  // namespace quennary
