#pragma once

#include <string_view>

namespace quennary::server {

class Game;
class Player;

/// A player in the tutorial gets no missions before this is called.
void beginStories(Game& game, Player& player);
/// Whether it has been given and its reward has not been collected.
bool holdsMission(const Player& player, std::string_view mission);
/// Whether all its tasks are done, collected or not.
bool hasCompletedMission(const Game& game, const Player& player, std::string_view mission);
/// Finishes the tasks of a mission that the player holds.
void completeMission(const Game& game, Player& player, std::string_view mission);
bool hasCollectedMission(const Player& player, std::string_view mission);

}  // namespace quennary::server
