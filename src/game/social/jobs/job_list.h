#pragma once

#include "game/social/jobs/job.h"

// Which groups are offered to the player.
namespace quennary {

/// The listed groups and the calls for help that suit the player's ship, oldest first. A call takes the place
/// of its group.
Jobs collectJobs();
/// Whether the player could join it now.
bool isAvailable(const GroupMissionJob& job);
/// The youngest groups of the player's faction that have room.
Jobs newestJobs(size_t most);

bool isAtHome();

}  // namespace quennary
