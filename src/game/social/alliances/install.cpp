#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/alliances/alliance_controller.h"
#include "game/social/alliances/station/overview_screen.h"
#include "game/station/frame/screen_ids.h"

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

  features.add(stationScreen<AllianceListOverviewUI>(ScreenId::ALLIANCE_LIST));
  features.add(stationScreen<AllianceDetailsOverviewUI>(ScreenId::ALLIANCE_DETAILS));
  features.add(stationScreen<AllianceOverviewUI>(ScreenId::ALLIANCE));
  features.add(stationSample("alliances.finder", ScreenId::ALLIANCE_LIST));
  features.add(stationSample(
      "alliances.details", ScreenId::ALLIANCE_DETAILS,
      [](ScreenOptions& options, StationData&) { options.of<AllianceChoice>().overviewId = "Ember Guard"; }));
  features.add(stationSample("alliances.own", ScreenId::ALLIANCE));
}

}  // namespace quennary
