#pragma once

#include <string>
#include <vector>

#include "controls/list.h"

namespace quennary {

class Renderer;

/// What the made-up shop sells.
struct ShopItem {
  enum class Kind { ship, weapon, device, pack };
  std::string name, line, about;
  Kind kind = Kind::ship;
  int rarity = 0;  ///< 0 to 4
  int price = 0;
  bool premium = false;                                ///< costs the rare currency
  double power = 0, shield = 0, speed = 0, range = 0;  ///< 0 to 100
  int owned = 0;
};

std::vector<std::shared_ptr<ShopItem>> shopItems(ShopItem::Kind kind);
Rgb rarityColor(int rarity);
/// A picture of it in a box of this size.
DisplayObjectPtr shopPicture(Renderer& renderer, const ShopItem& item, Point size);
/// "84,000"
std::string amount(int number);

/// One item of the paging list.
class ShopCard final : public ItemRow<std::shared_ptr<ShopItem>> {
 public:
  explicit ShopCard(Renderer& renderer);

 private:
  void show(const std::shared_ptr<ShopItem>& item) override;

  Renderer& renderer_;
  std::shared_ptr<LayoutGroup> picture_;
  std::shared_ptr<TextField> name_, line_, price_, owned_;
  std::shared_ptr<Shape> pips_, coins_[2];
};

}  // namespace quennary
