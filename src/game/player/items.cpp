#include "game/player/items.h"

namespace quennary {
namespace {

std::string categoryOf(const Value& entry, std::string_view key) {
  const std::string_view name = entry[key].view();
  return name == "null" ? "" : std::string(name);
}

}  // namespace

const ItemType ItemType::unknown;

ItemType::ItemType(const Value& entry)
    : id(entry["id"].number()),
      name(entry["name"].text()),
      mainCategory(entry["mainCategory"].text()),
      sub1Category(categoryOf(entry, "sub1Category")),
      sub2Category(categoryOf(entry, "sub2Category")),
      sub3Category(categoryOf(entry, "sub3Category")) {}

void ItemCatalogue::load(const Value& items) {
  byName_.clear();
  byCategory_.clear();
  items.each([this](const Value& entry) {
    ItemType& type = types_[entry["id"].number()];
    type = ItemType(entry);
    byName_.emplace(type.name, &type);
    std::string path = type.mainCategory;
    byCategory_[path].push_back(&type);
    byCategory_[path += "::" + type.sub1Category].push_back(&type);
    byCategory_[path += "::" + type.sub2Category].push_back(&type);
  });
}

const ItemType* ItemCatalogue::find(int id) const {
  const auto found = types_.find(id);
  return found == types_.end() ? nullptr : &found->second;
}

const ItemType* ItemCatalogue::findByName(std::string_view name) const {
  const auto found = byName_.find(name);
  return found == byName_.end() ? nullptr : found->second;
}

const ItemCatalogue::List& ItemCatalogue::ofCategory(std::string_view path) const {
  static const List nothing;
  const auto found = byCategory_.find(path);
  return found == byCategory_.end() ? nothing : found->second;
}

}  // namespace quennary
