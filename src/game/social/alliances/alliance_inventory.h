#pragma once

#include <map>
#include <optional>
#include <string_view>
#include <vector>

#include "base/scope.h"
#include "game/player/items.h"

namespace quennary {

class BasePlayer;

/// The stock of the player's alliance: kits for towers, gate locks and battlestars, and decoders. It follows
/// the server's changes once it has been asked for.
class AllianceInventory {
 public:
  explicit AllianceInventory(BasePlayer& player);

  /// Without `force` only the first call asks. The answer raises INVENTORY_LIST.
  void requestInventory(bool force = false);
  void init(const Value& entries);
  void clear() { amounts_.reset(); }

  /// With an amount of 0 where the alliance has none.
  InventoryItem getItem(int itemTypeId) const;
  /// What the alliance has of a category; an empty sub-category matches all.
  std::vector<InventoryItem> getItems(std::string_view main, std::string_view sub1 = {},
                                      std::string_view sub2 = {}) const;

  // No caller in the game.
  bool hasData() const { return amounts_.has_value(); }

 private:
  BasePlayer& player_;
  std::optional<std::map<int, int>> amounts_;  // by item type
  Scope scope_;
};

}  // namespace quennary
