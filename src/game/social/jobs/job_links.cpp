#include "game/social/jobs/job_links.h"

#include "game/core/global.h"
#include "game/services/analytics/analytics_events.h"
#include "game/social/groups/dialogs/mission_offer.h"
#include "game/social/groups/lists/active_group.h"
#include "game/social/groups/lists/group_list.h"
#include "game/social/pvp/quickmatch_create.h"
#include "game/social/pvp/quickmatch_search.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {

void openMissionOffer(const GroupPtr& group, bool isHelpRequest) {
  Global::gpuUI->get<UIFightGroupMissionOffer>().show(group, isHelpRequest);
}

void openGroupCreation() { PopupManager::open(PopupsEnum::FIGHTGROUP_SELECT_LOCATION_POPUP); }

void openActiveGroup() { Global::gpuUI->get<UIFightGroupActive>().show(); }

void openGroupList() { Global::gpuUI->get<UIFightGroupList>().show(); }

void openMatchCreation() {
  PvpHudAnalyticsEvent::instance().track(Value::object());
  Global::gpuUI->get<UIPVPQuickmatchCreate2>().show();
}

void openMatchSearch() { Global::gpuUI->get<UIPVPQuickmatchSearch>().show(); }

}  // namespace quennary
