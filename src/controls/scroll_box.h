#pragma once

#include <memory>

#include "controls/control.h"
#include "controls/scroll_axis.h"
#include "controls/scroll_bar.h"
#include "display/shape.h"

namespace quennary {

/// A window onto something larger. It is pulled and thrown with a finger or the mouse, turned with the wheel,
/// moved by its bars and by keys, and springs back from its ends. With pages it comes to rest at whole ones;
/// where zooming is allowed, two fingers or the wheel do that.
///
/// A touch that turns out to pull is taken over from what was pressed in it, so nothing is tapped by it.
/// Raises "scrolled" at every step and "settled" when it comes to rest.
class ScrollBox : public Control {
 public:
  enum class Bars { none, floating, fixed };
  enum class Ways { none, down, across, both };

  explicit ScrollBox(Ways ways = Ways::down);
  void setWays(Ways ways) { measureBy(ways_, ways); }

  /// In a box that goes one way only, controls get the box's full breadth.
  void setContent(const DisplayObjectPtr& content);
  const DisplayObjectPtr& content() const { return content_; }

  /// Floating ones lie over the content and are seen while it moves; fixed ones have a place of their own
  /// whenever there is something to scroll.
  void setBars(Bars bars) { measureBy(barKind_, bars); }
  ScrollBar& bar(bool down) { return *bars_[down]; }
  /// For skins of another size: how thick, and how far beyond the box's edge.
  void setBarPlace(float thickness, float outwards) {
    arrangeBy(barThickness_, thickness);
    arrangeBy(barShift_, outwards);
  }
  /// Darkens the ends where more is hidden.
  void setShade(Rgb color = 0x04070C, float opacity = 0.8f, float length = 26);
  /// Lets what is cut off at the left and the right end fade out, for cards that stand on a picture. On a
  /// plain ground shades cost less.
  void setFade(float length = 40) { arrangeBy(fadeLength_, length); }
  /// Comes to rest at multiples of this length; 0 takes that of the view. setPaging(false) ends it.
  void setPaging(bool paging, float length = 0) {
    arrangeBy(paging_, paging);
    arrangeBy(page_, length);
  }
  /// How far the content follows a finger past its ends, as part of the finger's way. With 0 it stops hard.
  void setBeyond(double part) { axes_[0].beyond = axes_[1].beyond = part; }
  /// What is shorter than the view stands in its middle instead of at its start.
  void setCentred(bool centred) { arrangeBy(centred_, centred); }
  bool centred() const { return centred_; }
  /// Free space on each side of the content, whatever the zoom.
  void setMargin(Point margin) { measureBy(margin_, margin); }
  /// Lets the content be made smaller and larger.
  void setZoom(float least, float most);

  Point position() const { return {float(axes_[0].place()), float(axes_[1].place())}; }
  Point mostPosition() const { return {float(axes_[0].most()), float(axes_[1].most())}; }
  void scrollTo(Point place, double seconds = 0);
  /// Far enough that this part of the content is seen, with some room around it.
  void reveal(const Rect& area, double seconds = 0.25);
  size_t page() const;  ///< where it rests or will come to rest
  bool paging() const { return paging_; }
  size_t pageCount() const;
  void showPage(size_t page, double seconds = 0.5);
  float zoom() const { return zoom_; }
  /// 0 at the smallest zoom, 1 at the largest.
  float zoomPart() const { return (zoom_ - leastZoom_) / std::max(0.01f, mostZoom_ - leastZoom_); }
  void zoomTo(float zoom, Point about);  ///< a place in the view that stays where it is
  bool moving() const { return axes_[0].moving() || axes_[1].moving(); }
  void stopMoving();  ///< fingers that are on it have no hold any more
  /// Whether the player moved the content with the touch that has just ended or is still there.
  bool pulled() const { return pulled_; }

  void onScrolled(Scope& scope, std::function<void()> function) {
    onNotice(scope, "scrolled", std::move(function));
  }
  void onSettled(Scope& scope, std::function<void()> function) {
    onNotice(scope, "settled", std::move(function));
  }

  const Rect& view() const { return view_; }  ///< without fixed bars
  DisplayObject* hit(Point local) override;
  bool takesFocus() const override;
  bool pressed(const KeyInput& key) override;
  Property property(std::string_view named) override;  ///< "scrollX" and "scrollY"
  std::string_view kind() const override { return "scroll"; }

 protected:
  /// How large the content is when it is seen through such a view.
  virtual Point contentSize(Point view);
  /// The content has another place now; `corner` is where its own corner lies in the view.
  virtual void placeContent(Point corner);
  /// How far a step of the wheel goes.
  virtual float wheelStep() const { return 90; }
  ScrollAxis& axis(bool down) { return axes_[down]; }
  bool goesDown() const { return ways_ == Ways::down || ways_ == Ways::both; }
  bool goesAcross() const { return ways_ == Ways::across || ways_ == Ways::both; }
  const std::shared_ptr<Container>& frame() const { return frame_; }  ///< what clips the content
  void contentMoved();
  void contentJumped();   ///< moved without motion; "settled" follows with the next frame all the same
  void contentResized();  ///< the content has found out that it is longer or shorter
  double pageLength(bool down) const;

  Point measure() override;
  void arrange() override;
  void childChanged() override;

 private:
  struct Finger {
    int id = -1;
    Point now;  // on the stage
    bool ours = false;
  };
  void hear(TouchEvent& event);
  void begin(const Touch& touch);
  void move(const Touch& touch, bool claimed);
  void lift(int id);
  void take(Finger& finger);
  void resize(Point size);
  void zoomAbout(Point before, Point now, float factor);
  void turnWheel(Event& event);
  void passTime(double seconds);
  void showBars(double seconds);
  void drawShades();
  void showShades();
  void showFade();
  float cutOff(double hidden, double edge) const;
  bool canMove(bool down) const { return axes_[down].most() > 0.5; }
  bool zooms() const { return mostZoom_ > leastZoom_; }
  Point exactCorner() const;
  Point corner() const;

  Ways ways_;
  DisplayObjectPtr content_;
  std::shared_ptr<Container> frame_;
  std::shared_ptr<class Quad> window_;
  std::shared_ptr<ScrollBar> bars_[2];  // across, down
  std::shared_ptr<Shape> shades_[4], fade_;
  ScrollAxis axes_[2];
  Rect view_;
  Point size_;  // of the content, zoomed
  Bars barKind_ = Bars::floating;
  float shadeLength_ = 0, fadeLength_ = 0, page_ = 0, barShift_ = 0, barThickness_ = 0;
  double sinceMoved_ = 10;
  Tone shade_;
  bool paging_ = false, centred_ = false, pulled_ = false, wasMoving_ = false;
  float zoom_ = 1, leastZoom_ = 1, mostZoom_ = 1, zoomGoal_ = 1, turned_ = 0;
  Point zoomPlace_, margin_;
  Finger fingers_[2];
  Scope scope_;
};

}  // namespace quennary
