#pragma once

#include <cstdint>
#include <string_view>

#include "base/value.h"

namespace quennary::server {

class Game;
class Player;
class Web;

/// The test store: it sells the packs that are on sale to whoever is playing, and charges nothing. The page
/// pays at "/store/pay", and the pack arrives at once. A game with a store's billing buys at
/// "/store/purchase" and gets a receipt, which it has to show to the account service.
void openStore(Web& web, Game& game);

/// Whether the store has given this receipt to this account. The first time, the pack is noted for
/// "encashPack".
bool confirmPurchase(Game& game, int64_t account, const Value& purchase, std::string_view signature);

/// Credits the packs that were paid for and tells the player. False when there are none.
bool deliverPacks(Game& game, Player& player);

}  // namespace quennary::server
