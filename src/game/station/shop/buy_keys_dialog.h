#pragma once

#include <vector>

#include "game/player/shop.h"
#include "game/windows/pay/price.h"
#include "game/windows/ui_window.h"

namespace quennary {

/// A kind of key of which the player has too few for a lock box.
struct MissingKey {
  ShopOffer offer;  ///< that sells it
  int amount = 0;
};

/// In solar, for all of them.
Price priceOf(const std::vector<MissingKey>& keys);
/// Buys one kind after the other, if the player can pay for all: some of the keys don't open a box. Whatever
/// comes of it is told by one of the two callbacks.
void buyMissingKeys(Scope& scope, const std::vector<MissingKey>& keys, std::function<void()> bought = {},
                    std::function<void()> failed = {});

/// Offers the missing keys of a lock box at their shop prices, all in one step.
class UIBuySolarKeysDialog final : public UIWindow {
 public:
  UIBuySolarKeysDialog()
      : UIWindow({.name = "buy-keys", .art = "UI_DIALOG_BUYKEYS", .layer = UILayer::classic}) {}
  /// One to four kinds of keys. `sent` runs when the requests are out; the station's model hears the answers.
  void show(std::vector<MissingKey> keys, std::function<void()> sent = {});

 private:
  void build() override;
  void showKeys();
  void buy();

  std::vector<MissingKey> keys_;
  std::function<void()> sent_;
};

}  // namespace quennary
