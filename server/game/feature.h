#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "base/value.h"
#include "protocol/server_messages.h"
#include "server/players/players.h"

namespace quennary::server {

class Game;
struct Entity;

/// The message that answers a request, or none. A name that the protocol doesn't have doesn't compile.
class Answer {
 public:
  constexpr Answer() = default;
  consteval Answer(const char* name) : message_(ServerMessage(name)) {}

  constexpr bool exists() const { return message_.has_value(); }
  /// Throws when the request has no answer.
  constexpr operator ServerMessage() const { return message_.value(); }

 private:
  std::optional<ServerMessage> message_;
};

/// A request that has passed the general checks and is handed to its feature. The values are what the client
/// sent, as text and in its order; any of them can be nonsense.
class Call {
 public:
  Game& game;
  Player& player;
  const Value& values;
  Answer answer;
  Value refusal = {};  ///< the fields that refuse() adds to the answer

  int64_t number(int place) const { return values[std::to_string(place)].integer(-1); }
  std::string text(int place) const { return values[std::to_string(place)].text(); }
  /// Sends the request's answer with "successful" 1.
  void reply(Value fields = Value::object()) const { answerWith(1, fields); }
  /// For refusals that tell a reason: `return call.refuse(Value::object({{"error", 3}}));`
  bool refuse(Value fields) {
    refusal = std::move(fields);
    return false;
  }
  /// Sends the refusal, if the request has an answer. The game does it when the request wasn't carried out.
  void replyRefusal() const {
    if (answer.exists()) answerWith(0, refusal);
  }

 private:
  void answerWith(int successful, const Value& fields) const;
};

/// One row for each request that clients can send.
struct Request {
  std::string_view name;
  /// Does what was asked for and tells the player. False refuses, and nothing may have changed then.
  bool (*run)(Call& call);
  Answer answer = {};  ///< a refusal is sent as this message with "successful" 0
  int values = 0;      ///< how many there must be at least

  enum class Where : uint8_t { anywhere, space, station } where = Where::anywhere;
  /// Name in the price list; paid when the request has succeeded, refused when the player can't.
  std::string_view price = "";
  bool moderators = false;
  bool unsignedValues = false;  ///< the few that clients send without a signature
};

/// One line of the control connection, handed to the feature whose command it names.
class CommandCall {
 public:
  Game& game;
  const std::vector<Value>& words;  ///< the command's name is word 0

  /// None when the line is shorter.
  const Value& word(size_t place) const { return place < words.size() ? words[place] : Value::none; }
  /// The player in the game whom that word names; "me" is the only one with a client. Throws without one.
  Player& player(size_t place) const;
  /// That player's ship. Throws unless it is in space.
  Entity& ship(size_t place) const;
};

/// One row for each command with which tests and scripts make something happen.
struct Command {
  std::string_view name;
  /// Returns the result, if there is one. Throws std::runtime_error with a message for whoever asked.
  Value (*run)(CommandCall& call);
  std::string_view usage;  ///< "PLAYER [AMOUNT]"
  std::string_view about;
};

/// One row for each kind of event that a feature wants to hear of. Made by `listen`.
struct Listener {
  const std::type_info* event;
  void (*run)(Game& game, const void* event);
};

template <class Event>
Event eventTakenBy(void (*)(Game&, const Event&));

/// `listen<onDocked>()` for a function `void onDocked(Game&, const Docked&)`; see game/events.h.
template <auto handler>
constexpr Listener listen() {
  using Event = decltype(eventTakenBy(handler));
  return {&typeid(Event),
          [](Game& game, const void* event) { handler(game, *static_cast<const Event*>(event)); }};
}

/// What one part of the game adds to the server. Everything but the name is optional.
struct Feature {
  std::string_view name;
  std::span<const Request> requests;
  void (*inform)(Game& game, Player& player, Value& information) = nullptr;  ///< its keys of "onPlayerInfo"
  void (*dock)(Game& game, Player& player, Value& station) = nullptr;        ///< its keys of "onEnterStation"
  void (*enter)(Game& game, Player& player) = nullptr;  ///< after the login, when the information is sent
  void (*leave)(Game& game, Player& player) = nullptr;  ///< just before the player leaves the game
  void (*tick)(Game& game, int64_t now) = nullptr;      ///< five times a second
  void (*second)(Game& game, int64_t now) = nullptr;    ///< once a second
  std::span<const Listener> listeners = {};
  std::span<const Command> commands = {};
};

/// All of them, in the order in which they are called.
std::span<const Feature* const> features();
const Request* findRequest(std::string_view name);

}  // namespace quennary::server
