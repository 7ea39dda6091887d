#pragma once

#include "controls/tile.h"

namespace quennary {

class ListView;

/// One row, tile or card of a list. The list makes as many as are seen and gives each one item after the
/// other, so a row must set everything it shows each time. What it waits for (a picture, a second) it asks
/// for with `shown`, which ends when the row gets another item.
class ListRow : public Tile {
 public:
  explicit ListRow(LayoutPtr layout = anchored());

  size_t index() const { return index_; }
  ListView* list() const { return list_; }
  bool takesFocus() const override { return false; }  // the list does, and goes from row to row
  std::string_view kind() const override { return "row"; }

 protected:
  Scope shown;
  void tapped() override;

 private:
  friend class ListView;
  ListView* list_ = nullptr;
  size_t index_ = SIZE_MAX;
};

}  // namespace quennary
