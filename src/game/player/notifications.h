#pragma once

#include <deque>
#include <functional>
#include <string>
#include <type_traits>

#include "game/core/dispatcher.h"
#include "game/core/global.h"

namespace quennary {

class BasePlayer;

/// Short notices at the top of the screen, one after the other in the order in which they came. Most are made
/// here, from what happens in the client; any feature may add its own. What shows them listens to
/// NotificationEvent, and the next one comes when it releases the last, however that was closed.
class NotificationController {
 public:
  /// What the player has to be in for a notice to hold.
  enum class Membership : uint8_t { none, group, alliance };

  explicit NotificationController(BasePlayer& player);

  void show(std::string text, bool blue = false, bool silent = false);
  /// On the screen, or waiting for its turn.
  bool holds(std::string_view text) const;
  /// Takes a notice back that no longer holds.
  void withdraw(std::string_view text);
  /// Tells of a message of the server by a line, by a sound, or both. The server knows what the player has
  /// switched off, and says so in "notice" and "sound".
  void tell(const Value& news, std::string text, const char* sound = nullptr);
  /// The same for what is only told when the server asks for it: a text, and whom or what it is about.
  void tellIfAsked(const Value& news, const char* key, const std::string& about, const char* sound = nullptr);
  /// Takes back what holds only for members. After a pause or a lost line the player may still be one.
  void endMembership(Membership membership);

 private:
  struct Notification {
    std::string text;  ///< empty once it was taken back on the screen
    bool blue = false, silent = false;
    Membership membership = Membership::none;
  };
  /// Shows what `text` makes of an event, each time it happens; nothing when that is empty.
  template <class Event>
  void on(Notice<Event> notice, std::function<std::string(const std::type_identity_t<Event>&)> text,
          Membership membership = Membership::none) {
    Global::dispatcher->addEventListener(scope_, notice, [this, text, membership](const Event& event) {
      if (std::string words = text(event); !words.empty())
        push({.text = std::move(words), .membership = membership});
    });
  }
  void push(Notification notice);
  void withdrawIf(const std::function<bool(const Notification&)>& isOver);
  /// Takes back what holds only for members, as soon as one of these events tells that the player is none.
  template <class Event>
  void endWith(Membership membership, std::initializer_list<Notice<Event>> ends) {
    for (const Notice<Event>& end : ends)
      Global::dispatcher->addEventListener(scope_, end, [this, membership] { endMembership(membership); });
  }
  void announceGroups();
  void announceAlliances();
  void announceWork();
  void popMessage();
  void nextMessage();

  BasePlayer& player_;
  std::deque<Notification> queue_;  // the first one is on the screen
  Scope scope_;
};

}  // namespace quennary
