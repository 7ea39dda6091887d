#include "game/player/pilot_name.h"

#include "game/core/global.h"

namespace quennary {

bool isGuest(std::string_view nick) { return nick.substr(0, nick.find('_')) == "guest"; }

std::string pilotName(const std::string& nick, int faction) {
  if (!isGuest(nick)) return nick;
  return Global::_lnR("guest_pilot.name", "%faction",
                      Global::_ln(faction == 1 ? "faction1.name" : "faction2.name"));
}

}  // namespace quennary
