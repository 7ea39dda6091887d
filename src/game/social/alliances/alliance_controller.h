#pragma once

#include <functional>
#include <map>

#include "base/signal.h"
#include "game/core/events.h"
#include "game/social/alliances/alliance.h"
#include "game/social/alliances/alliance_inventory.h"

namespace quennary {

class ServerMessage;

/// The player's alliance, and the last record of each other one. It applies what the server tells and raises
/// the AllianceEvents. The own alliance is pending from the moment its name is known until its record has
/// arrived. The player's "alliance_name" and "alliance_id" are kept current from here.
///
/// The events about a member carry `alliance` only when that is the player's own.
class AllianceController {
 public:
  explicit AllianceController(BasePlayer& player);
  static AllianceController& get();

  /// Null without an alliance and while it is pending.
  const AlliancePtr& getCurrent() const { return current_; }
  bool isMember(std::string_view alliance) const { return !name_.empty() && alliance == name_; }
  /// The player's role in the own alliance; 0 without one.
  int getStatus() const;
  bool isMemberWithStatus(std::string_view alliance, int status) const {
    return isMember(alliance) && getStatus() == status;
  }
  /// Whether the player is the founder or a leader.
  bool isAdmin() const { return getStatus() >= AllianceMember::LEADER; }
  AlliancePtr getAlliance(const std::string& name) const;
  AllianceInventory& getInventory() { return inventory_; }

  /// Calls back with every record of that alliance which arrives while the scope lasts.
  void requestAlliance(Scope& scope, const std::string& name,
                       std::function<void(const AlliancePtr&)> arrived);
  void requestAllianceList(Scope& scope, std::function<void(const Value& alliances)> arrived);
  /// Loads the own alliance's board, unless it is there.
  void requestMessages(const std::string& name);

  Signal<> settingsChanged;  ///< the own alliance's description, invitation type or minimum level
  Signal<> refused;          ///< a change was not made; the player has been told

  // No caller in the game.
  void dissolve();

 private:
  void listen();
  void listenToOwn();
  void announceDecoding();
  void on(ServerMessage message, std::function<void(const Value&)> apply, bool tellsRefusal = true);
  void set(const std::string& name, int status);
  void clear();
  void beginMembership(const std::string& name, bool founded);
  void endMembership(Notice<AllianceEvent> notice);
  void onInformation(const Value& news);
  void onMemberAdded(const Value& news);
  void onMemberGone(const Value& news, Notice<AllianceEvent> own, Notice<AllianceEvent> others);
  void changeStatus(int id, int status, Notice<AllianceEvent> notice);
  void raise(Notice<AllianceEvent> notice, AllianceMember member);

  BasePlayer& player_;
  AllianceInventory inventory_;
  std::string name_;
  int toldStatus_ = 0;  // the player's, until the alliance's record has come
  AlliancePtr current_;
  bool justCreated_ = false;
  std::map<std::string, AlliancePtr> alliances_;
  Signal<const AlliancePtr&> informed_;
  Signal<const Value&> listed_;
  Scope scope_;
};

}  // namespace quennary
