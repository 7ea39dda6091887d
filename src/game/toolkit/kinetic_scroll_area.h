#pragma once

#include <functional>
#include <memory>

#include "controls/scroll_box.h"
#include "game/math/vector2d.h"

namespace quennary {

/// A pair of buttons to page with, from the art of the dialogs.
class KineticScrollAreaButtons : public Container {
 public:
  using Step = std::function<void(int stepper)>;

  /// Side by side with labels, or with `horizontal` off one above the other in a column of that height. The
  /// stepper is handed to whoever is called.
  KineticScrollAreaButtons(Point place, float gap, Step next, Step back, bool horizontal = false,
                           float columnHeight = 0, int stepper = -1);
  void clear();  ///< nothing happens any more when they are pressed
  const DisplayObjectPtr& backButton() const { return back_; }
  const DisplayObjectPtr& nextButton() const { return next_; }

 private:
  DisplayObjectPtr back_, next_;
  Scope scope_;
};

/// A scrolling window of the dialogs, which tells how far it is scrolled. Its horizontal range ends with some
/// free space behind the content.
class KineticScrollArea : public ScrollBox {
 public:
  struct Options {
    bool horizontal = true, vertical = true;
    bool scrollBars = false;
    bool centring = true;  ///< of a content that is narrower than the view
  };

  KineticScrollArea(const DisplayObjectPtr& content, const Rect& view, const Options& options);

  /// How far it is scrolled, and which part of the way: 0 to 1, beyond while it is pulled past an end, -1
  /// when the content is narrower than the view.
  std::function<void(double offset, double part)> callOnUpdate;

  /// Where the content is; both axes go there as far as their ends allow. Tweens know it by the same name.
  int scrollTo() const { return int(-position().x); }
  int scrollToY() const { return int(-position().y); }
  void setScrollTo(double place);

  void scrollBack() { page(-pageStep()); }
  void scrollForward() { page(pageStep()); }
  /// Back to the start after the content has changed; comes by itself when that raises "contentupdated". A
  /// width counts instead of the content's own.
  void refresh(int width = -1);
  void reset() { refresh(); }
  void resize(int x, int y, int width, int height);
  /// Adds the buttons, for players without a touch screen.
  void enableControls(Point place, float gap);
  void addFiller(int size);  ///< free space behind the content

  int getWidth() const { return int(ownWidth()); }
  int getHeight() const { return int(ownHeight()); }
  int getContentHeight() const { return int(content()->height()); }
  Vector2D inside(Vector2D place) const;  ///< the nearest place that can be scrolled to
  /// Whether the last touch moved the content. No tap comes from one that did.
  bool moved() const { return pulled(); }

  Property property(std::string_view named) override;

 protected:
  virtual float pageStep() const;
  virtual float endMargin() const;
  Point contentSize(Point view) override;
  void page(float by);
  const Options options_;

 private:
  void report();

  float width_ = -1, filler_ = 0;
  Scope scope_;
};

/// The same for lists with their bar and buttons beside them. It takes the place of its content.
class KineticScrollArea2 : public KineticScrollArea {
 public:
  KineticScrollArea2(const DisplayObjectPtr& content, const Rect& view, Options options);
  void enableSideControls(float gap, int stepper = -1, float yOffset = 0);
  void removeSideControls();

 protected:
  float pageStep() const override;
  float endMargin() const override { return 0; }

 private:
  std::shared_ptr<KineticScrollAreaButtons> side_;
};

}  // namespace quennary
