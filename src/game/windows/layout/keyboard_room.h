#pragma once

#include "base/clock.h"

namespace quennary {

/// The height to keep free for a soft keyboard. A press on a button takes the focus and with it the keyboard,
/// so the height is kept for a moment longer: otherwise the button would move away from under the finger.
class KeyboardRoom {
 public:
  /// To be asked in every frame.
  float height();

 private:
  float last_ = 0;
  Duration keptUntil_{};
};

}  // namespace quennary
