#pragma once

#include <memory>

#include "base/scope.h"
#include "game/services/billing/billing_service.h"

namespace quennary {

class AppsFlyerManager;
class BasePlayer;
class EasyPushNotification;
class GameCenterManager;
class GenericMessageControllerMobile;
class GoogleGamesManager;
class MailControllerMobile;
class TestStore;
class Value;

/// Owns the outside services and starts them, as a part of the player: that is the first moment at which the
/// settings and the connection exist. It sends the reports that belong to the start, to each login, to
/// entering a sector and to a bought pack, so that no other feature has to.
class PlatformServices {
 public:
  explicit PlatformServices(BasePlayer& player);
  ~PlatformServices();
  static PlatformServices& get();

  /// The sector is loaded and the own ship flies. A little later the game server is told which client this
  /// is.
  void shipArrived();
  void sessionClosed() { registration_.reset(); }

  std::unique_ptr<IBillingService> billing;
  std::unique_ptr<EasyPushNotification> easyPushNotification;  ///< none on systems that are too old for it
  std::unique_ptr<GoogleGamesManager> googleGames;
  std::unique_ptr<GameCenterManager> gameCenter;  ///< no start-up makes one
  std::unique_ptr<MailControllerMobile> mail;
  std::unique_ptr<GenericMessageControllerMobile> other;

 private:
  void updateMarketingIdentifier();
  void loggedIn();
  void enteredSector();
  void packArrived(const Value& news);

  std::unique_ptr<TestStore> testStore_;
  std::unique_ptr<AppsFlyerManager> attribution_;
  Scope registration_, scope_;
};

}  // namespace quennary
