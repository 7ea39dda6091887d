/*
 * Records figures as nodes with a copy of the current style, and turns them into quads only when
 * drawn. Whatever adds a figure appends its nodes and ends in finish(), which stores their range
 * and widens the bounds, so a style set later leaves earlier figures alone. covers() flattens the
 * same nodes for hit tests. draw() keeps the mesh that ShapeMesh built and reuses it while the
 * figures stay and the look differs only in its place.
 */
#include "display/shape.h"

#include <numbers>

#include "display/shape_mesh.h"

namespace quennary {
namespace {

constexpr float kPi = std::numbers::pi_v<float>, kQuarter = kPi / 2;

float distanceToLine(Point p, Point a, Point b) {
  const Point way = b - a, to = p - a;
  const float square = way.x * way.x + way.y * way.y;
  // An edge without length would divide by zero; part 0 then measures the distance to a.
  const float part = square > 0 ? std::clamp((to.x * way.x + to.y * way.y) / square, 0.f, 1.f) : 0;
  return (to - way * part).length();
}

}  // namespace

Shape& Shape::fillDown(Tone top, Tone bottom) {
  fill_ = {top, bottom, false, false};
  return *this;
}

Shape& Shape::fillAcross(Tone left, Tone right) {
  fill_ = {left, right, true, false};
  return *this;
}

Shape& Shape::noFill() {
  fill_.none = true;
  return *this;
}

Shape& Shape::outline(float width, Rgb color, float alpha) {
  width_ = std::max(0.f, width);
  line_ = {color, alpha};
  return *this;
}

Shape& Shape::rect(const Rect& area, const Corners& corners) {
  const size_t first = nodes_.size();
  // No corner may take more than half the shorter side, or neighbours would overlap: 300 by 80
  // allows 40.
  const float most = std::min(area.width, area.height) / 2;
  const Point places[4] = {
      {area.x, area.y}, {area.right(), area.y}, {area.right(), area.bottom()}, {area.x, area.bottom()}};
  const Point inwards[4] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
  for (int i = 0; i < 4; ++i) {
    const float size = std::min(corners.sizes[i], most);
    const Point centre = places[i] + inwards[i] * size;
    if (size <= 0) {
      nodes_.push_back({places[i], {}});
    } else if (corners.rounded) {
      // With y pointing down, the top left corner (i = 0) goes from the left, pi, to the top, 1.5
      // pi; each next one starts a quarter later.
      const float from = kPi + float(i) * kQuarter;
      nodes_.push_back({centre, {size, size}, from, from + kQuarter});
    } else {
      const Point one{places[i].x, centre.y}, other{centre.x, places[i].y};
      // Going clockwise, the top left corner is reached along the upright side and the top right
      // one along the level side, so the order swaps from corner to corner.
      nodes_.push_back({i % 2 ? other : one, {}});
      nodes_.push_back({i % 2 ? one : other, {}});
    }
  }
  return finish(first, true);
}

Shape& Shape::polygon(const std::vector<Point>& corners) {
  const size_t first = nodes_.size();
  for (const Point& corner : corners) nodes_.push_back({corner, {}});
  return finish(first, true);
}

Shape& Shape::ellipse(Point centre, Point radii) {
  nodes_.push_back({centre, radii, 0, 2 * kPi});
  return finish(nodes_.size() - 1, true);
}

Shape& Shape::sector(Point centre, float radius, float from, float to) {
  if (std::abs(to - from) >= 2 * kPi) return circle(centre, radius);
  // The centre must come first: the fan starts from it, which works even where the slice is more
  // than a half circle.
  nodes_.push_back({centre, {}});
  nodes_.push_back({centre, {radius, radius}, from, to});
  return finish(nodes_.size() - 2, true, true);
}

Shape& Shape::clock(const Rect& area, float part) {
  if (part >= 1) return rect(area);
  if (!(part > 0) || area.empty()) return *this;
  const Point middle = area.centre(), half{area.width / 2, area.height / 2};
  // The hand's angle is counted clockwise from the top. On a square, part 0.75 puts the hand at 90
  // degrees and corner at 45: the top right corner has been passed, and the other three are added
  // before the top middle.
  const float hand = (1 - part) * 2 * kPi, corner = std::atan2(half.x, half.y);
  const Point way{std::sin(hand), -std::cos(hand)};
  const float length =
      std::min(half.x / std::max(1e-6f, std::abs(way.x)), half.y / std::max(1e-6f, std::abs(way.y)));
  const size_t first = nodes_.size();
  nodes_.push_back({middle, {}});
  nodes_.push_back({middle + way * length, {}});
  if (hand < corner) nodes_.push_back({{area.right(), area.y}, {}});
  if (hand < kPi - corner) nodes_.push_back({{area.right(), area.bottom()}, {}});
  if (hand < kPi + corner) nodes_.push_back({{area.x, area.bottom()}, {}});
  if (hand < 2 * kPi - corner) nodes_.push_back({{area.x, area.y}, {}});
  nodes_.push_back({{middle.x, area.y}, {}});
  return finish(first, true, true);
}

Shape& Shape::line(Point from, Point to) {
  nodes_.push_back({from, {}});
  nodes_.push_back({to, {}});
  return finish(nodes_.size() - 2, false);
}

Shape& Shape::lines(const std::vector<Point>& points) {
  const size_t first = nodes_.size();
  for (const Point& point : points) nodes_.push_back({point, {}});
  return finish(first, false);
}

Shape& Shape::arc(Point centre, float radius, float from, float to) {
  nodes_.push_back({centre, {radius, radius}, from, to});
  return finish(nodes_.size() - 1, false);
}

Shape& Shape::finish(size_t first, bool closed, bool fan) {
  figures_.push_back({first, nodes_.size() - first, closed, fan, fill_, line_, width_});
  fresh_ = false;
  static std::vector<Point> corners;
  // A scale of 16 gives finer steps, not larger coordinates, so that the bounds come close to the
  // true arc.
  ShapeMesh::flatten(*this, figures_.back(), 16, corners);
  if (corners.empty()) return *this;
  float left = corners[0].x, right = left, top = corners[0].y, bottom = top;
  for (const Point& corner : corners) {
    left = std::min(left, corner.x), right = std::max(right, corner.x);
    top = std::min(top, corner.y), bottom = std::max(bottom, corner.y);
  }
  const Rect area{left, top, right - left, bottom - top};
  bounds_ = bounds_.joined(closed ? area : area.grown(width_ / 2));
  changed();
  return *this;
}

Shape& Shape::clear() {
  nodes_.clear();
  figures_.clear();
  bounds_ = {};
  fresh_ = false;
  return *this;
}

bool Shape::covers(Point p) const {
  if (!bounds_.contains(p)) return false;
  static std::vector<Point> corners;
  for (const Figure& figure : figures_) {
    ShapeMesh::flatten(*this, figure, 4, corners);
    const size_t count = corners.size();
    bool inside = false, near = false;
    for (size_t i = 0; i < count; ++i) {
      const Point a = corners[i], b = corners[(i + 1) % count];
      if (!figure.closed && i + 1 == count) break;
      // Counts the edges to the right of p; an odd number means inside. Using > for both ends
      // counts a shared corner once and skips level edges, which would divide by zero.
      if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (b.x - a.x) * (p.y - a.y) / (b.y - a.y)) inside = !inside;
      near |= distanceToLine(p, a, b) <= (figure.closed ? figure.width : figure.width / 2);
    }
    // Without a fill, a closed figure is hit only on its outline, not in the hole.
    if (figure.closed ? inside && (near || !figure.fill.none) : near) return true;
  }
  return false;
}

