#pragma once

#include <fmt/format.h>

#include <string>

#include "content/tool/atlas.h"
#include "content/tool/crew.h"
#include "content/tool/recipe.h"

namespace quennary {

/// What the lines of an atlas recipe draw on. Each line begins with a word that names a drawing function and
/// the name of what it draws: "blast fx_explosion05 frames=16 size=200".
struct Sheet {
  const Plan& plan;
  AtlasPacker& atlas;

  void add(std::string name, const Picture& picture) { atlas.add(std::move(name), picture); }

  /// A row of pictures NAME_0000, NAME_0001 ... drawn at the same time. `draw` gets the number of the frame.
  template <class Draw>
  void frames(const RecipeLine& line, int count, Draw&& draw) {
    std::vector<Bitmap> pictures(static_cast<size_t>(count));
    inParallel(count, [&](int i) { pictures[size_t(i)] = toBitmap(draw(i)); });
    const int first = line.whole("first"), digits = line.whole("digits", 4);
    for (int i = 0; i < count; ++i)
      atlas.add(fmt::format("{}_{:0{}}", line.word(1), first + i, digits), std::move(pictures[size_t(i)]));
  }
};

using DrawLine = void (*)(const RecipeLine& line, Sheet& sheet);

/// The drawing function of a word; throws for an unknown one.
DrawLine drawingOf(const RecipeLine& line);

}  // namespace quennary
