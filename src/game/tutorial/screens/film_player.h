#pragma once

#include <vector>

#include "game/assets/textures/texture_library.h"
#include "game/tutorial/screens/films.h"

namespace quennary {

class ClipSprite;

/// A piece of space in a picture of the tutorial, where the player's own faction acts out a short film again
/// and again. It lies at the bottom of a group of the recipe, whose other parts it may show and move. Each
/// frame is computed from the time alone, so art that is loaded late simply joins in.
class FilmPlayer : public Container {
 public:
  FilmPlayer(ClipSprite& group, std::span<const FilmActor> actors);
  Rect localBounds() const override { return {0, 0, size_.x, size_.y}; }

 private:
  struct Cast {
    const FilmActor* actor;
    DisplayObjectPtr object;  // none while it loads, and for a part that the recipe leaves out
    FramesPtr frames;         // none for a part
  };
  void cast(size_t index, ClipSprite& group);
  void showMoment();
  void pose(const Cast& cast) const;
  Point placeOf(Point share) const { return {share.x * size_.x, share.y * size_.y}; }

  Point size_;
  std::vector<Cast> cast_;
  float time_ = 0;
  Scope scope_;
};

}  // namespace quennary
