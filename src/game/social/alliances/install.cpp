#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/alliances/alliance_controller.h"

namespace quennary {
namespace {

/// "roles" has each member's status by name.
Value describeAlliance() {
  if (!Global::basePlayer) return {};
  AllianceController& alliances = AllianceController::get();
  const AlliancePtr& own = alliances.getCurrent();
  if (!own) return Value::object({{"name", ""}, {"status", 0}});
  Value roles = Value::object();
  for (const AllianceMember& member : own->getMembers()) roles.set(member.getName(), member.getStatus());
  return Value::object({{"name", own->getName()},
                        {"status", alliances.getStatus()},
                        {"members", own->getMemberCount()},
                        {"roles", roles},
                        {"requests", own->getNumRequests()},
                        {"unread", own->numNewMessages()},
                        {"type", own->getType()},
                        {"level", own->getMinimumDP()},
                        {"kits", alliances.getInventory().getItem(alliance_rules::kConstructionKit).amount}});
}

}  // namespace

void installAlliances(Features& features) {
  features.add(playerPart<AllianceController>());
  features.add(ConsoleValue{"alliance", describeAlliance});
}

}  // namespace quennary
