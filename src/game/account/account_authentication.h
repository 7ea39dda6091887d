#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/signal.h"
#include "base/value.h"
#include "display/display_object.h"

namespace quennary {

class Engine;
class LocalCache;
class Settings;
class Transition;

/// The player's account: who plays, and the windows in which that is decided. So far there are two ways in:
/// the login that is remembered on this device, and a new guest on one of the two sides.
///
/// One window stands at a time, above everything else.
class AccountAuthentication {
 public:
  AccountAuthentication(Engine& engine, Settings& settings, LocalCache& cache, Transition& screen);
  ~AccountAuthentication();

  /// An account may play: the game connects with its data.
  Signal<const Value&> onLogin;

  /// Logs in by itself where that is possible, else asks who wants to play.
  void displayPreGame();
  /// Again with the data of the last login.
  void reLogin();
  void logout();

  void displaySelectFactionUI();
  void displayLoginUI() { displaySelectFactionUI(); }
  void displayError(const std::string& title, const std::string& text, const std::string& button,
                    std::function<void()> pressed);
  void hideWindow();
  /// Whether it is being asked or found out who plays.
  bool busy() const { return window_ != nullptr || !request_.empty(); }
  Signal<> asked;  ///< a window is open in which the player can decide something

  /// What the account service told of the account, kept from one run to the next; none without one.
  Value userloginData() const;
  std::string getInstallProvider() const;

  bool registered = false;  ///< somebody has logged in during this run
  bool isLogout = false;    ///< the connection is about to be closed on purpose
  bool loginTry = false;    ///< it has been asked who plays

 private:
  using Fields = std::vector<std::pair<std::string, std::string>>;
  void loginDevice();
  void registerGuest();
  void ask(Fields fields, std::function<void()> refused, std::function<void()> again);
  void accept(const Value& account);
  void show(const DisplayObjectPtr& window);

  Engine& engine_;
  Settings& settings_;
  LocalCache& cache_;
  Transition& screen_;
  int faction_ = 1;
  DisplayObjectPtr window_;
  Scope request_, windowScope_, scope_;
};

}  // namespace quennary
