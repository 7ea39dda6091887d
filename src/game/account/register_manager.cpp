#include "game/account/register_manager.h"

#include "game/account/account_authentication.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/services/analytics/account_reports.h"

namespace quennary {

void RegisterManager::createGuestAccount(int faction, const std::string& server) {
  scope_.reset();
  account_.loginManager.cancel();
  account_.factionChosen(faction);
  account_.calls.requestGuestRegister(scope_, faction, server,
                                      [this](const ServiceAnswer& answer) { answered(answer); });
  AccountReports::registering(faction);
}

void RegisterManager::externalComplete(int faction, const std::string& server) {
  scope_.reset();
  account_.factionChosen(faction);
  account_.calls.requestExternalComplete(scope_, account_.userUpdateData(), faction, server,
                                         [this](const ServiceAnswer& answer) { answered(answer); });
}

void RegisterManager::answered(const ServiceAnswer& answer) {
  if (!answer.good) return failed({{}, 0, answer.errorCode});
  const Value& data = answer.data;
  account_.setUserloginData(data, true);
  account_.setUserUpdateData({});
  registered({data, 1, {}});
  Global::sounds->play("Registrierung_15", 0.5);
  account_.tellPage("register", data);
  Global::getBasePlayer()->setCoreUID(data["core_user_id"].number());
  AccountReports::registered(data);
}

}  // namespace quennary
