#include "game/assets/pictures/small_displays.h"

#include "display/stage.h"
#include "game/assets/textures/global_assets.h"
#include "game/core/global.h"

namespace quennary {
namespace {

constexpr double kPause = 0.2;  // seconds

}  // namespace

std::shared_ptr<Container> stacked(const FrameClip::Frames& pieces) {
  const auto all = make<Container>();
  float height = 0;
  for (const TexturePtr& piece : pieces) {
    all->add(make<Image>(piece))->y = height;
    height += piece->height();
  }
  return all;
}

BoxShape::BoxShape(float width, float height, float line, Rgb color, Rgb lineColor)
    : fill_(add(make<Quad>(0.f, 0.f))), size_{width, height}, line_(line) {
  for (auto& bar : bars_) bar = add(make<Quad>(0.f, 0.f));
  setColors(color, lineColor);
  arrange();
}

void BoxShape::setSize(float width, float height) {
  size_ = {width, height};
  arrange();
}

void BoxShape::setLineSize(float line) {
  line_ = line;
  arrange();
}

void BoxShape::setColors(Rgb color, Rgb lineColor) {
  fill_->tint = color;
  for (const auto& bar : bars_) bar->tint = lineColor;
}

void BoxShape::setOpacity(float opacity) {
  fill_->alpha = opacity;
  for (const auto& bar : bars_) bar->alpha = opacity;
}

void BoxShape::arrange() {
  const float w = size_.x, h = size_.y, t = line_;
  const Rect places[] = {{-t, -t, w + 2 * t, t}, {w, 0, t, h}, {-t, h, w + 2 * t, t}, {-t, 0, t, h}};
  fill_->setSize(w, h);
  for (size_t i = 0; i < 4; ++i) {
    bars_[i]->moveTo(places[i].x, places[i].y);
    bars_[i]->setSize(places[i].width, places[i].height);
  }
  changed();
}

ClassicOverlay::ClassicOverlay(const DisplayObjectPtr& followed) : followed_(followed) {
  onFrame(scope_, [this](double) {
    const DisplayObjectPtr leader = followed_.lock();
    if (!leader || !leader->onStage() || !parent()) return;
    const Point place = parent()->fromStage(leader->toStage({}));
    moveTo(place.x + ox, place.y + oy);
  });
}

void ClipVideoPlayer::play(std::function<void()> shown) {
  if (shown) shown_ = std::move(shown);
  scope_.reset();
  onFrame(scope_, [this, left = kPause](double seconds) mutable {
    if ((left -= seconds) > 0) return;
    scope_.reset();
    if (clip_)
      show();
    else
      load();
  });
}

void ClipVideoPlayer::load() {
  if (!Global::assets) return;
  const std::string file = "/" + path_ + ".xml";
  Global::assets->loadAssets(scope_, {file}, [this, file] {
    FrameClip::Frames frames = Global::assets->getTextures(std::string(fileName(file)) + "_");
    if (frames.empty()) return;
    clip_ = make<FrameClip>(std::move(frames), 30);
    show();
  });
}

void ClipVideoPlayer::show() {
  add(clip_);
  clip_->goTo(0);
  clip_->play();
  if (Stage* const here = stage()) here->motion().add(clip_);
  if (shown_) shown_();
}

void ClipVideoPlayer::stop() {
  scope_.reset();
  if (clip_) clip_->removeFromParent(), clip_->stop();
}

}  // namespace quennary
