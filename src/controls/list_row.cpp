#include "controls/list_row.h"

#include "controls/list_view.h"

namespace quennary {

ListRow::ListRow(LayoutPtr layout)
    : LayoutGroup(std::move(layout)),
      press_(
          *this, [this](Press) { show(); },
          [this] {
            if (list_) list_->tapRow(index_);
          }) {
  press_.setPatience(0.07);
}

void ListRow::setSkin(Press state, const DisplayObjectPtr& skin, bool selected) {
  skin->touchable = false;
  skins_.set({state, selected}, skin);
  show();
}

void ListRow::select(bool selected) {
  if (selected_ == selected) return;
  selected_ = selected;
  show();
}

void ListRow::show() {
  const DisplayObjectPtr* skin = skins_.find({press_.state(), selected_});
  if (skin && *skin != skin_) setBackground(skin_ = *skin);
  stateChanged();
}

DisplayObject* ListRow::hit(Point local) {
  if (DisplayObject* found = LayoutGroup::hit(local)) return found;
  return hitAnywhere(local);
}

}  // namespace quennary
