#pragma once

#include "game/social/groups/group.h"

// The windows of other features to which jobs lead.
namespace quennary {

void openMissionOffer(const GroupPtr& group, bool isHelpRequest);
void openGroupCreation();
void openActiveGroup();
void openGroupList();
void openMatchCreation();
void openMatchSearch();

}  // namespace quennary
