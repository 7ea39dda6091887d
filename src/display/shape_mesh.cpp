/*
 * Turns the figures of a shape into quads whose edges fade out over one pixel, by the colours of
 * their corners alone. For each figure, flatten() makes corners in the shape's coordinates and
 * see() moves them to pixels, after which fill() and outline() send quads through put() to the
 * caller's list. local_ and seen_ hold the same corners in step, which fill() needs for its
 * gradient. The buffers are used again for each figure, so nothing in them outlasts it.
 */
#include "display/shape_mesh.h"

namespace quennary {
namespace {

constexpr float kSeam = 0.5f;   // to either side of an edge, in pixels
constexpr float kSharpest = 2;  // how far a corner may stand out, in widths; sharper ones are rounded

// With y pointing down, this is positive where b lies clockwise of a: (1, 0) and (0, 1) give 1.
float cross(Point a, Point b) { return a.x * b.y - a.y * b.x; }
float dot(Point a, Point b) { return a.x * b.x + a.y * b.y; }

/// To the left of the way from a to b, one pixel long: outwards where one goes round clockwise.
Point sideOf(Point a, Point b) {
  const Point way = b - a;
  const float length = std::max(1e-6f, way.length());
  return {way.y / length, -way.x / length};
}

/// To where both edges have moved by one pixel.
Point meeting(Point before, Point after) {
  const Point sum = before + after;
  // Sides (0, -1) and (1, 0) of a right angle give (1, -1), 1.41 long. The lower limit keeps the
  // divisor from 0 where the way turns back, and the result below 4.5.
  return sum * (1 / std::max(0.1f, 1 + dot(before, after)));
}

/// What a line or area thinner than a pixel covers at its middle.
float thinCover(float width) { return width >= 1 ? 1 : 2 * width / (1 + width); }

}  // namespace

// The scale only decides how fine the steps are; the corners stay in the shape's own coordinates.
void ShapeMesh::flatten(const Shape& shape, const Shape::Figure& figure, float scale,
                        std::vector<Point>& corners) {
  corners.clear();
  for (size_t i = figure.first; i < figure.first + figure.count; ++i) {
    const Shape::Node& node = shape.nodes_[i];
    if (node.radii == Point{}) {
      corners.push_back(node.place);
      continue;
    }
    // Steps that stay within a tenth of a pixel of the arc.
    const float radius = std::max(node.radii.x, node.radii.y) * scale, sweep = node.to - node.from;
    // The step shrinks with the root of the radius, which keeps the error the same at every size:
    // a full circle of 100 pixels takes 71 steps. At least one is needed, as the loop divides by
    // the number.
    const int steps =
        std::clamp(int(std::ceil(std::abs(sweep) * std::max(1.3f, std::sqrt(radius) * 1.12f))), 1, 500);
    for (int step = 0; step <= steps; ++step) {
      const float angle = node.from + sweep * float(step) / float(steps);
      corners.push_back(node.place + Point{std::cos(angle) * node.radii.x, std::sin(angle) * node.radii.y});
    }
  }
}

void ShapeMesh::build(const Shape& shape, const Look& look, std::vector<Vertex>& quads) {
  look_ = look;
  // The caller adds the place when it draws, so the quads stay good while the shape moves.
  look_.matrix.tx = look_.matrix.ty = 0;
  quads_ = &quads;
  quads.clear();
  const float scale = look.matrix.scale();
  for (const Shape::Figure& figure : shape.figures_) {
    flatten(shape, figure, scale, local_);
    if (!see(figure)) continue;
    if (figure.closed && !figure.fill.none && seen_.size() > 2) fill(figure);
    // Comes after the fill, to lie on top of it, and because outline() may reverse seen_ without
    // local_.
    if (figure.width > 0 && figure.line.alpha > 0) outline(figure);
  }
}

bool ShapeMesh::see(const Shape::Figure& figure) {
  // Corners that fall on one another have no direction between them.
  const auto apart = [](Point a, Point b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y) > 0.01f; };
  seen_.clear();
  size_t kept = 0;
  for (const Point& corner : local_) {
    const Point place = look_.matrix(corner);
    // Compared with the last corner kept, not the last one read, so that many tiny steps still add
    // up to a new corner.
    if (kept > 0 && !apart(place, seen_.back())) continue;
    seen_.push_back(place);
    local_[kept++] = corner;
  }
  while (figure.closed && kept > 1 && !apart(seen_.front(), seen_.back())) seen_.pop_back(), --kept;
  local_.resize(kept);
  if (kept < 2) return false;
  const auto [left, right] =
      std::minmax_element(local_.begin(), local_.end(), [](Point a, Point b) { return a.x < b.x; });
  const auto [top, bottom] =
      std::minmax_element(local_.begin(), local_.end(), [](Point a, Point b) { return a.y < b.y; });
  // Taken before the matrix is applied, so a gradient turns with its shape.
  area_ = {left->x, top->y, right->x - left->x, bottom->y - top->y};
  return true;
}

