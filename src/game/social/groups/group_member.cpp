#include "game/social/groups/group_member.h"

#include <cmath>

#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/player/pilot_name.h"
#include "game/social/groups/fight_group_controller.h"

namespace quennary {

std::string PlayerShipObject::getName() const {
  // The record is as old as the group.
  const UserPtr user = Global::server ? Global::server->getSFS().user(getServerUID()) : nullptr;
  return pilotName(user ? user->name : text("nick"), getFaction());
}

std::string PlayerShipObject::getGroupBonusPercent() const {
  const double percent = getGroupBonus();
  return percent < 9.5 ? fmt::format("{:.1g}", percent) : std::to_string(std::lround(percent));
}

std::string GroupMember::getGroupBonusPercent() const {
  return std::to_string(std::lround(getGroupBonus() * 100));
}

GroupPtr GroupMember::getGroup() const { return Global::getGroupController()->getGroup(group_); }

}  // namespace quennary
