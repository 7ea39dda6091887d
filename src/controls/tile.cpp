/*
 * Makes a whole layout group act as one button: press_ follows pointer and keys, and a change of
 * press, selection or enabling ends in show(), which picks the background and then tells
 * subclasses through stateChanged().
 */
#include "controls/tile.h"

namespace quennary {

Tile::Tile(LayoutPtr layout)
    : LayoutGroup(std::move(layout)),
      press_(
          *this, [this](Press) { show(); },
          [this] {
            if (enabled()) tapped();
          }) {
  setHandCursor(true);
}

void Tile::setSkin(Press state, const DisplayObjectPtr& skin, bool selected) {
  skins_.set({state, selected}, skin);
  show();
}

void Tile::select(bool selected) {
  if (selected_ == selected) return;
  selected_ = selected;
  show();
}

void Tile::setEnabled(bool enabled) {
  LayoutGroup::setEnabled(enabled);
  // Reset before show(), so that a press begun earlier does not decide the new look.
  press_.reset();
  setHandCursor(enabled);
  show();
}

void Tile::show() {
  const DisplayObjectPtr* skin = skins_.find({press(), selected_});
  // Without a skin for this state the last background stays.
  if (skin && *skin != skin_) setBackground(skin_ = *skin);
  stateChanged();
}

DisplayObject* Tile::hit(Point local) {
  // Children are asked first; the gaps between them belong to the tile.
  if (DisplayObject* found = LayoutGroup::hit(local)) return found;
  return hitAnywhere(local);
}

void Tile::focusChanged(bool focused) {
  LayoutGroup::focusChanged(focused);
  if (!focused) press_.dropKey();
}

bool Tile::pressed(const KeyInput& key) { return focused() && press_.key(key, enabled()); }

void Tile::draw(Renderer& renderer, const Look& parent) {
  LayoutGroup::draw(renderer, press() == Press::down ? shrunk(*this, pressedScale_, parent) : parent);
}

}  // namespace quennary
