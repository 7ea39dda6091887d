#pragma once

#include <map>

#include "game/windows/ui_window.h"

namespace quennary {

class DominationPanel;
class LayoutGroup;
class ScrollBox;

/// The road of domination over the whole screen: a pad for each level, the player and the members of the
/// alliance on theirs, and below it the panel of the day's and the week's goals. A tap on a plate unfolds who
/// stands there. The HUD is hidden while it is open.
class UILevelMap final : public UIWindow {
 public:
  UILevelMap();
  void show();

 private:
  void build() override;
  void place() override;
  void closed() override;
  /// Worlds, wrecks and fleets beside the road. They move less than it does when one scrolls.
  void addSights();
  void showSight(Container& holder, std::string_view sight);
  void addPads();
  void placePlayers(const Value& members);
  void addPlate(int level, const std::vector<Value>& entries);
  void revealMembers(int level);
  void closeMembers();
  Point padPlace(int level) const;

  std::shared_ptr<ScrollBox> scrollArea_;
  std::shared_ptr<LayoutGroup> page_;
  std::shared_ptr<Container> plates_, members_;
  std::shared_ptr<DominationPanel> panel_;
  std::map<int, std::vector<Value>> places_;  // who stands on each level; the player comes first
  int currentRevealOverlay_ = -1;
  Point laidOutFor_;
  bool justClosed_ = false;  // a double tap on the close button must not reach the bar that opens the map
};

}  // namespace quennary
