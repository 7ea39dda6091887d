/*
 * Builds shapes by wrapping one distance function in another. The free functions make the basic
 * ones: cutBox() and gon() collect points for polygon(), arc() does so for stroke(). The methods
 * of Shape leave their object as it is and return a new one that holds a copy of it, so a chain of
 * calls becomes a nest of functions that runs anew for each place asked about. Beside the
 * function, each step works out a box that must still hold all of the inside.
 */
#include "content/tool/interface/shape.h"

#include <algorithm>
#include <cmath>
#include <memory>

namespace quennary {

namespace {

constexpr float kRadians = kPi / 180;

Box joined(Box a, Box b) {
  const float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
  return {x, y, std::max(a.right(), b.right()) - x, std::max(a.bottom(), b.bottom()) - y};
}

Box around(const std::vector<Vec2>& points) {
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (const Vec2 p : points) {
    low = {std::min(low.x, p.x), std::min(low.y, p.y)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

float squaredToSegment(Vec2 p, Vec2 a, Vec2 b) {
  const Vec2 along = b - a, to = p - a;
  const float length = dot(along, along);
  // The share of the way from a to b at which p is nearest, held between 0 and 1 so that places
  // past an end are measured to that end. Where both ends coincide it is 0, which avoids a
  // division by zero.
  const float part = length > 0 ? std::clamp(dot(to, along) / length, 0.f, 1.f) : 0;
  const Vec2 rest = to - along * part;
  return dot(rest, rest);
}

}  // namespace

Shape Shape::without(Shape other) const {
  // A place must lie in a and outside b, so the smaller value decides. Cutting away adds no area,
  // hence the old box still holds.
  return {[a = *this, b = std::move(other)](Vec2 p) { return std::min(a(p), -b(p)); }, around_};
}

Shape Shape::with(Shape other) const {
  // Worked out before the next line moves other away.
  const Box both = joined(around_, other.around());
  return {[a = *this, b = std::move(other)](Vec2 p) { return std::max(a(p), b(p)); }, both};
}

Shape Shape::grown(float by) const {
  // A negative value shrinks the area; the box then stays as it was, larger than needed but still
  // holding everything.
  return {[a = *this, by](Vec2 p) { return a(p) + by; }, around_.inset(-std::max(by, 0.f))};
}

Shape Shape::outlined(float width) const {
  return {[a = *this, width](Vec2 p) {
            const float distance = a(p);
            // With width 2, a place 0.5 inside the edge gives 0.5, and one 3 inside gives -1,
            // beyond the line.
            return std::min(distance, width - distance);
          },
          around_};
}

Shape Shape::moved(Vec2 by) const {
  return {[a = *this, by](Vec2 p) { return a(p - by); },
          {around_.x + by.x, around_.y + by.y, around_.width, around_.height}};
}

Shape Shape::turned(float degrees, Vec2 about) const {
  const float sine = std::sin(degrees * kRadians), cosine = std::cos(degrees * kRadians);
  const auto forth = [=](Vec2 p) {
    p = p - about;
    return Vec2{about.x + cosine * p.x - sine * p.y, about.y + sine * p.x + cosine * p.y};
  };
  const Box& b = around_;
  const Box turned = quennary::around(
      {forth({b.x, b.y}), forth({b.right(), b.y}), forth({b.x, b.bottom()}), forth({b.right(), b.bottom()})});
  return {[=, a = *this](Vec2 p) {
            p = p - about;
            // Turns the place back and asks the unturned shape, the reverse of what forth does to
            // the corners of the box.
            return a({about.x + cosine * p.x + sine * p.y, about.y - sine * p.x + cosine * p.y});
          },
          turned};
}

Shape polygon(std::vector<std::vector<Vec2>> loops) {
  Box all = around(loops.at(0));
  for (const auto& loop : loops) all = joined(all, around(loop));
  return {[loops = std::make_shared<const std::vector<std::vector<Vec2>>>(std::move(loops))](Vec2 p) {
            float nearest = 1e18f;
            bool inside = false;
            for (const std::vector<Vec2>& loop : *loops)
              for (size_t i = 0, before = loop.size() - 1; i < loop.size(); before = i++) {
                const Vec2 a = loop[i], b = loop[before];
                nearest = std::min(nearest, squaredToSegment(p, a, b));
                // A ray to the right changes sides at each edge it crosses. Comparing both ends
                // with > counts a corner shared by two edges properly and skips level edges, so
                // b.y - a.y is not 0 here. For an edge from (0,0) to (4,4) and p at (1,2) the
                // crossing is at x = 2, so it counts.
                if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (p.y - a.y) * (b.x - a.x) / (b.y - a.y))
                  inside = !inside;
              }
            return inside ? std::sqrt(nearest) : -std::sqrt(nearest);
          },
          all};
}

Shape cutBox(Box b, Corners c) {
  std::vector<Vec2> points;
  const auto corner = [&](Vec2 at, float cut, Vec2 from, Vec2 to) {
    if (cut <= 0) {
      points.push_back(at);
    } else {
      // Corners are visited clockwise, so the point on the side just walked comes first: a top
      // left cut of 3 at (0,0) gives (0,3), then (3,0).
      points.push_back(at + from * cut);
      points.push_back(at + to * cut);
    }
  };
  corner({b.x, b.y}, c.topLeft, {0, 1}, {1, 0});
  corner({b.right(), b.y}, c.topRight, {-1, 0}, {0, 1});
  corner({b.right(), b.bottom()}, c.bottomRight, {0, -1}, {-1, 0});
  corner({b.x, b.bottom()}, c.bottomLeft, {1, 0}, {0, -1});
  return polygon({std::move(points)});
}

Shape roundBox(Box box, float radius) {
  // No more than half the shorter side: 100 by 40 with radius 30 gets 20, and both ends become
  // half circles.
  const float r = std::min({radius, box.width / 2, box.height / 2});
  const Vec2 middle = box.centre();
  const Vec2 half{box.width / 2 - r, box.height / 2 - r};
  return {[=](Vec2 p) {
            const Vec2 out{std::abs(p.x - middle.x) - half.x, std::abs(p.y - middle.y) - half.y};
            const float corner = std::hypot(std::max(out.x, 0.f), std::max(out.y, 0.f));
            return r - corner - std::min(std::max(out.x, out.y), 0.f);
          },
          box};
}

Shape oval(Box box) {
  const Vec2 middle = box.centre(), half{box.width / 2, box.height / 2};
  return {[=](Vec2 p) {
            // The level over its slope is exact near the edge, where it matters.
            const Vec2 unit{(p.x - middle.x) / half.x, (p.y - middle.y) / half.y};
            const float level = std::hypot(unit.x, unit.y),
                        slope = std::hypot(unit.x / half.x, unit.y / half.y);
            return slope > 0 ? level * (1 - level) / slope : std::min(half.x, half.y);
          },
          box};
}

Shape disc(Vec2 centre, float radius) {
  return {[=](Vec2 p) { return radius - std::hypot(p.x - centre.x, p.y - centre.y); },
          {centre.x - radius, centre.y - radius, 2 * radius, 2 * radius}};
}

Shape gon(Vec2 centre, float radius, int corners, float degrees, float inner) {
  std::vector<Vec2> points;
  const int count = inner < 1 ? corners * 2 : corners;
  for (int i = 0; i < count; ++i) {
    const float angle = (degrees + 360.f * i / count) * kRadians;
    const float r = inner < 1 && i % 2 ? radius * inner : radius;
    points.push_back({centre.x + r * std::sin(angle), centre.y - r * std::cos(angle)});
  }
  return polygon({std::move(points)});
}

Shape stroke(std::vector<Vec2> points, float width) {
  const Box box = around(points).inset(-width / 2);
  return {[points = std::make_shared<const std::vector<Vec2>>(std::move(points)), width](Vec2 p) {
            float nearest = 1e18f;
            for (size_t i = 1; i < points->size(); ++i)
              nearest = std::min(nearest, squaredToSegment(p, (*points)[i - 1], (*points)[i]));
            return width / 2 - std::sqrt(nearest);
          },
          box};
}

Shape arc(Vec2 centre, float radius, float width, float from, float to) {
  std::vector<Vec2> points;
  // A piece for about every 6 degrees, at least two: 90 degrees give 15 pieces and 16 points.
  const int steps = std::max(2, int(std::abs(to - from) / 6));
  for (int i = 0; i <= steps; ++i) {
    const float angle = (from + (to - from) * i / steps) * kRadians;
    points.push_back({centre.x + radius * std::sin(angle), centre.y - radius * std::cos(angle)});
  }
  return stroke(std::move(points), width);
}

}  // namespace quennary
