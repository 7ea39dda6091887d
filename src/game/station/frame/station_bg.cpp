#include "game/station/frame/station_bg.h"

#include <numbers>

#include "display/engine.h"
#include "game/assets/textures/global_assets.h"
#include "game/core/global.h"
#include "game/windows/toolkit/small_controls.h"

namespace quennary {
namespace {

constexpr Point kTopLeft{0, 0}, kTopRight{1, 0}, kBottomLeft{0, 1}, kBottomRight{1, 1};
constexpr float kArrowBar = 416;

std::shared_ptr<Image> picture(std::string_view name) {
  return make<Image>(Global::assets->getTexture(name));
}

}  // namespace

StationBg::StationBg() : wall_(add(picture("station_bg_bg"))) {
  touchable = false;
  addHexagons();
  instruments_ = add(make<Container>());
  addInstruments();
  addArrows();
}

template <class Kind>
std::shared_ptr<Kind> StationBg::put(Container& into, std::shared_ptr<Kind> object, Point side,
                                     Point offset) {
  parts_.push_back({object, side, offset});
  return into.add(std::move(object));
}

void StationBg::addHexagons() {
  const auto right = put(*this, picture("station_bg_bighex"), kBottomRight, {});
  right->alignPivot(1, 1);
  const auto left = put(*this, picture("station_bg_bighex"), kTopLeft, {});
  left->alignPivot(1, 1);
  left->setScale(-1);
  for (const auto& [hexagon, delay] : {std::pair(right, 2.5), std::pair(left, 0.)}) {
    hexagon->alpha = 0;
    Global::engine->motion.tween(scope_, hexagon, 5).to("alpha", 1).delay(delay).ease(Ease::linear).yoyo();
  }
}

void StationBg::addInstruments() {
  const auto circle = put(*instruments_, picture("station_bg_circle_rotator"), kBottomRight, {-140, -128});
  circle->centrePivot();
  circle->alpha = 0.5f;  // on small screens it comes near to buttons
  Global::engine->motion.tween(scope_, circle, 5)
      .to("rotation", 2 * std::numbers::pi)
      .ease(Ease::linear)
      .repeat(0);

  const auto clip = [this](const char* frames, double perSecond, Point side, Point offset) {
    const auto made =
        put(*instruments_, make<FrameClip>(Global::assets->getTextures(frames), perSecond), side, offset);
    Global::engine->motion.add(made);
    return made;
  };
  // The frames are few: slower than pictures change, or they flicker.
  clip("station_bg_moving_bars", 8, kTopLeft, {25, 140});
  clip("station_bg_counter", 1, kBottomLeft, {40, -153});
  clip("station_bg_counter", 1, kTopRight, {-110, 150});
  clip("station_bg_squarefades", 4, kBottomLeft, {45, -220});

  const auto text = [this](Point side, Point offset, double speed) {
    const auto lines = put(
        *instruments_, make<ScrollImage>(Global::assets->getTexture("station_bg_scrolltext")), side, offset);
    lines->setHeight(100);
    lines->scroll(0, speed);
  };
  text(kBottomLeft, {25, -110}, -0.5);
  text(kTopRight, {-250, 150}, 0.4);
}

void StationBg::addArrows() {
  const auto bar = put(*instruments_, make<Container>(), kTopRight, {-60, 200});
  bar->add(picture("station_bg_arrowbar_stroke"));
  const auto pattern = bar->add(make<ScrollImage>(Global::assets->getTexture("station_bg_arrowbar")));
  pattern->setHeight(kArrowBar);
  pattern->x = 2;
  pattern->scroll(0, 0.7);
  const auto arrow = [&](float y) {
    const auto made = bar->add(picture("station_bg_arrow"));
    made->alignPivot(1, 0.5f);
    made->moveTo(0, y);
    return made;
  };
  FrameClock& motion = Global::engine->motion;
  motion.tween(scope_, arrow(65), 5).to("y", 325).to("alpha", 0).ease(Ease::linear).repeat(0);
  motion.tween(scope_, arrow(132), 2).to("y", 197).delay(1).ease(Ease::quadInOut).yoyo();
}

void StationBg::showInstruments(bool shown) {
  fading_.reset();
  Global::engine->motion.tween(fading_, instruments_, 0.3).to("alpha", shown);
}

void StationBg::arrange() {
  wall_->setSize(ownWidth(), ownHeight());
  for (const Part& part : parts_)
    part.object->moveTo(ownWidth() * part.side.x + part.offset.x, ownHeight() * part.side.y + part.offset.y);
}

}  // namespace quennary