void Shape::draw(Renderer& renderer, const Look& parent) {
  Look look = lookIn(parent);
  if (look.alpha <= 0 || figures_.empty()) return;
  const auto same = [](const Look& a, const Look& b) {
    // tx and ty are left out on purpose: the mesh is built around the origin and the place is
    // added below, so a shape that merely moves isn't built again.
    return a.matrix.a == b.matrix.a && a.matrix.b == b.matrix.b && a.matrix.c == b.matrix.c &&
           a.matrix.d == b.matrix.d && a.red == b.red && a.green == b.green && a.blue == b.blue &&
           a.alpha == b.alpha && (a.blend == Blend::add) == (b.blend == Blend::add);
  };
  do {
    if (!fresh_ || !same(look, drawnLook_)) {
      static ShapeMesh mesh;
      mesh.build(*this, look, drawn_);
      drawnLook_ = look;
      fresh_ = true;
    }
    if (drawn_.empty()) return;
    TexturePage& page = renderer.solidPage();
    const uint16_t u = page.across(page.whiteX), v = page.down(page.whiteY);
    // ShapeMesh::put() adds four corners at a time, so the division leaves no remainder.
    Vertex* next = renderer.quads(page, look.blend, drawn_.size() / 4);
    for (const Vertex& corner : drawn_)
      *next++ = {corner.x + look.matrix.tx, corner.y + look.matrix.ty, u, v, corner.color};
  } while (look.bright && look.another());
}

}  // namespace quennary
