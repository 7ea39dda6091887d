#pragma once

#include <string>

#include "game/social/groups/creation/crew.h"
#include "game/windows/popups/popup_base.h"

namespace quennary {

/// The first of the two steps by which the job board creates a group: a sector or the raid.
class FightgroupSelectLocationPopup final : public PopupBase {
 public:
  /// With the sector that was picked before, if the player has come back from the second step.
  explicit FightgroupSelectLocationPopup(std::string sector = {});

 private:
  void initPopup() override;

  const std::string selectedSector_;
};

/// The second step: the size of the group and the ships that it asks for. It closes when the request is sent.
class CreateInstanceFightGroupPopup final : public PopupBase {
 public:
  CreateInstanceFightGroupPopup(std::string sector, std::string objective);

 private:
  void initPopup() override;

  const std::string sector_, objective_;
  GroupCrew crew_;
};

}  // namespace quennary
