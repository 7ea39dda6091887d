#pragma once

#include <span>
#include <string_view>

#include "display/geometry.h"

namespace quennary {

constexpr float kFilmSeconds = 5;

/// One thing that appears in a film of the tutorial. Places are shares of the film's width and height, and
/// times are seconds since the film last began.
struct FilmActor {
  enum Kind {
    ship,      ///< has a frame for each heading
    circling,  ///< a ship or a part on an ellipse around `from`, with the radii `to`
    looping,   ///< runs through its frames again and again
    once,      ///< runs through its frames while it is shown
    shots,     ///< flies from `from` to `to` again and again
    beam,      ///< stretches from `from` to `to`
    part,      ///< of the recipe, which is moved
    lamp,      ///< of the recipe, which stays where it is
    bar,       ///< of the recipe, filled from `from.x` to `to.x`
  };

  Kind kind;
  /// A picture of the world, or the name of a part, which a recipe may leave out. "{side}" and
  /// "{colour}" stand for the endings of the factions' pictures.
  std::string_view art;
  float scale = 1;
  Point from = {}, to = from;
  float appears = 0, leaves = kFilmSeconds;
  float arrives = leaves;
  float heading = 0;  ///< of a ship, in degrees clockwise from the right
};

/// From the back to the front; none for an unknown film.
std::span<const FilmActor> actorsOfFilm(std::string_view name);

}  // namespace quennary