void ShapeMesh::fill(const Shape::Figure& figure) {
  const size_t count = seen_.size();
  float area = 0, round = 0;
  for (size_t i = 0; i < count; ++i) {
    const Point a = seen_[i], b = seen_[(i + 1) % count];
    area += cross(a, b) / 2;
    round += (b - a).length();
  }
  const bool clockwise = area > 0;
  // Twice the area over the way round is about the width of a long strip: 100 by 0.4 gives 80 /
  // 200.8, or 0.4. Limiting the inset to half of that keeps the inner edges from passing each
  // other.
  const float thickness = 2 * std::abs(area) / round, inset = std::min(kSeam, thickness / 2);
  const float cover = thinCover(thickness);

  inner_.clear();
  bool hollow = false;
  Ink outer{}, firstOuter{};
  for (size_t i = 0; i < count; ++i) {
    const Point here = seen_[i];
    Point before = sideOf(seen_[(i + count - 1) % count], here), after = sideOf(here, seen_[(i + 1) % count]);
    if (!clockwise) {
      before = before * -1;
      after = after * -1;
    }
    // A bend against the direction of the outline makes it hollow. The small tolerance keeps
    // rounding on straight stretches from counting as one.
    hollow |= cross(before, after) * (clockwise ? 1 : -1) < -1e-4f;
    const Point out = meeting(before, after);
    // last takes the previous outer corner before the next line replaces it.
    const Ink inner{here - out * inset, shade(figure.fill, local_[i], cover)}, last = outer;
    outer = {here + out * kSeam, 0};
    if (i > 0)
      put(inner_.back(), last, outer, inner);
    else
      firstOuter = outer;
    inner_.push_back(inner);
  }
  put(inner_.back(), outer, firstOuter, inner_.front());

  if (hollow && !figure.fan) return clipEars(clockwise);
  // Each quad holds two triangles of the fan. With five corners they are 0 1 2 3 and 0 3 4 4, the
  // repeated corner leaving the second triangle empty.
  for (size_t i = 1; i + 1 < count; i += 2)
    put(inner_[0], inner_[i], inner_[i + 1], inner_[std::min(i + 2, count - 1)]);
}

void ShapeMesh::clipEars(bool clockwise) {
  order_.clear();
  for (uint32_t i = 0; i < inner_.size(); ++i) order_.push_back(i);
  // Positive for a bend that stands out, whichever way the figure goes round.
  const auto turn = [&](Point a, Point b, Point c) { return cross(b - a, c - b) * (clockwise ? 1 : -1); };
  size_t at = 0, tried = 0;
  while (order_.size() > 2) {
    const size_t count = order_.size();
    const Ink &a = inner_[order_[(at + count - 1) % count]], &b = inner_[order_[at % count]],
              &c = inner_[order_[(at + 1) % count]];
    bool ear = turn(a.place, b.place, c.place) >= 0;
    for (size_t i = 0; ear && i < count; ++i) {
      const Point p = inner_[order_[i]].place;
      // Compares places rather than indices, so that another corner on the same spot doesn't spoil
      // the ear.
      if (p == a.place || p == b.place || p == c.place) continue;
      ear = turn(a.place, b.place, p) < 0 || turn(b.place, c.place, p) < 0 || turn(c.place, a.place, p) < 0;
    }
    // Edges that cross each other leave no proper ear: then any will do.
    if (!ear && ++tried <= count) {
      at = (at + 1) % count;
      continue;
    }
    put(a, b, c, c);
    order_.erase(order_.begin() + ptrdiff_t(at % count));
    at = order_.empty() ? 0 : at % order_.size();
    // Taking a corner away can make ears of its neighbours, so all that remain get another try.
    tried = 0;
  }
}

