#pragma once

#include <vector>

#include "game/player/shop.h"
#include "game/windows/ui_window.h"

namespace quennary {

/// Offers the missing keys of a lock box at their shop prices, all in one step.
class UIBuySolarKeysDialog final : public UIWindow {
 public:
  struct Key {
    ShopOffer offer;  ///< that sells it
    int amount = 0;
  };

  UIBuySolarKeysDialog()
      : UIWindow({.name = "buy-keys", .art = "UI_DIALOG_BUYKEYS", .layer = UILayer::classic}) {}
  /// One to four kinds of keys. `sent` runs when the requests are out; the station's model hears the answers.
  void show(std::vector<Key> keys, std::function<void()> sent = {});

 private:
  void build() override;
  void showKeys();
  void buy();
  int64_t total() const;

  std::vector<Key> keys_;
  std::function<void()> sent_;
};

}  // namespace quennary
