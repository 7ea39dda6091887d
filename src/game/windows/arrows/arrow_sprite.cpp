#include "game/windows/arrows/arrow_sprite.h"

#include "display/stage.h"
#include "display/text.h"
#include "game/assets/models/clip_sprite.h"

namespace quennary {
namespace {

/// Where letters stand, which is less than the field of a text.
Rect lettersOf(const TextField& text) {
  Rect all;
  for (size_t i = 0; i < text.text().size(); ++i) all = all.joined(text.characterBounds(i));
  const Point from = text.toStage({all.x, all.y}), to = text.toStage({all.right(), all.bottom()});
  return {from.x, from.y, to.x - from.x, to.y - from.y};
}

/// The words that an arrow in this container could cover.
void collectWords(const DisplayObject& object, std::vector<Rect>& words) {
  if (!object.visible || object.alpha == 0 || dynamic_cast<const TutotialArrow*>(&object)) return;
  if (const auto* const text = dynamic_cast<const TextField*>(&object))
    words.push_back(lettersOf(*text));
  else if (const auto* const container = dynamic_cast<const Container*>(&object))
    for (const DisplayObjectPtr& child : container->children()) collectWords(*child, words);
}

}  // namespace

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

std::vector<Rect> TutotialArrow::wordsAround() const {
  std::vector<Rect> words;
  if (parent()) collectWords(*parent(), words);
  return words;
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
