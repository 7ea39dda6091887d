#include "game/station/frame/station_bg.h"

#include <fmt/format.h>

#include <numbers>

#include "display/engine.h"
#include "game/assets/textures/global_assets.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/toolkit/small_controls.h"

namespace quennary {
namespace {

constexpr Point kTopLeft{0, 0}, kTopRight{1, 0}, kBottomLeft{0, 1}, kBottomRight{1, 1};
constexpr float kArrowBar = 416;

/// A ship that crosses the sky, in parts of the screen's size.
struct Flight {
  Point from, to;
  float scale;
  double seconds, delay;
};
constexpr Flight kFlights[] = {{{-0.1f, 0.98f}, {1.1f, 0.52f}, 0.42f, 26, 0},
                               {{-0.1f, 1.05f}, {1.1f, 0.59f}, 0.34f, 26, 1.2},
                               {{-0.1f, 0.52f}, {1.1f, 0.1f}, 0.2f, 48, 5}};
constexpr double kPauseBetweenFlights = 8;

std::string sceneOf(std::string_view part) {
  return fmt::format("side{}_{}", Global::basePlayer->getFactionId() == 1 ? 1 : 2, part);
}

}  // namespace

StationBg::StationBg() : wall_(add(stationImage("station_bg_bg"))) {
  touchable = false;
  scenery_ = add(make<Container>());
  sky_ = scenery_->add(stationImage(sceneOf("dock")));
  addTraffic();
  addHexagons();
  addInstruments();
  addArrows();
}

std::vector<std::string> StationBg::sceneryFiles() {
  std::vector<std::string> files;
  for (const char* part : {"dock", "home", "wing"}) files.push_back("/scenes/" + sceneOf(part) + ".png");
  return files;
}

std::string StationBg::stationTexture() { return sceneOf("home"); }

void StationBg::addTraffic() {
  for (const Flight& flight : kFlights) {
    const auto ship = scenery_->add(stationImage(sceneOf("wing")));
    ship->centrePivot();
    ship->setScale(flight.scale);
    ship->visible = false;
    const auto move = [this, &flight, ship = ship.get()](double part) {
      const Point place = flight.from + (flight.to - flight.from) * float(part);
      ship->moveTo(place.x * ownWidth(), place.y * ownHeight());
      ship->visible = true;
    };
    Global::engine->motion.tween(scope_, flight.seconds)
        .change(0, 1, move)
        .delay(flight.delay)
        .ease(Ease::linear)
        .repeat(0, kPauseBetweenFlights);
  }
}

template <class Kind>
std::shared_ptr<Kind> StationBg::put(Container& into, std::shared_ptr<Kind> object, Point side,
                                     Point offset) {
  parts_.push_back({object, side, offset});
  return into.add(std::move(object));
}

void StationBg::addHexagons() {
  const auto right = put(*this, stationImage("station_bg_bighex"), kBottomRight, {});
  right->alignPivot(1, 1);
  const auto left = put(*this, stationImage("station_bg_bighex"), kTopLeft, {});
  left->alignPivot(1, 1);
  left->setScale(-1);
  for (const auto& [hexagon, delay] : {std::pair(right, 2.5), std::pair(left, 0.)}) {
    hexagon->alpha = 0;
    Global::engine->motion.tween(scope_, hexagon, 5).to("alpha", 1).delay(delay).ease(Ease::linear).yoyo();
  }
}

void StationBg::addInstruments() {
  const auto circle = put(*scenery_, stationImage("station_bg_circle_rotator"), kBottomRight, {-140, -128});
  circle->centrePivot();
  circle->alpha = 0.5f;  // on small screens it comes near to buttons
  Global::engine->motion.tween(scope_, circle, 5)
      .to("rotation", 2 * std::numbers::pi)
      .ease(Ease::linear)
      .repeat(0);

  const auto clip = [this](const char* frames, double perSecond, Point side, Point offset) {
    const auto made =
        put(*scenery_, make<FrameClip>(Global::assets->getTextures(frames), perSecond), side, offset);
    Global::engine->motion.add(made);
    return made;
  };
  // The frames are few: slower than pictures change, or they flicker.
  clip("station_bg_moving_bars", 8, kTopLeft, {250, 72});
  clip("station_bg_counter", 1, kBottomLeft, {25, -205});
  clip("station_bg_counter", 1, kTopRight, {-150, 380});
  clip("station_bg_squarefades", 4, kBottomLeft, {25, -255});

  const auto text = [this](Point side, Point offset, double speed) {
    const auto lines =
        put(*scenery_, make<ScrollImage>(Global::assets->getTexture("station_bg_scrolltext")), side, offset);
    lines->setHeight(100);
    lines->scroll(0, speed);
  };
  text(kBottomLeft, {25, -170}, -0.5);
  text(kTopRight, {-150, 270}, 0.4);
}

void StationBg::addArrows() {
  const auto bar = put(*scenery_, make<Container>(), kTopRight, {-44, 260});
  bar->add(stationImage("station_bg_arrowbar_stroke"));
  const auto pattern = bar->add(make<ScrollImage>(Global::assets->getTexture("station_bg_arrowbar")));
  pattern->setHeight(kArrowBar);
  pattern->x = 2;
  pattern->scroll(0, 0.7);
  const auto arrow = [&](float y) {
    const auto made = bar->add(stationImage("station_bg_arrow"));
    made->alignPivot(1, 0.5f);
    made->moveTo(0, y);
    return made;
  };
  FrameClock& motion = Global::engine->motion;
  motion.tween(scope_, arrow(65), 5).to("y", 325).to("alpha", 0).ease(Ease::linear).repeat(0);
  motion.tween(scope_, arrow(132), 2).to("y", 197).delay(1).ease(Ease::quadInOut).yoyo();
}

void StationBg::showScenery(bool shown) {
  fading_.reset();
  Global::engine->motion.tween(fading_, scenery_, 0.3).to("alpha", shown);
}

void StationBg::arrange() {
  wall_->setSize(ownWidth(), ownHeight());
  Resizer::fitIntoRect(*sky_, {0, 0, ownWidth(), ownHeight()});
  for (const Part& part : parts_)
    part.object->moveTo(ownWidth() * part.side.x + part.offset.x, ownHeight() * part.side.y + part.offset.y);
}

}  // namespace quennary
