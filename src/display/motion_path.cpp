/*
 * Lays a cubic curve through given points and finds the place at a share of its length. The
 * constructor keeps the points behind a placeholder for the start; begin() fills that in, builds
 * one cubic between each two neighbours and adds up the lengths of short chords along it. at()
 * searches those sums, so begin() must run first: until then at() returns the placeholder.
 */
#include "display/motion_path.h"

namespace quennary {
namespace {

constexpr int kSteps = 16;  // for each leg, to measure it

}  // namespace

MotionPath::MotionPath(std::vector<Point> through) : points_(std::move(through)) {
  points_.insert(points_.begin(), Point{});
}

void MotionPath::begin(Point start) {
  points_[0] = start;
  legs_.clear();
  lengths_.clear();
  const size_t last = points_.size() - 1;
  const bool closed = last > 2 && (points_[last] - start).length() < 0.01f;
  float length = 0;
  for (size_t i = 0; i < last; ++i) {
    const Point from = points_[i], to = points_[i + 1];
    // An open end has no neighbour, so one is mirrored: a leg from (2, 0) to (5, 0) gets (-1, 0)
    // before it.
    const Point before = i > 0 ? points_[i - 1] : closed ? points_[last - 1] : from * 2 - to;
    const Point after = i + 1 < last ? points_[i + 2] : closed ? points_[1] : to * 2 - from;
    // The time for each stretch grows with the root of its length: then the curve never makes loops where
    // points lie unevenly.
    const auto time = [](Point a, Point b) { return std::max(0.001f, std::sqrt((b - a).length())); };
    const float first = time(before, from), own = time(from, to), next = time(to, after);
    const Point leaving =
        ((from - before) * (1 / first) - (to - before) * (1 / (first + own))) * own + (to - from);
    const Point arriving =
        (to - from) - ((after - from) * (1 / (own + next)) - (after - to) * (1 / next)) * own;
    legs_.push_back(
        {(from - to) * 2 + leaving + arriving, (to - from) * 3 - leaving * 2 - arriving, leaving, from});
    Point place = from;
    for (int step = 1; step <= kSteps; ++step) {
      const Point reached = legs_.back()(float(step) / kSteps);
      length += (reached - place).length();
      lengths_.push_back(length);
      place = reached;
    }
  }
}

Point MotionPath::at(double part) const {
  if (legs_.empty()) return points_[0];
  const float whole = lengths_.back(), distance = float(part) * whole;
  // The first sum that reaches the distance names the step, and the cap keeps a part beyond 1 on
  // the last one. Step 20 lies in leg 1 and starts at t = 4/16.
  const size_t step =
      std::min(size_t(std::lower_bound(lengths_.begin(), lengths_.end(), distance) - lengths_.begin()),
               lengths_.size() - 1);
  const float before = step > 0 ? lengths_[step - 1] : 0, size = lengths_[step] - before;
  const float within = size > 0 ? (distance - before) / size : 1;
  const Leg& leg = legs_[step / kSteps];
  const float from = float(step % kSteps) / kSteps;
  if (within >= 0 && within <= 1) return leg(from + within / kSteps);
  const Point near = leg(from), far = leg(from + 1.f / kSteps);
  return near + (far - near) * within;
}

}  // namespace quennary
