#include "game/windows/toolkit/display_helpers.h"

#include "display/engine.h"
#include "display/snapshot.h"
#include "display/timeline.h"
#include "game/assets/language/localization.h"
#include "game/core/global.h"
#include "game/windows/toolkit/tweens.h"
#include "game/windows/toolkit/ui_utils.h"

namespace quennary {
namespace {

/// A picture on a sheet of a given size.
class Sheet final : public Container {
 public:
  Sheet(const TexturePtr& picture, Point size) : size_(size) { add(make<Image>(picture)); }
  Rect localBounds() const override { return {0, 0, size_.x, size_.y}; }

 private:
  Point size_;
};

}  // namespace

void ClipStop::stopAll(const DisplayObjectPtr& object) {
  if (!object) return;
  auto* const container = dynamic_cast<Container*>(object.get());
  if (container) Tweens::stopAllOf(object);
  if (container) Timeline::of(*container).stop();
  if (auto* clip = dynamic_cast<FrameClip*>(object.get())) clip->stop();
  if (container)
    for (const DisplayObjectPtr& child : container->children()) stopAll(child);
}

FrameClip::Frames TexturesGenerator::texturesFromClipTimeline(FrameClip& clip, int firstFrame,
                                                              int lastFrame) {
  const int count = int(clip.frameCount());
  const int last = lastFrame < 0 ? count : std::min(lastFrame, count);
  clip.stop();
  FrameClip::Frames frames;
  Point most;
  for (int frame = std::max(1, firstFrame); frame <= last; ++frame) {
    clip.goTo(size_t(frame - 1));
    frames.push_back(clip.texture());
    most = {std::max(most.x, clip.texture()->width()), std::max(most.y, clip.texture()->height())};
  }
  for (TexturePtr& frame : frames) {
    if (Point{frame->width(), frame->height()} == most) continue;
    const auto sheet = make<Sheet>(frame, most);
    if (const TexturePtr drawn = snapshot(Global::engine->renderer, *sheet)) frame = drawn;
  }
  return frames;
}

void FontUtils::setFont(Container& container) {
  for (const DisplayObjectPtr& child : container.children()) {
    if (auto* inner = dynamic_cast<Container*>(child.get())) setFont(*inner);
    if (auto* text = dynamic_cast<TextField*>(child.get())) setTextfieldFont(*text);
  }
}

void FontUtils::setTextfieldFont(TextField& text) {
  if (!Global::localization) return;
  TextStyle style = text.style();
  // Those of the game's own look have every language behind them.
  if (!Fonts::shared().has(style.font)) style.font = UIUtils::DEFAULT_FONT;
  text.setStyle(style);
}

}  // namespace quennary
