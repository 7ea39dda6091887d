#pragma once

#include "controls/layout_group.h"
#include "game/player/shop.h"

namespace quennary {

/// What an offer costs. With a VIP pack the full price stands struck out beside the one that is charged.
class PriceTag : public LayoutGroup {
 public:
  explicit PriceTag(const ShopOffer& offer);

 private:
  void show(const ShopOffer& offer);
  std::shared_ptr<LayoutGroup> addAmount(bool priceIsSolar, int64_t amount, float size, Rgb color);

  Scope scope_;
};

/// The tile of one offer: picture, name, amount, stars, price and level lock, and for a ship the icons of its
/// size and role. All but the price and the lock shows the moment it was made.
class ShopItemUI : public LayoutGroup {
 public:
  static constexpr Point kSize{335, 400};

  explicit ShopItemUI(ShopOffer offer);

  const ShopOffer shopItem;

 private:
  void addAmount();
  void addStars();

  Scope scope_;
};

}  // namespace quennary
