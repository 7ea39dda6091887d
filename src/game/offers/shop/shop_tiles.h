#pragma once

#include <memory>
#include <string>

#include "game/services/billing/billing_service.h"
#include "game/windows/ui_element.h"

namespace quennary {

inline constexpr Rgb kPlainTitle = 0xFFFFFF, kSilverTitle = 0xC2C2BA, kVioletTitle = 0xA0869F,
                     kGoldTitle = 0xF5BA6A;

/// A tile of the premium shop: all of it is one button, which shrinks a little while it is pressed.
class ShopTile : public UIElementGpu {
 public:
  ShopTile(std::string_view art, std::string_view id);
  void onChosen(std::function<void()> chosen) { button("btn", std::move(chosen)); }
  void draw(Renderer& renderer, const Look& parent) override;
};

/// Leads to the packs of one kind. `stem` is the beginning of its language keys.
class ShopCategory final : public ShopTile {
 public:
  ShopCategory(std::string_view id, const std::string& stem, std::string_view pictureOfPack);
};

/// A pack of solar or credits, with a banner while solar is on sale.
class ShopSolarCreditsItem final : public ShopTile {
 public:
  ShopSolarCreditsItem(const std::string& pack, const PackInfo& price);
};

/// A special or VIP pack: what it does, how long it runs, and how much of that time the player has left. An
/// active one can be bought again, which extends it.
class ShopSpecialVipItem final : public ShopTile {
 public:
  ShopSpecialVipItem(const std::string& pack, const PackInfo& price, Rgb titleColor);

 private:
  void showFeatures(const std::string& features);
  void showRent(int itemTypeId);
};

}  // namespace quennary
