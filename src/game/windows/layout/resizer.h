#pragma once

#include <memory>
#include <vector>

#include "base/signal.h"
#include "display/display_object.h"
#include "game/windows/layout/placement.h"

namespace quennary {

class Engine;

/// Keeps the interface where it belongs on every screen. Everything is made for 1024 x 700 units, and shrinks
/// or grows until that fits: an upright screen's width decides, and the rest of its height is free. Windows
/// and the station follow the screen in both ways; where a mouse is used the HUD stops at its own size, so
/// that large screens show more of space.
///
/// A registered object is placed again whenever the screen or its own size changes, for as long as somebody
/// holds it. Places are whole pixels, or letters and lines would blur.
class Resizer {
 public:
  static constexpr int MIN_SCREEN_WIDTH_SMALL = 1024, MIN_SCREEN_HEIGHT_BIG = 700;

  explicit Resizer(Engine& engine);

  int getWidth() const { return int(size_.x); }
  int getHeight() const { return int(size_.y); }
  Signal<> resize;  ///< the screen has another size, and everything is placed

  /// Screen units for one unit of the interface. The station is drawn at this scale.
  float globalScale() const;
  float globalScaleX() const { return size_.x / minWidth_; }
  /// The scale of a group; 1 for those that have none.
  float scaleOf(ScaleGroup group) const;
  float windowScale() const { return scaleOf(SCALEGROUP_WINDOW); }
  /// The scale nearest to `wanted` at which a window of this size fits the screen and can be read on a phone.
  float readableScale(Point size, float wanted) const;

  /// Places an object and keeps it there. A second call for the same object replaces the first.
  void registerElementGpu(const DisplayObjectPtr& display, const Placement& placement);
  /// The same for classic displays: without a group they follow the global scale. `fixed` places only once.
  void registerElement(const DisplayObjectPtr& display, Point align = {}, Point offset = {},
                       ScaleGroup group = SCALEGROUP_NONE, std::optional<Point> bound = {}, bool scale = true,
                       bool fixed = false);
  void unregisterElement(const DisplayObject& display);
  /// Shifts a registered object from its place by screen units, for sliding it in and out.
  void setTweenOffset(const DisplayObject& display, Point offset);
  /// Places everything now, also what has been moved by hand since.
  void updateAlignment();

  /// Scales an object so that it covers a rectangle, or without `fill` fits inside, and centres it there.
  static Matrix fitIntoRect(DisplayObject& display, const Rect& area, bool fill = true, bool apply = true);

  // No caller in the game.
  Point center() const { return size_ * 0.5f; }
  Rect viewport() const { return {0, 0, size_.x, size_.y}; }
  Rect getRealResolution() const;
  void setMinWidth(int width);
  float getUpScale(float minWidth, float minHeight) const;

 private:
  struct Element {
    std::weak_ptr<DisplayObject> display;
    Placement placement;
    bool classic = false;
    Point tweenOffset;
    std::optional<Rect> placed;  // the last place, and as its size the scale
  };
  void add(Element element);
  void recompute();
  void placeChanged();
  void place(Element& element) const;

  Engine& engine_;
  Point size_{MIN_SCREEN_WIDTH_SMALL, MIN_SCREEN_HEIGHT_BIG};
  float minWidth_ = MIN_SCREEN_WIDTH_SMALL;
  std::vector<Element> elements_;
  Scope scope_;
};

}  // namespace quennary
