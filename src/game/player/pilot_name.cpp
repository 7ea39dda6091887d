#include "game/player/pilot_name.h"

#include "game/core/global.h"
#include "rules/accounts.h"

namespace quennary {

std::string pilotName(const std::string& nick, int faction) {
  if (!account_rules::isGuestNick(nick)) return nick;
  return Global::_lnR("guest_pilot.name", "%faction",
                      Global::_ln(faction == 1 ? "faction1.name" : "faction2.name"));
}

}  // namespace quennary
