#pragma once

#include <string_view>
#include <unordered_map>

#include "base/signal.h"
#include "game/player/blueprints.h"

namespace quennary {

class BasePlayer;

/// What lies in the player's station and how large its storages are, known without being docked.
class ExternalDataController {
 public:
  explicit ExternalDataController(BasePlayer& player);

  /// The server has changed an amount: its message, and the amount before.
  Signal<const Value&, int> updated;

  void update(const Value& inventory);
  void setStorageUpgrades(const Value& steps) { storages_ = UpgradeBlueprints(steps); }

  void setInventoryItem(int itemTypeId, int amount) { amounts_[itemTypeId] = amount; }
  int getInventoryItemAmount(int itemTypeId) const;
  /// Of all items in these categories: "material::raw,keycard". One that is in two of them counts twice.
  /// "material::raw" alone is asked to see what room is left, so what is on its way there counts too.
  int getInventoryItemCountByCategory(std::string_view categories) const;
  /// Of a storage; its first value is what it holds. One that doesn't exist is reported.
  UpgradeBlueprint getUpgradeBlueprint(int itemTypeId, int level) const;

 private:
  BasePlayer& player_;
  std::unordered_map<int, int> amounts_;
  UpgradeBlueprints storages_;
  Scope scope_;
};

}  // namespace quennary
