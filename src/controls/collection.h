#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "base/signal.h"

namespace quennary {

/// What has happened to the items of a collection.
struct CollectionChange {
  enum class What { all, updated, inserted, removed };
  What what = What::all;
  size_t index = 0, count = 0;
};

/// The items that a list shows. Whoever changes them does it here, and every list of them follows. An item is
/// a value, or a pointer to something that the game goes on changing: then say updated().
template <class Item>
class Collection {
 public:
  Collection() = default;
  explicit Collection(std::vector<Item> items) : items_(std::move(items)) {}
  Collection(const Collection&) = delete;
  Collection& operator=(const Collection&) = delete;

  size_t size() const { return items_.size(); }
  bool empty() const { return items_.empty(); }
  const Item& operator[](size_t index) const { return items_[index]; }
  auto begin() const { return items_.begin(); }
  auto end() const { return items_.end(); }
  /// The first for which this is true, or size().
  template <class Test>
  size_t find(Test&& test) const {
    return size_t(std::find_if(items_.begin(), items_.end(), test) - items_.begin());
  }

  /// All of them anew. Lists that know how to tell items apart keep what was selected.
  void set(std::vector<Item> items) {
    items_ = std::move(items);
    changed({CollectionChange::What::all, 0, items_.size()});
  }
  void replace(size_t index, Item item) {
    if (index >= items_.size()) return;
    items_[index] = std::move(item);
    updated(index);
  }
  void insert(size_t index, Item item) {
    index = std::min(index, items_.size());
    items_.insert(items_.begin() + ptrdiff_t(index), std::move(item));
    changed({CollectionChange::What::inserted, index, 1});
  }
  void add(Item item) { insert(items_.size(), std::move(item)); }
  void remove(size_t index) {
    if (index >= items_.size()) return;
    items_.erase(items_.begin() + ptrdiff_t(index));
    changed({CollectionChange::What::removed, index, 1});
  }
  template <class Test>
  void removeIf(Test&& test) {
    for (size_t i = size(); i-- > 0;)
      if (test(items_[i])) remove(i);
  }
  /// Something inside an item is another now.
  void updated(size_t index) { changed({CollectionChange::What::updated, index, 1}); }
  void updatedAll() { changed({CollectionChange::What::updated, 0, items_.size()}); }

  Signal<const CollectionChange&> changed;

 private:
  std::vector<Item> items_;
};

}  // namespace quennary
