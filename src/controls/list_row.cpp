#include "controls/list_row.h"

#include "controls/list_view.h"

namespace quennary {

ListRow::ListRow(LayoutPtr layout) : Tile(std::move(layout)) { press_.setPressDelay(0.07); }

void ListRow::tapped() {
  if (list_) list_->tapRow(index_);
  Tile::tapped();
}

}  // namespace quennary
