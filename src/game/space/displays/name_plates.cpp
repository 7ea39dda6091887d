#include "game/space/displays/name_plates.h"

#include <algorithm>
#include <cmath>

#include "game/core/global.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr double kSettling = 12;  // of the remaining way in a second
constexpr float kUnseen = 0.05f;
constexpr float kFaded = 0.4f;       // how much is seen of a plate that stays while others need its place
constexpr float kPlateGap = 3;       // in the plates' coordinates
constexpr float kParting = 12;       // how far aside the other must be before a plate moves back up
constexpr float kReluctance = 0.5f;  // plate widths by which another must be nearer to change places
constexpr float kMostLowered = 3;    // plate heights; farther down nobody would know whose it is

}  // namespace

void NamePlate::advance(double seconds) {
  const float part = float(std::min(1.0, kSettling * seconds));
  settling_ = seen_ < kUnseen ? 0 : settling_ * (1 - part);  // it appears in its place
  const float wanted = hasRoom_ ? 1 : stays ? kFaded : 0;
  seen_ += (wanted - seen_) * part;
}

void NamePlate::makeRoom(const NamePlate* other, float lowered) {
  if (std::exchange(above_, other) != other || !hasRoom_) settling_ += wanted_ - lowered;
  wanted_ = lowered;
  hasRoom_ = true;
}

Rect NamePlate::areaIn(const DisplayObject& space) const {
  return matrixTo(&space).around({area.x, area.y + lowered(), area.width, area.height});
}

void NamePlate::draw(Renderer& /*renderer*/, const Look& parent) {
  if (Global::world && !area.empty()) Global::world->scene.plates->take(*this, parent);
}

void NamePlates::take(NamePlate& plate, const Look& parent) {
  if (parent.alpha * plate.alpha <= 0 || plate.area.empty()) return;
  Look look = parent;
  const float seen = (parent.matrix * plate.matrix()).scale();
  const float larger = leastScale ? leastScale() / std::max(seen, kUnseen) : 1;
  if (larger > 1) {  // downwards, away from the ship
    const Point top = plate.matrix()({plate.area.centre().x, plate.area.y});
    look.matrix = look.matrix * Matrix{larger, 0, 0, larger, top.x * (1 - larger), top.y * (1 - larger)};
  }
  taken_.push_back({std::static_pointer_cast<NamePlate>(plate.shared_from_this()), look,
                    (look.matrix * plate.matrix()).around(plate.area)});
}

void NamePlates::arrange(Point middle) {
  for (Taken& one : taken_) {
    const Point ship = one.look.matrix({0, 0});
    one.distance = (ship - middle).length() + (one.plate->wanted_ > 0 ? kReluctance * one.place.width : 0);
  }
  // Those that stay leave the room to all others.
  std::ranges::stable_sort(taken_, {},
                           [](const Taken& one) { return std::pair(one.plate->stays, one.distance); });
  placed_.clear();
  for (Taken& one : taken_) {
    NamePlate& plate = *one.plate;
    const float unit = one.place.height / plate.area.height, top = one.place.y;
    const float gap = kPlateGap * unit;
    const auto inTheWay = [&] {
      return std::ranges::find_if(placed_, [&](const Taken* taken) {
        const Rect& other = taken->place;
        const float aside = taken->plate.get() == plate.above_ ? kParting * unit : 0;
        return other.x < one.place.right() + aside && other.right() > one.place.x - aside &&
               other.y < one.place.bottom() && other.bottom() + gap > one.place.y;
      });
    };
    if (plate.stays) {
      const Rect wanted = one.place.grown(plate.hasRoom_ ? 0 : kParting * unit);
      const auto covers = [&](const Rect& other) { return !wanted.common(other).empty(); };
      const auto names = [&](const Taken& other) { return !other.plate->stays && covers(other.place); };
      plate.hasRoom_ =
          std::ranges::none_of(taken_, names) && !(ships && std::ranges::any_of(ships(), covers));
      continue;
    }
    const auto mayLower = [&] { return one.place.y - top <= kMostLowered * one.place.height; };
    const NamePlate* above = nullptr;
    auto other = inTheWay();
    for (; other != placed_.end() && mayLower(); other = inTheWay()) {
      one.place.y = (*other)->place.bottom() + gap;
      above = (*other)->plate.get();
    }
    if (other != placed_.end() || (above && covered && covered(one.place, top))) {
      plate.hasRoom_ = false;  // and fades where it is
      continue;
    }
    plate.makeRoom(above, (one.place.y - top) / unit);
    // The next ones follow it on its way there.
    one.place.y = top + plate.lowered() * unit;
    placed_.push_back(&one);
  }
}

void NamePlates::draw(Renderer& renderer, const Look& /*parent*/) {
  arrange({float(renderer.width()) / 2, float(renderer.height()) / 2});
  renderer.pushSorted();
  for (Taken& one : taken_) {
    one.look.matrix = one.look.matrix * Matrix{1, 0, 0, 1, 0, one.plate->lowered() * one.plate->scaleY};
    one.look.alpha *= one.plate->seen_ * alpha;
    one.plate->Container::draw(renderer, one.look);
  }
  renderer.popSorted();
  taken_.clear();
}

}  // namespace quennary
