#pragma once

#include <memory>
#include <string>

#include "game/account/inside/account_window.h"
#include "game/account/inside/faction_scene.h"
#include "game/account/inside/input_rules.h"

namespace quennary {

class ServerList;

/// The first thing a new player decides: which side to fly for. It fills the screen; one press chooses a
/// side, the next starts the game as a guest, on the server that the account service proposes or on another
/// one. Players who have an account find their way to the login from here.
///
/// An account that was announced elsewhere is completed here instead.
class UISelectFaction : public AccountWindow {
 public:
  /// `servers` is what the account service tells of its servers.
  UISelectFaction(AccountAuthentication& account, const Value& servers);
  ~UISelectFaction() override;
  bool explainsLogins() const override { return true; }
  void opened() override;
  bool pressed(const KeyInput& key) override;

  /// What the account service told, if it can be used here: with at least one server.
  static bool usable(const Value& servers);

 private:
  void place() override;
  void select(int faction);
  void press(int faction);
  void showPanels(double seconds);
  void openServers();
  void chooseServer(const Value& server);
  void start();
  void failed(const std::string& code);
  void showBusy(bool busy);

  const std::shared_ptr<FactionScene> scene_;
  const std::shared_ptr<InputErrorField> problem_;
  std::shared_ptr<ServerList> list_;
  const Value servers_;
  Value server_;
  int faction_ = 0;
  bool busy_ = false;
  Scope motion_;
};

}  // namespace quennary
