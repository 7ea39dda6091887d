#pragma once

// The usage reports about purchases in the station's shop.
namespace quennary {

class BasePlayer;
class ShopOffer;
struct ItemType;

/// The player has asked for so many of an offer.
void reportOrder(const ShopOffer& offer, int amount);
/// The server has sold an item. What it cost is read from the last change of the player's balances.
void reportPurchase(BasePlayer& player, const ItemType& item);

}  // namespace quennary
