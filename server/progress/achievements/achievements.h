#pragma once

#include <cstdint>
#include <string_view>

namespace quennary::server {

class Game;
class Player;

/// Whether it has reached its maximum, collected or not.
bool hasAchieved(const Game& game, const Player& player, std::string_view name);
/// Whether a goal of the tutorial has been set for the player, now or earlier.
bool hasBegun(const Game& game, const Player& player, std::string_view goal);
/// Adds to the progress of an achievement or a goal, up to its maximum, and tells the player. When the
/// current goal is complete, the next one of its chain follows.
void advanceAchievement(Game& game, Player& player, std::string_view name, int64_t amount = 1);
/// Makes a goal of the tutorial the current one and gives what it grants, once. An empty name clears it.
void setGoal(Game& game, Player& player, std::string_view name);

/// A goal is about to be told to the player: the moment to give its mission or to change "in_tutorial".
/// The name is empty when a chain has ended.
struct GoalBegins {
  Player& player;
  std::string_view name;
};

}  // namespace quennary::server
