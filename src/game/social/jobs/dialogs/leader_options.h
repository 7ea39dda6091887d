#pragma once

#include <string>

#include "game/windows/ui_window.h"

namespace quennary {

class Group;
class Sector;

/// The leader decides where the group goes next: to another sector of the same kind, to one picked on the
/// map, home, or nowhere. Pirates' asteroids can be mined first. Leaving is locked for ten seconds after a
/// hit.
class UIGroupLeaderOptionsDialog final : public UIWindow {
 public:
  UIGroupLeaderOptionsDialog();
  /// `closeAble`: the leader has asked for it, rather than the goal being reached. It chooses the title.
  void show(bool closeAble = false);
  /// For any group, also one that the player is not in.
  void showFor(const Group& group, bool closeAble);

 private:
  void build() override;
  void showMining();
  void checkJumpButton();
  void chooseOnMap();
  void sendTo(const std::string& sector, std::string_view objective) const;

  std::shared_ptr<Sector> autoSector;
  std::string objective_;
  bool closeAble_ = false, offersMining_ = false, isLaunchingAfterMining = false;
};

}  // namespace quennary
