#pragma once

#include <functional>

#include "controls/scroll_box.h"
#include "game/core/vector2d.h"

namespace quennary {

/// A ScrollBox that tells in each frame how far it is scrolled, for the windows' lists: each has its own way
/// of telling. Its content is a part of a model or what a window has put together, which has no layout.
class KineticBox : public ScrollBox {
 public:
  /// `beyond` is for setBeyond().
  KineticBox(const DisplayObjectPtr& content, const Rect& view, bool horizontal, bool vertical,
             double beyond = 0.5);

  void scrollBack() { page(-1); }
  void scrollForward() { page(1); }
  void resize(int x, int y, int width, int height);

  std::string_view kind() const override { return "kinetic"; }

  // No caller in the game.
  const DisplayObjectPtr& container() const { return content(); }
  /// Whether the last or the present touch has pulled the content, for what listens to more than taps.
  bool moved() const { return pulled(); }
  void vert(bool vertical);

 protected:
  virtual void report() {}  ///< has to be quick
  void beginReports();
  /// Where a page on or back (1, -1) leads from this place.
  virtual double pageFrom(double from, int by) const { return from + by * 0.5 * seen(); }
  double seen() const { return goesAcross() ? view().width : view().height; }
  double place() const { return goesAcross() ? position().x : position().y; }
  double way() const { return goesAcross() ? mostPosition().x : mostPosition().y; }

  Scope reports_;

 private:
  void page(int by);
};

/// A scrolling window of the dialogs. Across, some free space follows its content.
class KineticScrollArea : public KineticBox {
 public:
  struct Options {
    bool horizontal = true, vertical = true;
    bool scrollBars = false;
    bool centring = true;  ///< of a content that is narrower than the view
  };
  KineticScrollArea(const DisplayObjectPtr& content, const Rect& view, const Options& options);

  /// How far it is scrolled, and which part of the way: 0 to 1, beyond while it is pulled past an end, -1
  /// when a content is narrower than the view.
  std::function<void(double offset, double part)> callOnUpdate;

  // No caller in the game. Places are those of the content, which are negative once it is scrolled.
  using ScrollBox::scrollTo;
  int scrollTo() const { return -int(position().x); }
  int scrollToY() const { return -int(position().y); }
  void setScrollTo(float place) { scrollTo({-place, -place}); }
  void refresh() { setScrollTo(0); }
  void reset() { setScrollTo(0); }
  void idle();  ///< it stands still, and tells nothing until enable()
  void enable() { beginReports(); }
  /// Buttons to page with, for players without a touch screen.
  void enableControls(Point place, float gap);
  void addFiller(int size);  ///< free space behind the content
  int getWidth() const { return int(view().width); }
  int getHeight() const { return int(view().height); }
  int getContentHeight() const { return int(content()->height()); }
  Vector2D inside(Vector2D place) const;  ///< the nearest place that can be scrolled to

 protected:
  Point contentSize(Point view) override;
  void report() override;
  double pageFrom(double from, int by) const override { return from + by * 0.8 * seen(); }

 private:
  Scope scope_;
};

/// The same with its buttons beside it, in the place of its content.
class KineticScrollArea2 : public KineticScrollArea {
 public:
  KineticScrollArea2(const DisplayObjectPtr& content, const Rect& view, const Options& options);

  // No caller in the game.
  void scrollToX(float place) { scrollTo({-place, position().y}); }
  void enableSideControls(float gap, int stepper = -1, float yOffset = 0);
  void removeSideControls();

 protected:
  double pageFrom(double from, int by) const override;

 private:
  std::shared_ptr<class KineticScrollAreaButtons> side_;
};

/// A list of the windows in space, in the place of its content.
class KineticScrollListGpu : public KineticBox {
 public:
  /// 2 when all of it fits, -1 at the start, 1 at the end, else 0; and how far it is scrolled down.
  using MoveListener = std::function<void(int state, int position)>;

  KineticScrollListGpu(const DisplayObjectPtr& content, const Rect& view, const Rect& bounds,
                       bool horizontal = true, bool vertical = true);
  void onMoveListener(MoveListener listener) { moveCallback_ = std::move(listener); }
  /// What counts as the content's size, to be changed: the ends are others from the next frame on.
  Rect& getListBounds();

  // No caller in the game.
  void disableOverScroll(bool off) { axis(true).beyond = off ? 0 : 1; }  ///< it stops hard at its ends
  void scrollXTo(int x, bool instant = false) { scrollTo({float(x), position().y}, instant ? 0 : 0.5); }
  void scrollYTo(int y, bool instant = false) { scrollTo({position().x, float(y)}, instant ? 0 : 0.5); }
  void refreshContent(int, int, int, int height) { getListBounds().height = float(height); }
  void stop();  ///< nothing moves or is clipped any more; the content stays

 protected:
  Point contentSize(Point) override { return {_contentBounds.width, _contentBounds.height}; }
  void report() override;
  /// From less than a view the way back leads to the start.
  double pageFrom(double from, int by) const override {
    return by < 0 && from < seen() ? 0 : KineticBox::pageFrom(from, by);
  }

 private:
  Rect _contentBounds;
  MoveListener moveCallback_;
};

}  // namespace quennary
