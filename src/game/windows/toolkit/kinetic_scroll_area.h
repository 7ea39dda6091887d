#pragma once

#include <functional>
#include <memory>

#include "base/clock.h"
#include "controls/scroll_bar.h"
#include "display/motion.h"
#include "game/core/vector2d.h"

namespace quennary {

class KineticScrollAreaButtons;

/// A scrolling window of the dialogs, which tells how far it is scrolled. Fingers pull and throw its content;
/// for the mouse there are the wheel, a bar and buttons to page with. A touch that pulls presses nothing.
///
/// The content's place is counted from the area's origin: 0 at the start, less when it is scrolled. A
/// horizontal range ends with some free space behind the content.
class KineticScrollArea : public Container {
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
  int scrollTo() const { return int(content_->x); }
  int scrollToY() const { return int(content_->y); }
  void setScrollTo(double place);

  void scrollBack() { page(pageStep()); }
  void scrollForward() { page(-pageStep()); }
  /// After the content has changed; comes by itself when that raises "contentupdated". This kind goes back to
  /// its start. A width counts instead of the content's own.
  virtual void refresh(int width = -1);
  virtual void reset();  ///< back to the start, without centring
  void resize(int x, int y, int width, int height);
  void idle() { frames_.reset(); }  ///< it stands still until enable()
  void enable();
  /// Adds the buttons, for players without a touch screen.
  void enableControls(Point place, float gap);
  void addFiller(int size);  ///< free space behind the content

  int getWidth() const { return int(view_.width); }
  int getHeight() const { return int(view_.height); }
  int getContentHeight() const { return int(content_->height()); }
  Vector2D inside(Vector2D place) const;  ///< the nearest place that can be scrolled to
  /// Whether the present or the last touch pulls the content, for what listens to more than taps.
  bool moved() const { return moved_; }
  void vert(bool vertical) { axes_[1].scrolls = vertical; }

  bool takesFocus() const override { return !fits(); }
  bool pressed(const KeyInput& key) override;
  Property property(std::string_view named) override;
  std::string_view kind() const override { return "kinetic"; }

 protected:
  /// What the two kinds of area differ in.
  struct Variant {
    float endMargin;        ///< free space behind a horizontal content
    float barAt;            ///< from the view's right edge to the bar's left one; below 0 to its right one
    Duration after, stays;  ///< when moved() begins in a pull, and how long it holds after that
  };
  KineticScrollArea(const DisplayObjectPtr& content, const Rect& view, const Options& options,
                    const Variant& variant);

  virtual float pageStep() const { return 0.8f * size(!horizontal()); }
  virtual void page(float by);
  void slideTo(bool down, double place, double seconds = 0.5, Curve ease = nullptr);
  void placeBars();
  void childChanged() override;
  bool horizontal() const { return axes_[0].scrolls; }
  const DisplayObjectPtr& content() const { return content_; }

 private:
  struct Axis {
    bool scrolls = false;
    double speed = 0;  // units a frame
    float from = 0;    // where the content was when the pull began
  };
  float& at(bool down) const { return down ? content_->y : content_->x; }
  float size(bool down) const { return down ? view_.height : view_.width; }
  float length(bool down) const;  ///< of the content, with what lies behind it
  float last(bool down) const { return std::min(0.f, size(down) - length(down)); }
  bool fits() const;
  void hear(TouchEvent& event);
  void take(const Touch& touch);
  void pull(const Touch& touch);
  void letGo();
  void update();
  bool step(bool down, double frames);
  void put(bool down, double place);
  void slideOn(double by, double seconds);
  void centre();
  void report();

  const Variant variant_;
  const bool centring_;
  const DisplayObjectPtr content_;
  const std::shared_ptr<Container> frame_;  // what is clipped
  const std::shared_ptr<class Quad> ground_;
  std::shared_ptr<ScrollBar> bars_[2];
  Rect view_;
  Axis axes_[2];
  float width_ = -1;  // of the content, where it was said
  int touchID_ = -1;
  Point began_;  // on the stage: the touch, then its pull
  Tween slide_;
  double aim_ = 0;  // of that slide
  bool pulls_ = false, moving_ = true, moved_ = false;
  Scope frames_, motion_, movedScope_, scope_;
};

/// The same for lists with their bar and buttons beside them. It takes the place of its content, has no free
/// space behind it, and stays where it is when that changes.
class KineticScrollArea2 : public KineticScrollArea {
 public:
  KineticScrollArea2(const DisplayObjectPtr& content, const Rect& view, Options options);
  void refresh(int = -1) override { placeBars(); }
  void reset() override { KineticScrollArea::refresh(); }
  void enableSideControls(float gap, int stepper = -1, float yOffset = 0);
  void removeSideControls();

 protected:
  float pageStep() const override;
  void page(float by) override;

 private:
  std::shared_ptr<KineticScrollAreaButtons> side_;
};

}  // namespace quennary
