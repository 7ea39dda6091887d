#pragma once

#include <memory>

#include "display/image.h"
#include "game/core/vector2d.h"

namespace quennary {

/// What the two kinds of content that one moves with a finger have in common: the finger on it, the speed it
/// has when it is let go, and whether it was moved. All motion is counted in frames of Global::loop.
class KineticContent : public Container {
 public:
  const DisplayObjectPtr& container() const { return scrollContent; }
  /// Whether the last or present touch has moved the content for a tenth of a second: then it wasn't meant
  /// for what lies under it. A touch that moves it is taken over from there, so that nothing is pressed by
  /// it.
  bool moved() const { return moved_; }
  void vert(bool vertical) { _vert = vertical; }

 protected:
  static constexpr double ALPHAVELOCITY = 0.01;  ///< slower than this it stands

  KineticContent(const DisplayObjectPtr& content, const Rect& view, const Rect& bounds, bool across,
                 bool down);

  std::vector<const Touch*> fingers() const;
  void begin(const Touch& touch);
  /// True once the touch moves the content, and not only presses something on it.
  bool pulls(const TouchEvent& event);
  /// While a finger rests on it, less and less is left of its throw.
  void damp();
  /// One frame on, from where it is beyond its ends by so much. False when it stands.
  bool moveOn(Vector2D tooFar);

  const DisplayObjectPtr scrollContent;
  const std::shared_ptr<Quad> scrollClickArea;
  Rect _visibleArea, _contentBounds;
  bool _horz, _vert;
  Vector2D _moveDelta;  // units a frame
  Scope scope_;

 private:
  void take(int touch);

  Point began_;  // on the stage
  bool moved_ = false;
  Scope movedScope_;
};

}  // namespace quennary
