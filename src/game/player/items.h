#pragma once

#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/value.h"

namespace quennary {

/// What an item is. Its texts are found under the name and ".name" or ".desc", and pictures are named after
/// it.
struct ItemType {
  ItemType() = default;
  explicit ItemType(const Value& entry);

  int id = 0;
  std::string name = "unknown", mainCategory = "unknown";
  std::string sub1Category, sub2Category, sub3Category;  ///< empty where there is none

  std::string getFullCategory() const { return sub1Category + sub2Category + sub3Category; }
  explicit operator bool() const { return id != 0; }

  /// Stands wherever the type of an item isn't known, so that there always is one.
  static const ItemType unknown;
};

/// All types of items, found by id, name or category without a search. A type stays where it is for the whole
/// run, and takes the new values when the catalogue is sent again: keeping a pointer to it is safe.
class ItemCatalogue {
 public:
  using List = std::vector<const ItemType*>;

  void load(const Value& items);
  const ItemType* find(int id) const;
  const ItemType* findByName(std::string_view name) const;
  /// Of a main category, or of the part of it that a path names: "material::raw", "special::battle::repair".
  const List& ofCategory(std::string_view path) const;

 private:
  std::unordered_map<int, ItemType> types_;
  std::map<std::string, const ItemType*, std::less<>> byName_;
  std::map<std::string, List, std::less<>> byCategory_;
};

/// A number of items in a store.
struct InventoryItem {
  InventoryItem(int databaseIndex, int amount, const ItemType& itemType)
      : databaseIndex(databaseIndex), amount(amount), itemType(&itemType), id(itemType.id) {}

  int databaseIndex;  ///< -1 for entries that only the client knows
  int amount;
  const ItemType* itemType;
  int id;
  int sortField = 0;  ///< for lists to sort by
};

/// A number of items aboard a ship. Those that leave it are shown with an amount below 0.
struct CargoItem {
  static constexpr int ALL = -1;

  int id = 0;  ///< of the item's type, or ALL
  std::string name;
  int amount = 0;
};

}  // namespace quennary
