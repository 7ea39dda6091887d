#include "game/player/base_player.h"
#include "game/player/external_data.h"
#include "game/player/mastery.h"
#include "game/player/mining_bots.h"
#include "game/player/notifications.h"
#include "game/player/player_requests.h"
#include "game/player/prices.h"
#include "game/player/rented_packs.h"

// Where features join the player's record. A controller is made here, once, and handed each new player
// information below; both in the order of the lines.
namespace quennary {

void BasePlayer::createControllers() {
  notificationController = std::make_shared<NotificationController>(clock_);
  externalData_ = std::make_shared<ExternalDataController>();
  playerRequests_ = std::make_shared<PlayerRequestController>();
  renting_ = std::make_shared<RentController>();
  miningBotStatus_ = std::make_shared<MiningBotStatus>();
  customPriceList_ = std::make_shared<CustomPriceList>();
  masteryLeveling_ = std::make_shared<MasteryLevelingStatus>();
}

void BasePlayer::informControllers() {
  // What one of them makes of odd data does not keep the others from theirs.
  const auto tell = [](const char* feature, auto&& step) { guarded(feature, step); };
  tell("station", [&] {
    externalData_->setStorageUpgrades(data_["storage_upgrades"]);
    externalData_->update(data_["station_inventory"]);
  });
  tell("help requests", [&] { playerRequests_->update(data_["player_requests"]); });
  tell("rented packs", [&] { renting_->addRentList(data_["rented_items"]); });
  tell("mining bots", [&] { miningBotStatus_->updateProcesses(data_["miningbot_processes"]); });
  tell("prices", [&] { customPriceList_->setPriceList(data_["custom_pricelist"]); });
  tell("levels", [&] {
    masteryLeveling_->update(data_["ship_leveling_status"], data_["weapon_leveling_status"],
                             data_["upgrade_statuses"], data_["upgrade_processes"]);
  });
}

}  // namespace quennary
