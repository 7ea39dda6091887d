#include "game/space/hud/point_counter.h"

#include <algorithm>
#include <cmath>

#include "display/engine.h"
#include "game/core/global.h"

namespace quennary {
namespace {

constexpr double kEach = 0.025, kLongest = 3;  // seconds

}  // namespace

void PointCounter::set(int points, const Level& level) {
  counting_.reset();
  points_ = points;
  level_ = level;
  changed_();
}

void PointCounter::countTo(int points, const Level& level) {
  if (points <= points_) return set(points, level);
  counting_.reset();
  Global::engine->motion.tween(counting_, std::min((points - points_) * kEach, kLongest))
      .change(points_, points, [this, points, level](double reached) {
        points_ = int(std::ceil(reached));
        if (level.number != level_.number && (points_ >= level_.ends || points_ >= points)) {
          level_ = level;
          points_ = std::max(points_, level.begins);  // several levels at once
          if (risen_) risen_();
        }
        changed_();
      });
}

}  // namespace quennary
