#pragma once

#include <string>

#include "base/clock.h"
#include "game/windows/ui_element.h"

namespace quennary {

/// An announcement of two lines below the ship: for training and royal sectors, waves, groups and outposts.
/// It comes at once and goes by itself or with the sector; a newer one takes its place. Menus in the world
/// lie above it, so that it never covers what it speaks of.
class UITrainingSectorAlert final : public UIElementGpu {
 public:
  UITrainingSectorAlert();

  /// The lines are the texts of `stem` with ".title" and ".text". A number other than -1 replaces "<WAVE>" in
  /// the title.
  void show(const std::string& stem = "traininggrounds", int number = -1, Duration stays = 6s);
  void hide();

 private:
  void place();

  Scope shown_;
};

}  // namespace quennary