void ShapeMesh::outline(const Shape::Figure& figure) {
  const float width = figure.width * look_.matrix.scale();
  const size_t count = seen_.size();
  float area = 0;
  for (size_t i = 0; i < count; ++i) area += cross(seen_[i], seen_[(i + 1) % count]);
  // A closed figure that has shrunk to two corners is drawn as a line.
  const bool closed = figure.closed && count > 2;
  // Outwards is to the left where one goes round clockwise.
  if (closed && area < 0) std::reverse(seen_.begin(), seen_.end());

  sections_.clear();
  if (closed) {
    for (size_t i = 0; i < count; ++i)
      addSections(seen_[i], sideOf(seen_[(i + count - 1) % count], seen_[i]),
                  sideOf(seen_[i], seen_[(i + 1) % count]));
  } else {
    const auto end = [&](Point place, Point side, Point along, float cover) {
      sections_.push_back({place + along * kSeam, side, side * -1, cover});
    };
    const Point first = sideOf(seen_[0], seen_[1]), last = sideOf(seen_[count - 2], seen_[count - 1]);
    // An end is two sections, half a pixel before and behind it, with cover 0 outside and 1
    // inside, so it fades like the long edges.
    end(seen_[0], first, {first.y, -first.x}, 0);
    end(seen_[0], first, {-first.y, first.x}, 1);
    for (size_t i = 1; i + 1 < count; ++i)
      addSections(seen_[i], sideOf(seen_[i - 1], seen_[i]), sideOf(seen_[i], seen_[i + 1]));
    end(seen_[count - 1], last, {last.y, -last.x}, 1);
    end(seen_[count - 1], last, {-last.y, last.x}, 0);
  }

  const float out = closed ? 0 : width / 2, in = out - width;
  if (width > 1) {
    strip(closed, out + kSeam, 0, out - kSeam, 1, figure.line);
    strip(closed, out - kSeam, 1, in + kSeam, 1, figure.line);
    strip(closed, in + kSeam, 1, in - kSeam, 0, figure.line);
  } else {
    // The cover rises to the middle and falls again over width + 1 pixels. At width 0.5 the peak
    // is 0.67 over 1.5 pixels, which adds up to 0.5, as much as the line should cover.
    strip(closed, out + kSeam, 0, (out + in) / 2, thinCover(width), figure.line);
    strip(closed, (out + in) / 2, thinCover(width), in - kSeam, 0, figure.line);
  }
}

void ShapeMesh::addSections(Point place, Point before, Point after) {
  const Point both = meeting(before, after);
  const float far = both.length();
  // Bends up to 120 degrees pass this limit: a right angle reaches 1.41 and stays pointed.
  if (far <= kSharpest) {
    sections_.push_back({place, both, both * -1, 1});
    return;
  }
  // Round on the outer side of the bend, and not beyond the line itself on the inner one.
  const bool outside = cross(before, after) > 0;
  const Point inner = both * (kSharpest / far);
  // Rounding can take the product just past 1, where acos has no result. The sign turns the side
  // the same way as the bend.
  const float whole = std::acos(std::clamp(dot(before, after), -1.f, 1.f)) * (outside ? 1 : -1);
  constexpr int kSteps = 6;
  for (int step = 0; step <= kSteps; ++step) {
    const float angle = whole * float(step) / kSteps, sine = std::sin(angle), cosine = std::cos(angle);
    const Point side{before.x * cosine - before.y * sine, before.x * sine + before.y * cosine};
    sections_.push_back({place, outside ? side : inner, (outside ? inner : side) * -1, 1});
  }
}

void ShapeMesh::strip(bool closed, float from, float fromCover, float to, float toCover, const Tone& tone) {
  const auto at = [&](const Section& section, float away, float cover) {
    // in already points the other way, so a negative distance is turned positive before it is
    // applied.
    return Ink{section.place + (away > 0 ? section.out * away : section.in * -away),
               shade(tone, cover * section.cover)};
  };
  const size_t count = sections_.size();
  // A closed line also joins its last section to the first; an open one has nothing before section
  // 0.
  for (size_t i = closed ? 0 : 1; i < count; ++i) {
    const Section &a = sections_[(i + count - 1) % count], &b = sections_[i];
    put(at(a, from, fromCover), at(b, from, fromCover), at(b, to, toCover), at(a, to, toCover));
  }
}

uint32_t ShapeMesh::shade(const Tone& tone, float cover) const {
  Look look = look_;
  look.multiply(tone.color);
  look.alpha *= std::clamp(tone.alpha * cover, 0.f, 1.f);
  return look.color();
}

uint32_t ShapeMesh::shade(const Shape::Paint& paint, Point local, float cover) const {
  const float size = paint.across ? area_.width : area_.height;
  const float part = size > 0 ? (paint.across ? local.x - area_.x : local.y - area_.y) / size : 0;
  const uint32_t first = shade(paint.first, cover), last = shade(paint.last, cover);
  if (first == last) return first;
  uint32_t mixed = 0;
  for (int shift = 0; shift < 32; shift += 8) {
    const float from = float(first >> shift & 255), to = float(last >> shift & 255);
    // Each byte is mixed by itself, and 0.5 rounds to the nearest: from 100 to 200, a quarter of
    // the way gives 125.
    mixed |= uint32_t(from + (to - from) * part + 0.5f) << shift;
  }
  return mixed;
}

void ShapeMesh::put(Ink a, Ink b, Ink c, Ink d) {
  for (const Ink& ink : {a, b, c, d}) quads_->push_back({ink.place.x, ink.place.y, 0, 0, ink.color});
}

}  // namespace quennary
