/*
 * Keeps a current item type and one page, and refills that page from the subclass whenever the
 * type changes. The constructor only makes the area and the arrows; the page follows in arrange,
 * once a width is known. Subclasses call browse first, so that the first fill has a type to show.
 */
#include "game/station/hangar/info/overview_screen.h"

#include "game/station/frame/widgets/paged_list.h"
#include "game/station/frame/widgets/scroll_list_wide_button.h"
#include "game/station/hangar/info/info_page.h"

namespace quennary {

OverviewScreen::OverviewScreen() {
  // The page stands where those of a paged list do, so that nothing jumps between the screens.
  area_ = add(make<LayoutGroup>(), {.left = 0, .top = kTop, .right = 0, .bottom = PagedList::kDotsRoom});
  const auto arrow = [this](int direction, LayoutWish place) {
    const auto button = area_->add(make<ScrollListWideButton>(direction > 0), std::move(place));
    button->onTriggered(scope_, [this, direction] { step(direction); });
    return button;
  };
  previous_ = arrow(-1, {.left = 0, .down = 0});
  next_ = arrow(1, {.right = 0, .down = 0});
}

void OverviewScreen::browse(std::vector<int> itemTypeIds, int first) {
  itemTypeIds_ = std::move(itemTypeIds);
  // With nothing asked for (0), the first of the list is taken; an empty list keeps 0, and
  // showRecord then fills nothing.
  currentId_ = first > 0 || itemTypeIds_.empty() ? first : itemTypeIds_.front();
}

// The -1 for an unlisted type makes stepping work without a special case: forward leads to 0, back
// to -2, which step refuses.
int OverviewScreen::currentIndex() const {
  const auto found = std::ranges::find(itemTypeIds_, currentId_);
  return found == itemTypeIds_.end() ? -1 : int(found - itemTypeIds_.begin());
}

void OverviewScreen::step(int direction) {
  const int index = currentIndex() + direction;
  if (index < 0 || index >= int(itemTypeIds_.size())) return;
  currentId_ = itemTypeIds_[size_t(index)];
  // The next record has a tile list of its own, so an old offset could point past its end.
  startWeaponsIndex_ = 0;
  showRecord();
}

void OverviewScreen::showRecord() {
  previous_->visible = currentIndex() > 0;
  next_->visible = currentIndex() + 1 < int(itemTypeIds_.size());
  if (currentId_ > 0) fillPage(*page_);
}

void OverviewScreen::arrange() {
  const float width = PagedList::pageWidthIn(ownWidth());
  // The new width is stored while it is compared, so a layout pass with the same width keeps the
  // page. A rebuild keeps currentId_ and the tile offset.
  if (width > 0 && std::exchange(builtWidth_, width) != width) {
    if (page_) page_->removeFromParent();
    page_ = area_->add(buildPage(width), {.across = 0, .down = 0});
    showRecord();
  }
  BasicStationScreen::arrange();
}

}  // namespace quennary
