#include "game/account/update_manager.h"

#include <utility>

#include "game/account/account_authentication.h"
#include "game/assets/storage/local_cache.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/debug.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/services/analytics/account_reports.h"
#include "game/services/analytics/metrics_tracker.h"
#include "game/settings/settings_controller.h"

namespace quennary {
namespace {

ServiceCalls::Who player(const AccountAuthentication& account) {
  const BasePlayer& player = *Global::getBasePlayer();
  return {std::to_string(player.getCoreUID()), player.getName(), account.userloginData()["hash"].text()};
}

}  // namespace

UpdateManager::UpdateManager(AccountAuthentication& account) : account_(account) {
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::REINIT, [this] {
    if (held_) completeFacebook();
    tellSecured();
  });
  // An answer that still comes must not change the login of whoever plays next.
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] {
    if (Global::gamestate->lastExit() != Exit::logout) return;
    for (Scope* const asked : {&nick_, &email_, &facebook_, &server_}) asked->reset();
    held_ = false;
    secured_ = {};
  });
}

void UpdateManager::activateNick(const std::string& nick) {
  nick_.reset();
  account_.calls.requestNameCompleteUpdate(
      nick_, player(account_), nick, [this](const ServiceAnswer& answer) {
        if (!answer.good) return nickFailed({{}, 0, answer.errorCode});
        account_.setUserloginData(answer.data);
        Global::getMetrics()->trackFeatureUsageForce("sign_up_plattform", "mail");
        Global::requests->changeNick(answer.data["gamenick"].text());
        nickUpdated({answer.data, 1, {}});
      });
}

void UpdateManager::activateEmail(const std::string& email, const std::string& password) {
  email_.reset();
  account_.calls.requestEmailCompleteUpdate(
      email_, player(account_), email, password, [this](const ServiceAnswer& answer) {
        if (!answer.good) return updateFailed({{}, 0, answer.errorCode});
        Global::getMetrics()->trackFeatureUsageForce("sign_up_plattform", "mail");
        secured(answer.data);
      });
}

void UpdateManager::secured(const Value& data) {
  account_.setUserloginData(data);
  secured_ = data;
  tellSecured();
}

void UpdateManager::tellSecured() {
  if (Global::gamestate->connected() && !secured_.isNone())
    updated({std::exchange(secured_, Value()), 1, {}});
}

void UpdateManager::activateFacebook() {
  facebook_.reset();
  account_.facebook.authenticate(facebook_, [this](FacebookControllerMobile::Outcome outcome) {
    if (outcome == FacebookControllerMobile::Outcome::connected) return completeFacebook();
    if (outcome == FacebookControllerMobile::Outcome::missing) return failedThere(refusal::kNoNetwork);
    if (outcome == FacebookControllerMobile::Outcome::cancelled)
      return updateFailed({{}, 0, refusal::kCancelled});
    failedThere(refusal::kNetworkFailed);
  });
}

void UpdateManager::failedThere(const std::string& code) {
  updateFailed({{}, 0, code});
  if (code == refusal::kNoNetwork)
    account_.displayNoNetwork();
  else
    account_.displayFBError();
}

void UpdateManager::completeFacebook() {
  held_ = !Global::gamestate->connected();
  if (held_) return;
  account_.calls.requestFbCompleteUpdate(facebook_, player(account_), account_.facebook.profile(),
                                         [this](const ServiceAnswer& answer) { facebookAnswered(answer); });
}

void UpdateManager::facebookAnswered(const ServiceAnswer& answer) {
  if (!answer.good) return failedThere(answer.errorCode);
  server_.reset();
  Global::server->addExtensionListener(server_, "onFacebookLoginSet", [this](const Value& news) {
    if (succeeded(news)) {
      // The next login begins there, and others see the picture, as the player was told.
      account_.cache.saveAccountData({.isfb = true});
      Global::settingController->setFBImage(true);
    } else {
      Debug::callErrorLog("the game server didn't take the login of the social network");
    }
    facebookLoginSet();
  });
  Global::requests->setFacebookLogin(account_.facebook.userId(), answer.data["hash"].text());
  Global::getMetrics()->trackFeatureUsageForce("sign_up_plattform", "facebook");
  AccountReports::tutorialStep(AccountReports::kFacebookConnected);
  secured(answer.data);
}

}  // namespace quennary
