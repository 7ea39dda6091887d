#pragma once

#include <functional>
#include <memory>
#include <unordered_map>

#include "controls/list_view.h"

namespace quennary {

/// A row that shows items of one type.
template <class Item>
class ItemRow : public ListRow {
 public:
  using ListRow::ListRow;

 protected:
  template <class>
  friend class List;
  virtual void show(const Item& item) = 0;
  /// It shows nothing any more, until the next show().
  virtual void leave() {}
};

/// A list of any length. What it shows is a collection; how, say its rows:
///
///     auto list = make<List<Ship>>(ListLines{.gap = 8});
///     list->addRows("ship", [] { return make<ShipRow>(); });
///     list->setItems(ships);
///
/// With several kinds of row, chooseRows() says which one an item gets. With tellApart(), what is selected
/// and seen stays so when all items are replaced.
template <class Item>
class List : public ListView {
 public:
  using Row = ItemRow<Item>;

  explicit List(const ListLines& lines = {}) : ListView(lines) {}

  void addRows(Name kind, std::function<std::shared_ptr<Row>()> make) {
    if (rows_.empty()) usual_ = kind;
    rows_[kind] = std::move(make);
  }
  void chooseRows(std::function<Name(const Item& item, size_t index)> choose) { choose_ = std::move(choose); }
  void tellApart(std::function<std::string(const Item& item)> key) { key_ = std::move(key); }

  void setItems(std::shared_ptr<Collection<Item>> items) {
    itemScope_.reset();
    items_ = std::move(items);
    if (items_) items_->changed.connect(itemScope_, [this](const auto& change) { itemsChanged(change); });
    itemsChanged({});
  }
  const std::shared_ptr<Collection<Item>>& items() const { return items_; }
  const Item* selectedItem() const { return selected() < count() ? &(*items_)[selected()] : nullptr; }

  size_t count() const override { return items_ ? items_->size() : 0; }

 protected:
  Name kindOf(size_t index) const override { return choose_ ? choose_((*items_)[index], index) : usual_; }
  std::shared_ptr<ListRow> makeRow(Name kind) override { return rows_.at(kind)(); }
  void fill(ListRow& row, size_t index) override { static_cast<Row&>(row).show((*items_)[index]); }
  void empty(ListRow& row) override { static_cast<Row&>(row).leave(); }
  std::string keyOf(size_t index) const override { return key_ ? key_((*items_)[index]) : std::string(); }

 private:
  std::shared_ptr<Collection<Item>> items_;
  std::unordered_map<Name, std::function<std::shared_ptr<Row>()>> rows_;
  Name usual_;
  std::function<Name(const Item&, size_t)> choose_;
  std::function<std::string(const Item&)> key_;
  Scope itemScope_;
};

}  // namespace quennary
