#include "game/space/displays/name_plates.h"

#include <algorithm>
#include <cmath>

#include "game/core/global.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr double kSettling = 12;  // of the remaining way in a second
constexpr float kUnseen = 0.05f;
constexpr float kPlateGap = 3;       // in the plates' coordinates
constexpr float kReluctance = 0.5f;  // plate widths by which another must be nearer to change places
constexpr float kMostLowered = 3;    // plate heights; farther down nobody would know whose it is

}  // namespace

void NamePlate::advance(double seconds) {
  const float part = float(std::min(1.0, kSettling * seconds));
  if (seen_ < kUnseen) lowered_ = wanted_;  // it appears in its place
  lowered_ += (wanted_ - lowered_) * part;
  seen_ += (float(hasRoom_) - seen_) * part;
}

Rect NamePlate::areaIn(const DisplayObject& space) const {
  return matrixTo(&space).around({area.x, area.y + lowered_, area.width, area.height});
}

void NamePlate::draw(Renderer& /*renderer*/, const Look& parent) {
  if (Global::world && !area.empty()) Global::world->scene.plates->take(*this, parent);
}

void NamePlates::take(NamePlate& plate, const Look& parent) {
  const Rect place = (parent.matrix * plate.matrix()).around(plate.area);
  if (parent.alpha * plate.alpha <= 0 || place.empty()) return;
  taken_.push_back({std::static_pointer_cast<NamePlate>(plate.shared_from_this()), parent, place});
}

void NamePlates::arrange(Point middle) {
  for (Taken& one : taken_) {
    const Point ship = one.look.matrix({0, 0});
    one.distance = (ship - middle).length() + (one.plate->wanted_ > 0 ? kReluctance * one.place.width : 0);
  }
  std::ranges::stable_sort(taken_, {}, &Taken::distance);
  placed_.clear();
  for (Taken& one : taken_) {
    NamePlate& plate = *one.plate;
    const float unit = one.place.height / plate.area.height, top = one.place.y;
    const auto inTheWay = [&] {
      return std::ranges::find_if(placed_,
                                  [&](const Rect& other) { return !other.common(one.place).empty(); });
    };
    const auto mayLower = [&] { return one.place.y - top <= kMostLowered * one.place.height; };
    auto other = inTheWay();
    for (; other != placed_.end() && mayLower(); other = inTheWay())
      one.place.y = other->bottom() + kPlateGap * unit;
    plate.hasRoom_ = other == placed_.end() && (one.place.y == top || !covered || !covered(one.place, top));
    if (!plate.hasRoom_) continue;  // and fades where it is
    plate.wanted_ = (one.place.y - top) / unit;
    placed_.push_back(one.place);
  }
}

void NamePlates::draw(Renderer& renderer, const Look& /*parent*/) {
  arrange({float(renderer.width()) / 2, float(renderer.height()) / 2});
  renderer.pushSorted();
  for (Taken& one : taken_) {
    one.look.matrix = one.look.matrix * Matrix{1, 0, 0, 1, 0, one.plate->lowered_ * one.plate->scaleY};
    one.look.alpha *= one.plate->seen_ * alpha;
    one.plate->Container::draw(renderer, one.look);
  }
  renderer.popSorted();
  taken_.clear();
}

}  // namespace quennary
