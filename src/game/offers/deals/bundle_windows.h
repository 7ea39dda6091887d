#pragma once

#include "base/clock.h"
#include "game/offers/deals/offer_window.h"
#include "game/player/discount_offer.h"

namespace quennary {

struct Bundle;

/// Offers money and items for one price.
class BundleWindow : public OfferWindow {
 protected:
  using OfferWindow::OfferWindow;
  /// Opens nothing for a pack that is no bundle. Without an end there is no countdown.
  void showBundle(std::string_view pack, std::optional<double> end);
  void build() override;

 private:
  const Bundle* bundle_ = nullptr;
  std::optional<double> end_;
};

/// One of the two starter kits. Its callers decide whether the player is to have it. It closes when it has
/// been paid for.
class UIStarterKit final : public BundleWindow {
 public:
  UIStarterKit();
  /// The first last chance starts five minutes, during which the HUD goes on advertising the kit.
  void show(std::string_view kit, bool lastChance = false);
  /// The same after that time, unless the login ends first.
  void showAfter(Duration delay, const std::string& kit, bool lastChance);

 private:
  void showProgress() override;
  void expired() override { setVisible("expire", false); }
  void closed() override;

  Scope delay_;
};

/// The package of an experience level, until its offer ends.
class UIPackageLevel final : public BundleWindow {
 public:
  UIPackageLevel() : BundleWindow("level-package", "UI_PACKAGE_LEVEL") {}
  void show(const DiscountOffer& offer, bool lastChance = false);
};

}  // namespace quennary
