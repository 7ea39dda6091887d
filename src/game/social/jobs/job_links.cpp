#include "game/social/jobs/job_links.h"

#include "game/core/global.h"
#include "game/services/analytics/analytics_events.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {

void openMissionOffer(const GroupPtr&, bool) {
  // TODO(social/groups): UIFightGroupMissionOffer::show(group, isHelpRequest)
}

void openGroupCreation() {
  // TODO(social/groups): open FIGHTGROUP_SELECT_LOCATION_POPUP
}

void openActiveGroup() {
  // TODO(social/groups): UIFightGroupActive::show()
}

void openMatchCreation() {
  PvpHudAnalyticsEvent::instance().track(Value::object());
  // TODO(social/pvp): UIPVPQuickmatchCreate2::show()
}

void openMatchSearch() {
  // TODO(social/pvp): UIPVPQuickmatchSearch::show()
}

}  // namespace quennary
