#pragma once

#include <map>

#include "game/player/achievement.h"
#include "game/windows/popups/popup_base.h"

namespace quennary {

class ScrollBox;

/// The player's achievements on four tabs, two tiles in a row, above the rank and the progress of all. It
/// follows the model while it is open, and keeps its place in the list meanwhile.
class AchievementsPopup final : public PopupBase {
 public:
  AchievementsPopup();

 private:
  void initPopup() override;
  void showCategory(std::string_view category);
  void showProgress();
  void fillTile(const Achievement& achievement);

  std::shared_ptr<ClipSprite> art_;
  std::shared_ptr<ScrollBox> list_;
  std::map<std::string, std::shared_ptr<ClipSprite>> tiles_;  // of the chosen tab, by achievement
};

}  // namespace quennary
