#pragma once

#include "game/windows/pay/price.h"

// What purchases in the station's shop cost, and the usage reports about them.
namespace quennary {

class BasePlayer;
class ShopOffer;
struct ItemType;

/// Whether a VIP pack lowers the shop's prices.
bool hasShopDiscount();
/// What the player pays for so many of an offer.
Price priceOf(const ShopOffer& offer, int amount = 1);

/// The player has asked for so many of an offer.
void reportOrder(const ShopOffer& offer, int amount);
/// The server has sold an item. What it cost is read from the last change of the player's balances.
void reportPurchase(BasePlayer& player, const ItemType& item);

}  // namespace quennary
