#pragma once

#include <memory>
#include <vector>

#include "base/scope.h"
#include "display/display_object.h"

namespace quennary {

class Engine;

/// Keeps the interface where it belongs on every screen. Everything is made for 1024 x 700 units; phones show
/// it smaller, and large screens show more around it instead of larger letters.
class Resizer {
 public:
  explicit Resizer(Engine& engine);

  /// Places of the screen, and the point of the object that stands on them.
  static constexpr Point ALIGN_CENTER{0.5f, 0.5f}, ALIGN_TOP_CENTER{0.5f, 0}, ALIGN_BOTTOM_CENTER{0.5f, 1};
  static constexpr Point ALIGN_CENTER_LEFT{0, 0.5f}, ALIGN_CENTER_RIGHT{1, 0.5f};
  static constexpr Point ALIGN_TOP_LEFT{0, 0}, ALIGN_TOP_RIGHT{1, 0};
  static constexpr Point ALIGN_BOTTOM_LEFT{0, 1}, ALIGN_BOTTOM_RIGHT{1, 1};
  /// What is always there takes a little less room than windows, which come and go.
  enum ScaleGroup { SCALEGROUP_WINDOW, SCALEGROUP_HUD };

  /// Places it, what stands in the middle as a window, again whenever the screen or the object changes its
  /// size, for as long as somebody holds it.
  void registerElement(const DisplayObjectPtr& display, Point align = ALIGN_CENTER, Point offset = {},
                       ScaleGroup group = SCALEGROUP_WINDOW);
  void unregisterElement(const DisplayObject& display);

  /// Screen units for one unit of the interface.
  float globalScale() const;
  /// The same for windows: never above 1 where a mouse is used.
  float windowScale() const;
  /// For one of this size: on small screens it takes what room there is, or its words get too small.
  float windowScale(Point size) const;

 private:
  struct Element {
    std::weak_ptr<DisplayObject> display;
    Point align, offset;
    ScaleGroup group;
  };
  void updateAlignment();
  void place(const Element& element, DisplayObject& display) const;

  Engine& engine_;
  std::vector<Element> elements_;
  Scope scope_;
};

}  // namespace quennary
