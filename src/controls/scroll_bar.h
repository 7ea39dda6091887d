#pragma once

#include <memory>

#include "base/signal.h"
#include "controls/control.h"

namespace quennary {

/// Shows which part of a long content is seen, and moves it: by its thumb, or page by page where its track is
/// pressed. A ScrollBox makes and places its own; give those other skins with setThumb() and setTrack().
class ScrollBar : public Control {
 public:
  explicit ScrollBar(bool down);

  void setTrack(const DisplayObjectPtr& skin) { replacePart(track_, skin, 0); }
  void setThumb(const DisplayObjectPtr& skin) { replacePart(thumb_, skin); }
  void setThickness(float thickness) { measureBy(thickness_, thickness); }

  /// All as parts of the whole content: where the seen part begins, and how much it is.
  void show(double first, double seen);
  /// Where the player wants the seen part to begin.
  Signal<double> moved;
  bool pushed() const { return touch_ >= 0; }
  bool hovered() const { return hovered_; }

  std::string_view kind() const override { return "scrollbar"; }

 protected:
  Point measure() override;
  void arrange() override;

 private:
  void hear(TouchEvent& event);
  float along(Point point) const { return down_ ? point.y : point.x; }

  DisplayObjectPtr track_, thumb_;
  const bool down_;
  float thickness_ = 8, start_ = 0, length_ = 0, grabbed_ = 0;
  double first_ = 0, seen_ = 1;
  int touch_ = -1;
  bool hovered_ = false;
  Scope scope_;
};

}  // namespace quennary
