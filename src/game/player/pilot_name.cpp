#include "game/player/pilot_name.h"

#include "game/core/global.h"
#include "rules/accounts.h"

namespace quennary {

std::string pilotName(const std::string& nick, int faction) {
  if (!account_rules::isGuestNick(nick)) return nick;
  return Global::_ln(faction == 1 ? "guest_pilot_1.name" : "guest_pilot_2.name");
}

}  // namespace quennary
