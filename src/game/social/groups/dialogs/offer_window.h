#pragma once

#include "game/social/groups/group.h"
#include "game/social/groups/hud/sector_preview.h"
#include "game/windows/ui_window.h"

namespace quennary {

enum class PilotStandIn { ship, helmet };
void showPilotShip(Container& holder, const PlayerShipObject& pilot, int size);
/// Puts a pilot's picture into a holder, or the stand-in unless both players allow such pictures.
void showPilotPicture(Container& holder, const PlayerShipObject& pilot, int size, PilotStandIn standIn);

/// The base of the windows that put a group before the player: objective, sector, members and bonus, and for
/// a raid its ships, difficulty and the player's tickets. It closes when the player joins any group, and when
/// this one is gone.
class GroupOfferWindow : public UIWindow {
 protected:
  GroupOfferWindow(const char* scriptName, GroupSectorPreview::Options preview);
  /// With the art for that kind of group.
  void openFor(GroupPtr group, const char* art, const char* raidArt);
  /// Fills all but "confirmbtn".
  void build() override;

  GroupPtr group_;

 private:
  void showSector();
  void showMembers();
  void showRaid();

  const GroupSectorPreview::Options preview_;
};

}  // namespace quennary
