#pragma once

#include <string>

#include "base/clock.h"
#include "game/windows/ui_element.h"

namespace quennary {

/// An announcement of two lines in the middle of the screen, which takes no touches and goes by itself: for
/// training and royal sectors, waves, groups and outposts. `Global::gpuUI->get<UITrainingSectorAlert>()`.
class UITrainingSectorAlert final : public UIElementGpu {
 public:
  UITrainingSectorAlert();

  /// The lines are the texts of `stem` with ".title" and ".text". A number other than -1 replaces "<WAVE>" in
  /// the title. With `stay` this call sets no time after which it goes.
  void show(const std::string& stem = "traininggrounds", int number = -1, bool stay = false,
            Duration delay = 6s);
  void hide();

 private:
  Scope hider_, fading_;
};

}  // namespace quennary
