#pragma once

#include <fmt/format.h>

#include <string>

#include "content/tool/atlas.h"
#include "content/tool/recipe.h"
#include "content/tool/thread_pool.h"

namespace quennary {

/// A picture with "far=0.5" lets half of its colours sink into the sky: far things must not compete with
/// ships.
Picture sunk(const RecipeLine& line, Picture picture);

/// What the lines of an atlas recipe draw on. Each line begins with a word that names a drawing function and
/// the name of what it draws: "blast fx_explosion05 frames=16 size=200".
struct Sheet {
  const Plan& plan;
  AtlasPacker& atlas;

  /// One picture, under the name of the line.
  void add(const RecipeLine& line, Picture picture);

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

/// The model of a line: from=FILE, changed by the materials and parts of with=FILE and by colours of its own:
/// hull, trim, hot, lamp =RRGGBB.
std::vector<RecipeLine> modelOf(const Plan& plan, const RecipeLine& line);
/// The files on which its result depends.
std::vector<std::string> modelFiles(const Plan& plan, const RecipeLine& line);

/// A square picture, filled by the model of a line at heading=DEGREES, by the head of person=NAME, or with
/// rock=1 by a stone in the words of rocks. It is meant to be made smaller.
Picture drawPortrait(const Plan& plan, const RecipeLine& line, int side);
Picture drawPilotHead(const Plan& plan, std::string_view name, int side);
std::vector<std::string> pilotFiles(const Plan& plan);  ///< where people are described

using DrawLine = void (*)(const RecipeLine& line, Sheet& sheet);

/// The drawing function of a word; throws for an unknown one.
DrawLine drawingOf(const RecipeLine& line);

}  // namespace quennary
