#include "game/windows/arrows/arrow_sprite.h"

#include "display/stage.h"
#include "game/assets/models/clip_sprite.h"

namespace quennary {

TutotialArrow::TutotialArrow(Point offset, const DisplayObjectPtr& target)
    : target_(target), offset_(offset) {
  name = "pointer_arrow";
  touchable = false;
  includeInLayout = false;
}

void TutotialArrow::wear(const std::shared_ptr<ClipSprite>& art) {
  if (art_) art_->removeFromParent();
  art_ = add(art);
}

void TutotialArrow::turn(bool across, bool down) {
  const DisplayObjectPtr target = target_.lock();
  if (!target) return;
  const Rect bounds = target->boundsIn(parent());
  if (across) offset_.x = bounds.width - offset_.x;
  if (down) offset_.y = bounds.height - offset_.y;
  place();
}

void TutotialArrow::stageChanged(Stage* stage) {
  Container::stageChanged(stage);
  onStage_.reset();
  if (!stage || target_.expired()) return;
  if (passesLeft_ > 0) place();
  // The target has its final place only after its window has been laid out, which takes until the next frame.
  stage->resized.connect(onStage_, [this] { passesLeft_ = 2; });
  stage->beforeLayout.connect(onStage_, [this] {
    if (passesLeft_ == 0) return;
    --passesLeft_;
    place();
  });
}

void TutotialArrow::place() {
  const DisplayObjectPtr target = target_.lock();
  if (!target) return;
  const Rect bounds = target->boundsIn(parent());
  moveTo(bounds.x + offset_.x, bounds.y + offset_.y);
}

}  // namespace quennary
