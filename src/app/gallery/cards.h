#pragma once

#include "app/gallery/gallery.h"

namespace quennary {

/// A page as a title and a grid of cards, each showing one thing and the call that makes it.
class Cards {
 public:
  /// What the ends of a scrolling box on a card fade into.
  static constexpr Rgb kGround = 0x0D1622;

  Cards(PageContext& context, std::string_view title, std::string_view about, int columns, int rows);

  /// The next card's free area, `width` x `height` large, the first at the top left.
  Container& next(std::string_view title, std::string_view call = {});
  float width, height;

 private:
  Container& area_;
  Point first_, step_;
  int columns_, count_ = 0;
};

}  // namespace quennary
