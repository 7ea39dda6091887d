#pragma once

#include "controls/layout_group.h"

namespace quennary {

class ClipSprite;

/// The display of one pointer arrow: its art, which touches and layouts ignore. With a target it stands at an
/// offset from the target's top left corner. It goes there when it joins the stage and when the stage is
/// resized; it does not follow a target that moves or scrolls.
class TutotialArrow final : public Container, public LayoutObject {
 public:
  explicit TutotialArrow(Point offset = {}, const DisplayObjectPtr& target = nullptr);

  /// The art, with its parts "arrow", "label", "box" and "shadow".
  ClipSprite& c() const { return *art_; }
  void wear(const std::shared_ptr<ClipSprite>& art);
  DisplayObjectPtr target() const { return target_.lock(); }
  /// Moves the tip as far from the other end of the target as it stands from this one.
  void turn(bool across, bool down);

 protected:
  void stageChanged(Stage* stage) override;

 private:
  void place();

  std::shared_ptr<ClipSprite> art_;
  const std::weak_ptr<DisplayObject> target_;
  Point offset_;
  int passesLeft_ = 2;  // layout passes at which it is still placed
  Scope onStage_;
};

}  // namespace quennary
