#include "game/player/base_player.h"
#include "game/player/external_data.h"
#include "game/player/mastery.h"
#include "game/player/mining_bots.h"
#include "game/player/notifications.h"
#include "game/player/player_requests.h"
#include "game/player/prices.h"
#include "game/player/rented_packs.h"
#include "game/player/transfers.h"

// Where features join the player: a class with a constructor that takes the BasePlayer, and its name here.
namespace quennary {

void BasePlayer::makeParts() {
  // In this order they are told of each login.
  make<NotificationController, RentController, CustomPriceList, ExternalDataController,
       PlayerRequestController, MiningBotStatus, MasteryLevelingStatus, MaterialTransfers>();
}

}  // namespace quennary
