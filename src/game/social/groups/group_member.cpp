#include "game/social/groups/group_member.h"

#include <cmath>

#include "game/core/global.h"
#include "game/social/groups/fight_group_controller.h"

namespace quennary {

std::string PlayerShipObject::getName() const {
  const std::string nick = text("nick");
  if (nick.substr(0, nick.find('_')) != "guest") return nick;
  return Global::_lnR("guest_pilot.name", "%faction",
                      Global::_ln(getFaction() == 1 ? "faction1.name" : "faction2.name"));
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
