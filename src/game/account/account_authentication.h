#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/signal.h"
#include "base/value.h"
#include "game/account/login_manager.h"
#include "game/account/register_manager.h"
#include "game/account/service_calls.h"
#include "game/account/site_calls.h"
#include "game/account/update_manager.h"
#include "game/services/platform/facebook_controller.h"

namespace quennary {

class UIWindow;
class Engine;
class LocalCache;
class Settings;
class LoadingScreen;

/// The player's account: who plays, and the windows in which that is decided. It keeps the account's record,
/// which is what the account service told last, from one run to the next; tells the game when somebody may
/// play; and shows one window at a time, above everything else.
class AccountAuthentication {
 public:
  AccountAuthentication(Engine& engine, Settings& settings, LocalCache& cache, LoadingScreen& screen);
  ~AccountAuthentication();

  LocalCache& cache;
  LoadingScreen& screen;
  ServiceCalls calls;
  SiteCalls site;
  FacebookControllerMobile facebook;
  LoginManager loginManager;
  RegisterManager registerManager;
  UpdateManager updateManager;

  // Coming and going
  /// An account may play: the game connects with its record.
  Signal<const Value&> onLogin;
  Signal<int> factionChosen;  ///< by a new player; the account is still to be made
  /// Logs in by itself where that is possible, else asks who wants to play.
  void displayPreGame();
  /// Again with the record of the last login.
  void reLogin();
  /// Asks the account service how this account gets into the game now: a restarted server may listen on
  /// another port, and the answer to a new name may have been lost. Calls back only if `tried`, the record of
  /// the last attempt, told otherwise.
  void refreshLogin(Scope& scope, const Value& tried, std::function<void()> changed);
  void logout(bool showLoginUI = true);
  bool registered = false;  ///< somebody has logged in during this run
  bool loginTry = false;    ///< it has been asked who plays

  // The record
  Value userloginData() const;  ///< none without one
  /// Takes over what the service told: as it is, or into the record where it says something.
  void setUserloginData(const Value& data, bool override = false);
  std::string email() const { return userloginData()["email"].text(); }
  bool hasEmailSet() const { return !email().empty(); }
  /// Puts another account into the record's place. The one before can be chosen at the next start, until its
  /// player logs out: nothing else may lead back to it.
  void replaceRecord(const Value& record);
  void forgetRecord();
  Value otherPilots() const;  ///< the records of those, by id
  bool isGuestAccount() const;
  bool isFBAccount() const;
  std::string getInstallProvider() const;  ///< who brought the player here
  bool hasInstallProvider() const;         ///< that is a web site with logins of its own
  bool hasCharityPack() const { return userloginData()["charity_packet"].view() == "1"; }
  void setCharityPack();
  /// Of a player from that portal, with the addresses of pictures; none before it has come.
  const Value& getPelloranUser() const { return pelloranUser_; }
  /// An account that still needs its side and server; none when there is none.
  const Value& userUpdateData() const { return pending_; }
  void setUserUpdateData(const Value& data) { pending_ = data; }

  // Windows. Each takes the place of the one before.
  void displaySelectFactionUI();
  /// `checkOnly`: somebody who plays wants to change to another account.
  void displayLoginUI(bool checkOnly = false);
  /// Without a function the button only closes it. The texts are ready to be read.
  void displayError(const std::string& title, const std::string& text, const std::string& button,
                    std::function<void()> pressed = {});
  void displayFBError();    ///< the social network didn't work
  void displayNoNetwork();  ///< nobody has set it up
  void setFacebookConnectErrorCallback(std::function<void()> next) { afterFBError_ = std::move(next); }
  void displayClosedServer();
  /// The game server has refused the account. Who has a password types it; all others only have the record,
  /// and the account service takes that again, or somebody else begins.
  void displayLoginRefused();
  /// Asks who plays if anybody but the last player has played here and not logged out. False when nobody has.
  bool displayPilots();
  void displayDeviceAccountLoadDialog(const Value& data);
  void displayChangeAccountDialog(const std::string& nick, std::function<void()> change);
  /// The texts are language keys. `left` runs when the player closes it.
  void displayConfirmDialog(std::function<void()> confirmed, std::string_view title, std::string_view text,
                            std::string_view label, std::function<void()> left = {});
  void displayDeleteWarning();
  void displayPortAccount();
  void displayNickCompletion(std::function<void()> done = {});
  void displayFBConnect();
  void displayFBConfirm(std::function<void()> failed, std::function<void()> later);
  // Two offers to secure the account. Declining one leads to the other, unless that has been `declined`
  // before.
  void displaySignup(bool declined = false);
  void displayEmailSignup(bool declined = false);
  void hideWindow();
  void hideForPause();          ///< unless it is a form that the player goes on with
  void nickCompleted();         ///< a guest has a pilot name, and is asked how to keep the account
  void nameChanged();           ///< the player whose name wasn't allowed has another
  bool askForFacebook = false;  ///< the player was asked; once is enough

  /// Whether it is being asked or found out who plays.
  bool busy() const;
  Signal<const std::string&> windowHidden;  ///< by its name
  Signal<> nickFinished;                    ///< somebody from a web site has chosen a pilot name
  const std::shared_ptr<UIWindow>& window() const { return window_; }

  /// Lets the page around the game know that somebody came.
  void tellPage(const char* event, const Value& data) const;
  /// The same of an achievement, for portals that show them.
  void reportAchievementComplete(const std::string& achievement) const;

 private:
  /// Whether this pilot can be chosen at the next start.
  void offerPilot(const Value& record, bool offered);
  /// The player knows that this device brings back its account.
  void acceptDeviceLogin();
  /// For somebody who hasn't played here. A device belongs to one pilot; those before come back by their
  /// records.
  void beginAnew();
  void loggedIn(const AccountEvent& event);
  void loginFailed(const std::string& code);
  void sendStatusEvent();
  void show(const std::shared_ptr<UIWindow>& window);
  std::shared_ptr<UIWindow> notice(const std::string& title, const std::string& text,
                                   const std::string& button, std::function<void()> pressed);
  void take(std::shared_ptr<UIWindow>& window);
  bool showsForm() const;  ///< that the player goes on with after a pause
  bool skipSignup();
  void forceNameChange();

  Engine& engine_;
  Settings& settings_;
  std::shared_ptr<UIWindow> window_, covered_, nameChange_;
  Value pending_, pelloranUser_;
  std::function<void()> afterFBError_;
  Scope request_, scope_;
};

}  // namespace quennary
