/*
 * Runs a sideways list in two modes, told apart by places_: tiles given by the owner, or pages
 * made on demand into empty places. A requested page waits in wanted_ until arrange() has a size
 * to scroll in. After that follow(), called on scrolling and on each frame, sets the buttons,
 * makes the pages in view and raises turned.
 */
#include "game/station/frame/widgets/paged_list.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "controls/page_dots.h"
#include "game/station/frame/widgets/scroll_list_wide_button.h"

namespace quennary {
namespace {

constexpr float kButtonRoom = 76, kWidestPage = 1180;
constexpr double kTurnSeconds = 0.5;

}  // namespace

PagedList::PagedList(std::shared_ptr<ScrollBox> tiles, float tileWidth)
    : box_(std::move(tiles)), tileWidth_(tileWidth) {
  box_->setCentred(true);
  box_->setFade();
  add(box_, {.left = kButtonRoom, .top = 0, .right = kButtonRoom, .bottom = 0});
  addButtons();
}

PagedList::PagedList(size_t count, PageMaker makePage)
    : box_(make<ScrollBox>(ScrollBox::Ways::across)),
      makePage_(std::move(makePage)),
      places_(make<LayoutGroup>(row())) {
  box_->setContent(places_);
  add(box_, {.left = 0, .top = 0, .right = 0, .bottom = kDotsRoom});
  // Needs places_ to be set, as that decides the height of the buttons.
  addButtons();
  add(make<PageDots>(box_), {.bottom = 10, .across = 0});
  setPageCount(count);
}

void PagedList::addButtons() {
  box_->setBars(ScrollBox::Bars::none);
  box_->setPaging(true, tileWidth_);
  box_->onScrolled(scope_, [this] { follow(); });
  // Items come and go without the list moving.
  onFrame(scope_, [this](double) { follow(); });
  const auto button = [this](int direction) {
    const auto made = make<ScrollListWideButton>(direction > 0);
    made->visible = false;
    made->onTriggered(scope_, [this, direction] { turn(direction); });
    return made;
  };
  // The dots take 40 units at the bottom, so the buttons move up by 20 to stand at the middle of
  // the pages.
  const float middle = places_ ? -kDotsRoom / 2 : 0;
  previous_ = add(button(-1), {.left = 0, .down = middle});
  next_ = add(button(1), {.right = 0, .down = middle});
}

void PagedList::setPageCount(size_t count) {
  if (!places_) return;
  // Read before the places are cleared. On page 4 with a new count of 3 it becomes 2; a count of 0
  // gives 0 instead of wrapping below zero.
  wanted_ = std::min(page(), std::max<size_t>(count, 1) - 1);
  places_->clear();
  for (size_t i = 1; i <= count; ++i)
    places_->add(make<LayoutGroup>())->name = fmt::format("page{}", i).c_str();
  rearrange();
}

// A list 1000 wide leaves 848 for a page. From 1332 on the limit of 1180 holds.
float PagedList::pageWidthIn(float listWidth) { return std::min(listWidth - 2 * kButtonRoom, kWidestPage); }

DisplayObjectPtr PagedList::madePage(size_t index) const {
  if (!places_ || index >= places_->children().size()) return nullptr;
  const auto& inside = static_cast<const Container&>(*places_->children()[index]).children();
  return inside.empty() ? nullptr : inside.front();
}

// While a page is still waiting for the layout, the new index replaces it and `seconds` is
// ignored; arrange() then jumps there.
void PagedList::showPage(size_t index, double seconds) {
  if (wanted_)
    wanted_ = index;
  else
    box_->showPage(index, seconds);
}

void PagedList::turn(int direction) {
  // A view of 900 with tiles of 220 moves by 4. Pages have no tile width and move by one, as does
  // a view narrower than a tile.
  const int step = tileWidth_ > 0 && !singleSteps_ ? std::max(int(box_->view().width / tileWidth_), 1) : 1;
  const int last = std::max(int(box_->pageCount()) - 1, 0);
  const int goal = int(page()) + direction * step;
  // When wrapping, a step past either end lands on the opposite end, however far it overshoots.
  // Otherwise the goal is held between 0 and last.
  showPage(size_t(wraps_ && goal < 0      ? last
                  : wraps_ && goal > last ? 0
                                          : std::clamp(goal, 0, last)),
           kTurnSeconds);
}

void PagedList::arrange() {
  // Without a width nothing can be scrolled, so wanted_ is kept for a later layout.
  if (ownWidth() <= 0) return;
  // What is seen stays so when the list gets another size.
  if (places_ && box_->ownWidth() != ownWidth()) wanted_ = page();
  // The exchange stores the new width and yields the old one, so this is true once for each
  // change. Places emptied for it are filled again by follow().
  const bool widthChanged = std::exchange(madeWidth_, pageWidth()) != pageWidth();
  if (places_)
    for (const DisplayObjectPtr& child : places_->children()) {
      auto& place = static_cast<Control&>(*child);
      place.setSize(ownWidth(), ownHeight() - kDotsRoom);
      if (widthChanged) place.clear();
    }
  LayoutGroup::arrange();
  if (!wanted_) return;
  // The box must have laid out its content before it can scroll to a page in it.
  box_->validate();
  box_->showPage(*wanted_, 0);
  wanted_.reset();
  follow();
}

void PagedList::follow() {
  // Until the wanted page is reached the scroll position is out of date; following it would make
  // the wrong pages and report a wrong turn.
  if (wanted_) return;
  const size_t now = page();
  previous_->visible = !buttonsHidden_ && (wraps_ || now > 0);
  next_->visible = !buttonsHidden_ && (wraps_ || now + 1 < box_->pageCount());
  if (places_) {
    // In a list 1000 wide, a position of 1500 gives 1.5, so pages 1 and 2 are in view. At 1000
    // both indices are 1, and the tolerance of 0.001 keeps rounding errors from making a neighbour
    // too early.
    const float place = std::max(box_->position().x / ownWidth(), 0.f);
    for (const size_t index : {size_t(place + 0.001f), size_t(std::ceil(place - 0.001f))})
      if (index < places_->children().size() && !madePage(index))
        static_cast<LayoutGroup&>(*places_->children()[index])
            .add(makePage_(index), {.across = 0, .down = 0});
  }
  if (std::exchange(told_, now) != now) turned(now);
}

}  // namespace quennary
