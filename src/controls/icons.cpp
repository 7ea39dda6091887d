#include "controls/icons.h"

#include <cmath>
#include <numbers>

namespace quennary {
namespace {

constexpr float kTurn = 2 * std::numbers::pi_v<float>;

/// Points in a square of 24 units.
std::vector<Point> scaled(std::initializer_list<Point> points, float scale) {
  std::vector<Point> all;
  for (const Point& point : points) all.push_back(point * scale);
  return all;
}

std::vector<Point> around(Point centre, float outer, float inner, int corners, float from) {
  std::vector<Point> all;
  for (int i = 0; i < corners; ++i) {
    const float angle = from + kTurn * float(i) / float(corners), radius = i % 2 ? inner : outer;
    all.push_back(centre + Point{std::cos(angle), std::sin(angle)} * radius);
  }
  return all;
}

}  // namespace

std::shared_ptr<Shape> icon(Icon which, float size, Rgb color) {
  const auto shape = make<Shape>();
  const float s = size / 24;
  const Point middle{12 * s, 12 * s};
  shape->fill(color).outline(3.2f * s, color);
  const auto lines = [&](std::initializer_list<Point> points) { shape->lines(scaled(points, s)); };
  switch (which) {
    case Icon::check:
      lines({{4, 12.5f}, {9.5f, 18}, {20, 6.5f}});
      break;
    case Icon::cross:
      lines({{5.5f, 5.5f}, {18.5f, 18.5f}});
      lines({{18.5f, 5.5f}, {5.5f, 18.5f}});
      break;
    case Icon::plus:
      lines({{12, 4.5f}, {12, 19.5f}});
      [[fallthrough]];
    case Icon::minus:
      lines({{4.5f, 12}, {19.5f, 12}});
      break;
    case Icon::up:
      lines({{5, 15.5f}, {12, 8.5f}, {19, 15.5f}});
      break;
    case Icon::down:
      lines({{5, 8.5f}, {12, 15.5f}, {19, 8.5f}});
      break;
    case Icon::left:
      lines({{15.5f, 5}, {8.5f, 12}, {15.5f, 19}});
      break;
    case Icon::right:
      lines({{8.5f, 5}, {15.5f, 12}, {8.5f, 19}});
      break;
    case Icon::lock:
      shape->outline(2.6f * s, color).arc({12 * s, 10 * s}, 4.6f * s, kTurn / 2, kTurn);
      shape->noOutline().rect({5 * s, 10.5f * s, 14 * s, 10 * s}, Corners::round(1.5f * s));
      break;
    case Icon::warning:
      shape->noFill().outline(2.4f * s, color).polygon(scaled({{12, 2.5f}, {22, 20.5f}, {2, 20.5f}}, s));
      shape->fill(color)
          .noOutline()
          .rect({11 * s, 9 * s, 2.2f * s, 6 * s})
          .circle({12.1f * s, 17.4f * s}, 1.3f * s);
      break;
    case Icon::star:
      shape->noOutline().polygon(around(middle, 11 * s, 4.8f * s, 10, -kTurn / 4));
      break;
    case Icon::coin:
      shape->noFill().outline(3 * s, color).polygon(around(middle, 10.5f * s, 10.5f * s, 6, 0));
      shape->fill(color).noOutline().polygon(around(middle, 4.6f * s, 4.6f * s, 6, 0));
      break;
    case Icon::search:
      shape->noFill().circle({10 * s, 10 * s}, 7 * s);
      lines({{15.5f, 15.5f}, {21, 21}});
      break;
    case Icon::gear:
      for (int i = 0; i < 8; ++i) {
        const float angle = kTurn * float(i) / 8;
        const Point way{std::cos(angle), std::sin(angle)};
        shape->line(middle + way * (7 * s), middle + way * (11 * s));
      }
      shape->noFill().outline(3.4f * s, color).circle(middle, 8 * s);
      break;
  }
  return shape;
}

}  // namespace quennary
