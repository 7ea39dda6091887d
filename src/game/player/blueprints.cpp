#include "game/player/blueprints.h"

#include <algorithm>

#include "base/words.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/rented_packs.h"

namespace quennary {
namespace {

constexpr int kMostParts = 6, kMostRewards = 9;

int64_t keyOf(int itemTypeId, int level) { return int64_t(itemTypeId) << 32 | uint32_t(level); }
std::string keyOf(std::string_view tacticalClass, int level) {
  return lowerCase(tacticalClass) + ":" + std::to_string(level);
}

}  // namespace

std::string UpgradeBlueprint::kind(std::string_view key) const {
  const std::string_view sent = data_[key].view();
  return std::string(sent.substr(0, sent.find(':')));
}

std::string_view UpgradeBlueprint::unit(std::string_view key) const {
  const std::string_view sent = data_[key].view();
  const size_t colon = sent.find(':');
  return colon == std::string_view::npos ? std::string_view() : sent.substr(colon + 1);
}

UpgradeBlueprints::UpgradeBlueprints(const Value& steps) {
  steps.each([this](const Value& data) {
    const UpgradeBlueprint step(data);
    if (step.getItemTypeId() != 0) {
      items_.emplace(keyOf(step.getItemTypeId(), step.getLevel()), step);
    } else {
      Value& first = classes_.entry(keyOf(step.getType1(), step.getLevel()));
      if (first.isNone()) first = data;
    }
  });
}

UpgradeBlueprint UpgradeBlueprints::find(int itemTypeId, int level) const {
  const auto found = items_.find(keyOf(itemTypeId, level));
  return found == items_.end() ? UpgradeBlueprint() : found->second;
}

UpgradeBlueprint UpgradeBlueprints::find(std::string_view tacticalClass, int level) const {
  return UpgradeBlueprint(classes_[keyOf(tacticalClass, level)]);
}

double ProductionBlueprint::productionTime() const {
  const bool halved = Global::getBasePlayer()->part<RentController>().isActive(Rentables::PRODUCTION_HERO);
  return data_["production_time"].real() / (halved ? 2 : 1);
}

std::vector<InventoryItem> ProductionBlueprint::getItems() const {
  std::vector<InventoryItem> items;
  for (int i = 1; i <= kMostParts; ++i)
    if (const int id = numbered("item_", i, "_id").number(); id > 0)
      items.emplace_back(-1, numbered("item_", i, "_amount").number(),
                         Global::getBasePlayer()->getItemType(id));
  return items;
}

LockboxBlueprint::LockboxBlueprint(const Value& data) : Record(data) {
  // "card_1" holds the item type, "card_1_amount" how many of them.
  for (const auto& [name, id] : data["requered_cards"].entries())
    if (std::count(name.view().begin(), name.view().end(), '_') == 1)
      keys_.push_back({id.number(), data["requered_cards"][std::string(name.view()) + "_amount"].number()});
  std::sort(keys_.begin(), keys_.end(), [](const Key& a, const Key& b) { return a.id < b.id; });
  // "item3_id" and so on; the box itself has an "item_type_id".
  for (int i = kMostRewards; i > 0; --i)
    if (const Value& id = numbered("item", i, "_id"); !id.isNone())
      rewards_.push_back({id.number(), numbered("item", i, "_amount_min").number(),
                          numbered("item", i, "_amount_max").number()});
}

int LockboxBlueprint::getRequiredKeyAmount(int itemTypeId) const {
  for (const Key& key : keys_)
    if (key.id == itemTypeId) return key.amount;
  return 0;
}

}  // namespace quennary
