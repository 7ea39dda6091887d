#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "base/value.h"
#include "server/players/players.h"

namespace quennary::server {

class Game;

/// A request that has passed all general checks, in the hands of its feature. Values are those that the
/// client sent, as text in their order; any of them can be nonsense.
class Call {
 public:
  Game& game;
  Player& player;
  const Value& values;
  std::string_view answer;

  int64_t number(int place) const { return values[std::to_string(place)].integer(-1); }
  std::string text(int place) const { return values[std::to_string(place)].text(); }
  /// The request's answer, as a success.
  void reply(Value fields = Value::object()) const;
};

/// One row for each request that clients can send.
struct Request {
  std::string_view name;
  /// Does what was asked for and tells the player; false refuses, and nothing may have changed then.
  bool (*run)(Call& call);
  std::string_view answer = "";  ///< message that answers it; a refusal is told in it as successful 0
  int values = 0;                ///< how many there must be at least

  enum class Where : uint8_t { anywhere, space, station } where = Where::anywhere;
  /// Name in the price list; paid when the request has succeeded, refused when the player can't.
  std::string_view price = "";
  bool moderators = false;
  bool unsignedValues = false;  ///< the few that clients send without a signature
};

/// What one part of the game adds to the server. Everything but the requests is optional.
struct Feature {
  std::string_view name;
  std::span<const Request> requests;
  void (*inform)(Game& game, Player& player, Value& information) = nullptr;  ///< its keys of "onPlayerInfo"
  void (*dock)(Game& game, Player& player, Value& station) = nullptr;        ///< its keys of "onEnterStation"
  void (*enter)(Game& game, Player& player) = nullptr;  ///< has come into the game, the information is sent
  void (*leave)(Game& game, Player& player) = nullptr;  ///< is about to leave it
  void (*tick)(Game& game, int64_t now) = nullptr;      ///< five times a second
  void (*second)(Game& game, int64_t now) = nullptr;    ///< once a second
};

/// All of them, in the order in which they are asked.
std::span<const Feature* const> features();
const Request* findRequest(std::string_view name);

}  // namespace quennary::server
