#include "game/connection/smartfox_manager.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/alliances/alliance_controller.h"
#include "game/social/alliances/space/buddy_list.h"
#include "game/social/alliances/space/pilot_profile.h"
#include "game/social/alliances/space/stock_windows.h"
#include "game/social/alliances/station/overview_screen.h"
#include "game/space/hud/menu/cockpit_entry.h"
#include "game/station/frame/screen_ids.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/roots/ui_controller_gpu.h"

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

template <class Window>
Sample windowSample(std::string name) {
  return {std::move(name), [] { Global::gpuUI->get<Window>().open(); }};
}

void showSampleBuddies() {
  const int64_t now = int64_t(Global::server->getServerTime());
  const auto member = [](int id, const char* nick, int64_t seen) {
    return Value::object(
        {{"id", id}, {"nick", nick}, {"rank", id}, {"last_login", seen}, {"faction", 1}, {"type", "A_Noob"}});
  };
  Value online = member(1204, "Kessa Dorn", now);
  online.set("room", 105);
  auto& list = Global::gpuUI->get<UIAllianceBuddyList>();
  list.showMembers(
      Value::list({online, member(311, "Brannik", now - 600'000), member(87, "Ilo Varr", now - 90'000'000)}));
  list.open();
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

  features.add(CockpitEntry{"alliancemembers", "people", 20,
                            [] { Global::gpuUI->get<UIAllianceBuddyList>().show(); },
                            [] { return Global::basePlayer->isInAlliance(); }});
  features.add(Sample{"alliances.members", showSampleBuddies});
  features.add(
      Sample{"alliances.profile", [] { Global::gpuUI->get<UIPilotProfile>().show(Global::getPlayerID()); }});
  features.add(Sample{"alliances.profile-popup",
                      [] { PopupManager::open<PilotProfilePopup>(Global::getPlayerID()); }});
  features.add(windowSample<UIBattlestarConstructionWindow>("alliances.battlestar"));
  features.add(windowSample<UIBattlestarUpgradeWindow>("alliances.battlestar-upgrade"));
  features.add(windowSample<UIInstallJumpgateLock>("alliances.lock"));
  features.add(windowSample<UIDecodeJumpgateLock>("alliances.decode"));
}

}  // namespace quennary
