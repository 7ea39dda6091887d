#pragma once

#include <string>

#include "base/clock.h"
#include "base/scope.h"
#include "game/windows/banners/banner.h"

namespace quennary {

/// An announcement of two lines above the ship, which goes by itself: for training and royal sectors, waves,
/// groups and outposts. It is about what happens now, so a newer one takes its place, and one that had to
/// wait too long for other banners is not shown. `Global::gpuUI->get<UITrainingSectorAlert>()`.
class UITrainingSectorAlert final : public Container {
 public:
  UITrainingSectorAlert();

  /// The lines are the texts of `stem` with ".title" and ".text". A number other than -1 replaces "<WAVE>" in
  /// the title.
  void show(const std::string& stem = "traininggrounds", int number = -1, Duration stays = 6s);
  /// The same for an outpost that has fallen, or that now stands for the player's faction: one of the moments
  /// that pilots fly for, so it is shown large.
  void showOutpost(const std::string& stem, bool fallen);
  void hide();
  bool isShown() const { return !banner_.expired(); }

 private:
  void announce(Banner::Options options, PlainBanner::Fill fill);

  std::weak_ptr<Banner> banner_;
  Scope here_;  // until it is about something else
};

}  // namespace quennary
