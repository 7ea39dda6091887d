#pragma once

#include "game/space/hud/boosters/base_booster.h"

namespace quennary {

/// For the mouse: the boosters that the ship has loaded, in a row in the bottom left corner.
class UIWebBooster final : public UIBaseBooster {
 public:
  UIWebBooster();

  void cleanOptions() override;
  void showInfoForTutorial() override;
  void hideForTutorial() override;
  void showForTutorial() override;

 private:
  Parts partsOf(int slot, std::string_view name, bool installed) override;

  const std::shared_ptr<Container> row_ = add(make<Container>());
  Scope glows_;
};

/// For the mouse: mining laser and repair kit in the bottom right corner, below the cargo bar.
class UIWebActions final : public UIBaseBooster {
 public:
  UIWebActions();

  /// Slides the bar in, and shows or hides the mining laser by the tutorial's progress.
  void refreshMininglaser();

  void showInfoForTutorial() override;
  void hideForTutorial() override;
  void showForTutorial() override;

 private:
  Parts partsOf(int slot, std::string_view name, bool installed) override;
};

}  // namespace quennary
