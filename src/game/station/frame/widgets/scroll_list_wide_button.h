#pragma once

#include "game/windows/toolkit/sounded_button.h"

namespace quennary {

/// The tall button at the edge of a paged list. It points left, or turned half a turn about its corner,
/// right. Layouts place either form by what it covers. PagedList brings both.
class ScrollListWideButton : public SoundedButton {
 public:
  explicit ScrollListWideButton(bool rotated = false);
  void draw(Renderer& renderer, const Look& parent) override;

 private:
  DisplayObjectPtr plate_;  // drawn behind whichever skin is shown, and no part of the button's size
};

}  // namespace quennary
