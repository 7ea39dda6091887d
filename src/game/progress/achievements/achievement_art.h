#pragma once

#include "game/assets/models/clip_sprite.h"
#include "game/player/achievement.h"

// How achievements and ranks are shown, wherever they are.
namespace quennary {

std::string achievementTitle(const Achievement& achievement);
/// In the words for the player's faction, where there are such.
std::string achievementDescription(const Achievement& achievement);
/// Puts the medal of its category into the middle of a holder: golden once it is complete.
void showMedal(Container& holder, const Achievement& achievement, float size);
/// The large medal, as a picture of the world.
std::string medalOf(const Achievement& achievement);
/// The same with the flat sign of its category, as goals have it.
void showGoalSign(Container& holder, const Achievement& goal, Rgb tint);

/// Ranks above the last one keep its name and its emblem.
std::string rankName(int rank);
void showRankEmblem(Container& holder, int rank, float size);

}  // namespace quennary
