#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "base/signal.h"
#include "controls/layout_group.h"
#include "controls/scroll_box.h"

namespace quennary {

/// A list that is paged sideways, by swiping or with the wide buttons "previous" and "next" at its edges.
/// Each button is seen while there is something on its side. Its layout must give it a size.
class PagedList : public LayoutGroup {
 public:
  static constexpr float kDotsRoom = 40;  ///< below the pages

  /// Around a horizontal list of tiles, `make<List<Item>>(ListLines{.across = true})`, which lies between the
  /// buttons. It comes to rest at multiples of `tileWidth` (a tile and its gap), and a button moves it by as
  /// many tiles as are seen.
  PagedList(std::shared_ptr<ScrollBox> tiles, float tileWidth);

  using PageMaker = std::function<DisplayObjectPtr(size_t index)>;
  /// With pages as large as the list and dots below them. A page is made when it first comes into view, and
  /// stands in the middle of its place.
  PagedList(size_t count, PageMaker makePage);
  /// Drops all pages; those in view are made again.
  void setPageCount(size_t count);
  /// How wide a page may be between the buttons, for the PageMaker. Pages are made again when that changes.
  float pageWidth() const { return pageWidthIn(ownWidth()); }
  static float pageWidthIn(float listWidth);
  /// Both buttons are always seen, and lead from either end to the other.
  void setWraps(bool wraps) { wraps_ = wraps; }
  /// A button moves the list by one tile, not by all that are seen.
  void setSingleSteps() { singleSteps_ = true; }
  /// For a lesson that needs the list to stay where it is.
  void hideButtons() { buttonsHidden_ = true; }
  /// nullptr for one that hasn't been seen yet.
  DisplayObjectPtr madePage(size_t index) const;

  /// The page, or the first tile, at which it rests or will come to rest.
  size_t page() const { return wanted_ ? *wanted_ : box_->page(); }
  /// May be called before it has a size.
  void showPage(size_t index, double seconds = 0);
  Signal<size_t> turned;  ///< page() is another

 protected:
  void arrange() override;

 private:
  void addButtons();
  void turn(int direction);
  void follow();

  std::shared_ptr<ScrollBox> box_;
  float tileWidth_ = 0;
  PageMaker makePage_;
  std::shared_ptr<LayoutGroup> places_;
  DisplayObjectPtr previous_, next_;
  std::optional<size_t> wanted_ = 0;  // until the next layout
  size_t told_ = 0;
  float madeWidth_ = 0;
  bool wraps_ = false, singleSteps_ = false, buttonsHidden_ = false;
  Scope scope_;
};

}  // namespace quennary
