#pragma once

#include <functional>

#include "game/windows/toolkit/kinetic_content.h"

namespace quennary {

/// Makes a list of a container: it is pulled and thrown along one axis, springs back from its ends and is
/// clipped to a view. It takes the place of the content; the window puts it where that was.
class KineticScrollListGpu : public KineticContent {
 public:
  /// 2 when all of it fits, -1 at the start, 1 at the end, else 0; and how far it is scrolled down.
  using MoveListener = std::function<void(int state, int position)>;

  bool disableOverScroll = false;  ///< it stops hard at its ends

  KineticScrollListGpu(const DisplayObjectPtr& content, const Rect& view, const Rect& bounds,
                       bool horizontal = true, bool vertical = true);

  /// Change its size, and the ends are others from the next frame on.
  Rect& getListBounds() { return _contentBounds; }
  /// Called each frame, so it has to be quick.
  void onMoveListener(MoveListener listener) { moveCallback_ = std::move(listener); }

  void scrollBack();  ///< half a view, or to the start when that is near
  void scrollForward();
  void scrollYTo(int y, bool instant = false);
  void scrollXTo(int x, bool instant = false, bool noOverScroll = false);
  void resize(int x, int y, int width, int height);
  void refreshContent(int x, int y, int width, int height);  ///< only the height counts
  /// Nothing moves or is clipped any more; the content stays.
  void stop();
  void dispose() { scope_.reset(); }

  std::string_view kind() const override { return "kinetic"; }

 private:
  void checkCentering();
  void hear(const TouchEvent& event);
  void turnWheel(Event& event);
  void update();
  void clampDown(bool stops);
  void report() const;
  void slide(std::string_view axis, double place);
  float lastX() const { return _visibleArea.width - _contentBounds.width; }
  float lastY() const { return _visibleArea.height - _contentBounds.height; }

  MoveListener moveCallback_;
  Rect contentPosition;  // where it was in the last frame
  Scope motion_;
};

}  // namespace quennary
