#include "game/social/groups/group_member.h"

#include <cmath>

#include "game/core/global.h"
#include "game/player/pilot_name.h"
#include "game/social/groups/fight_group_controller.h"

namespace quennary {

std::string PlayerShipObject::getName() const { return pilotName(text("nick"), getFaction()); }

std::string PlayerShipObject::getGroupBonusPercent() const {
  const double percent = getGroupBonus();
  return percent < 9.5 ? fmt::format("{:.1g}", percent) : std::to_string(std::lround(percent));
}

std::string GroupMember::getGroupBonusPercent() const {
  return std::to_string(std::lround(getGroupBonus() * 100));
}

GroupPtr GroupMember::getGroup() const { return Global::getGroupController()->getGroup(group_); }

}  // namespace quennary
