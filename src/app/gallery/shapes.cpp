/*
 * Fills nine cards with drawings made by chained calls on Shape. A fill or outline that is set
 * holds for the figures after it, so the order of calls decides both the look and what covers
 * what. Still pictures are drawn once; the clocks, arcs and bars are cleared and drawn again by
 * tweens on the motion clock, while the arrow is drawn once and only turned.
 */
#include "display/shape.h"

#include <numbers>

#include "app/gallery/cards.h"
#include "controls/theme.h"

namespace quennary {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;

/// A slot of the weapon bar that cools down.
void showClock(PageContext& context, Container& slots, Point place, float size, double seconds) {
  Container& card = *slots.add(make<Container>());
  card.moveTo(place.x, place.y);
  const auto slot = card.add(make<Shape>());
  slot->fillDown({theme::kRaised}, {theme::kPanel})
      .outline(1, theme::kLine)
      .rect({0, 0, size, size}, Corners::round(6));
  // The frame's outline would carry over to the arrow, so it is switched off first.
  slot->noOutline()
      .fill(theme::kAccent)
      .polygon({{size * 0.25f, size * 0.42f}, {size * 0.8f, size * 0.5f}, {size * 0.25f, size * 0.58f}});
  const auto shade = card.add(make<Shape>());
  // One unit smaller on each side than the slot, so the shade stays off the slot's outline.
  shade->setMask(Rect{1, 1, size - 2, size - 2});
  const auto left =
      card.add(make<TextField>(size, size, "", theme::heading(size * 0.34f, theme::kText, Align::centre)));
  left->y = size * 0.28f;
  // Runs from 1 down to 0, the part of the time that is left. The function below captures copies,
  // since it goes on being called after showClock has returned.
  context.engine.motion.tween(context.scope, seconds)
      .change(1, 0,
              [=](double part) {
                // Without clear() the half-clear shades would pile up from frame to frame and turn
                // black.
                shade->clear().fill(0x000000, 0.65f).clock({0, 0, size, size}, float(part));
                // Cuts off the fraction and adds one, so the last second reads 1 and not 0: 0.4
                // seconds left show 1, and 3.2 show 4.
                left->setText(std::to_string(int(part * seconds) + 1));
              })
      .ease(Ease::linear)
      .repeat(0);
}

}  // namespace

void showShapes(PageContext& context) {
  FrameClock& motion = context.engine.motion;
  Cards cards(context, "Shapes", "Drawn from numbers, with smooth edges at every scale.", 3, 3);
  const float wide = cards.width, high = cards.height;

  cards.next("Corners, colours, outline", "fillDown(...).outline(1).rect(area, Corners::cut(18, 0, 18, 0))")
      .add(make<Shape>())
      ->fillDown({0x24384F}, {0x0A111C})
      .outline(1, theme::kLine)
      .rect({0, 8, wide * 0.47f, high - 16}, Corners::cut(18, 0, 18, 0))
      .fillAcross({theme::kFaction1, 0.9f}, {theme::kFaction1, 0.1f})
      .outline(2, theme::kFaction1)
      .rect({wide * 0.53f, 8, wide * 0.47f, high - 16}, Corners::round(16));

  Container& clocks = cards.next("Clock", "clear().fill(0, 0.65f).clock(slot, part)");
  // Two gaps of 10 are taken off before dividing by three. A width of 320 gives slots of 100 at 0,
  // 110 and 220, and the last ends right at the edge.
  const float slot = (wide - 20) / 3;
  for (int i = 0; i < 3; ++i)
    showClock(context, clocks, {float(i) * (slot + 10), (high - slot) / 2}, slot, 4 + i * 2.5);

  const auto rings = cards.next("Arcs", "arc(centre, radius, from, to)").add(make<Shape>());
  motion.tween(context.scope, rings, 3)
      .change(0, 1,
              [=](double part) {
                const Point centre{wide / 2, high / 2};
                rings->clear().noFill();
                for (int i = 0; i < 4; ++i) {
                  // Each ring is 11 smaller than the one before, so the card has to be more than
                  // 82 high for the fourth to keep a radius above 0. Odd rings turn the other way.
                  // One cycle is a whole turn, so the repeat shows no jump.
                  const float radius = high / 2 - 8 - float(i) * 11,
                              turn = float(part) * 2 * kPi * (i % 2 ? -1.f : 1.f);
                  const Rgb colors[] = {theme::kAccent, theme::kGold, theme::kFaction2, theme::kDanger};
                  // The arc is 6 wide, so a radius 3 larger puts this thin circle on its outer
                  // edge.
                  rings->outline(1, theme::kRaised).circle(centre, radius + 3);
                  rings->outline(6, colors[i]).arc(centre, radius, turn, turn + 1.2f + float(i) * 0.9f);
                }
              })
      .ease(Ease::linear)
      .repeat(0);

  const auto chart = cards.next("Lines", "outline(2, colour).lines(points)").add(make<Shape>());
  // The two waves together swing by at most 0.4 around 0.55, so the curve stays between 0.15 and
  // 0.95 of the card's height.
  std::vector<Point> points, below;
  for (int i = 0; i <= 14; ++i)
    points.push_back({wide * float(i) / 14, high * (0.55f - 0.25f * std::sin(float(i) * 0.8f) -
                                                    0.15f * std::sin(float(i) * 2.1f))});
  below = points;
  // Closes the copy through the two lower corners, which makes an area to fill. `points` stays
  // open, or the line would run around the bottom as well.
  below.push_back({wide, high}), below.push_back({0, high});
  for (int i = 0; i < 5; ++i)
    chart->outline(1, theme::kRaised).line({0, high * float(i) / 4}, {wide, high * float(i) / 4});
  chart->noOutline().fillDown({theme::kAccent, 0.4f}, {theme::kAccent, 0}).polygon(below);
  chart->outline(2, theme::kAccent).lines(points);
  // Drawn last and filled with the panel's color, so that the line doesn't show through the dots.
  for (const Point& point : points) chart->fill(theme::kPanel).outline(1.5f, theme::kText).circle(point, 3);

  Container& sizes = cards.next("Sharp at every size", "setScale(...)");
  float x = 4;
  // Each badge is drawn in the same 48 units and only its scale differs. The next one starts 10
  // behind the scaled width: from 4 to 30.8, 69.6 and 127.6.
  for (const float scale : {0.35f, 0.6f, 1.f, 1.7f}) {
    const auto badge = sizes.add(make<Shape>());
    std::vector<Point> star;
    for (int i = 0; i < 10; ++i) {
      // Ten corners, a tenth of a turn apart, lie on radius 21 and 9 by turns, which makes five
      // points. The quarter turn taken off puts the first one at the top.
      const float angle = float(i) * kPi / 5 - kPi / 2, radius = i % 2 ? 9.f : 21.f;
      star.push_back({24 + std::cos(angle) * radius, 24 + std::sin(angle) * radius});
    }
    badge->fill(theme::kPanel)
        .outline(2, theme::kGold)
        .circle({24, 24}, 24)
        .noOutline()
        .fill(theme::kGold)
        .polygon(star);
    badge->setScale(scale);
    badge->moveTo(x, (high - 48 * scale) / 2);
    x += 48 * scale + 10;
  }

  const auto pie = cards.next("Slices", "sector(centre, radius, from, to)").add(make<Shape>());
  // Starts at the top, a quarter turn before angle 0, and goes on clockwise because y grows
  // downwards.
  float from = -kPi / 2;
  // The parts have to add up to 1, as they do here; less would leave a gap in the circle, and more
  // would overlap.
  const struct {
    float part;
    Rgb color;
  } parts[] = {
      {0.42f, theme::kFaction2}, {0.27f, theme::kAccent}, {0.19f, theme::kGold}, {0.12f, theme::kDanger}};
  for (const auto& [part, color] : parts) {
    const float to = from + part * 2 * kPi, middle = (from + to) / 2;
    // Each slice is pushed out by 4 along its own middle, which opens the gaps between them. The
    // radius is 8 less than half the height, so 4 remain free at the edge.
    pie->fill(color, 0.85f)
        .sector({wide / 2 + std::cos(middle) * 4, high / 2 + std::sin(middle) * 4}, high / 2 - 8, from, to);
    from = to;
  }

  const auto bars = cards.next("Bars", "a new rectangle each frame").add(make<Shape>());
  motion.tween(context.scope, bars, 2.5)
      .change(
          0, 1,
          [=](double part) {
            bars->clear();
            for (int i = 0; i < 4; ++i) {
              const Rgb colors[] = {theme::kSuccess, theme::kAccent, theme::kWarning, theme::kDanger};
              // Each bar starts an eighth of the run after the one above it. The first is full at
              // a part of 0.625 and the fourth exactly at 1. The lower limit of 0.02 leaves a
              // sliver to be seen before a bar's turn has come.
              const float y = 8 + float(i) * (high - 8) / 4,
                          filled = (wide - 4) * float(std::clamp(part * 1.6 - i * 0.2, 0.02, 1.0));
              bars->fill(0x000000, 0.6f).outline(1, theme::kRaised).rect({0, y, wide, 16}, Corners::round(8));
              bars->noOutline()
                  .fillDown({colors[i]}, {colors[i], 0.55f})
                  .rect({2, y + 2, filled, 12}, Corners::round(6));
            }
          })
      .ease(Ease::sineInOut)
      .yoyo();

  const auto arrow = cards.next("Any outline", "polygon(corners)").add(make<Shape>());
  // The corners lie around 0, 0, so the arrow turns about its own middle once it has been moved to
  // the centre of the card.
  arrow->fillAcross({theme::kFaction1}, {theme::kGold})
      .outline(2, theme::kText)
      .polygon({{-60, -12}, {10, -12}, {10, -34}, {60, 0}, {10, 34}, {10, 12}, {-60, 12}, {-44, 0}});
  arrow->moveTo(wide / 2, high / 2);
  motion.tween(context.scope, arrow, 6).to("rotation", 2 * kPi).ease(Ease::linear).repeat(0);

  const auto lines = cards.next("Thin and thick", "from 0.25 to 8 units").add(make<Shape>());
  int row = 0;
  for (const float width : {0.25f, 0.5f, 1.f, 2.f, 4.f, 8.f}) {
    // Rounding down and adding a half sets the middle of a line on the middle of a pixel row, so
    // at scale 1 the line of width 1 fills one row and doesn't blur over two. With a height of 126
    // the lines lie at 10.5, 30.5 and so on up to 110.5.
    const float y = std::floor(10 + float(row++) * (high - 16) / 5.5f) + 0.5f;
    // Draws each width twice, once level and once slightly slanted, as smooth edges show only on a
    // slant.
    lines->outline(width, theme::kText)
        .line({0, y}, {wide * 0.45f, y})
        .line({wide * 0.52f, y + 5}, {wide, y - 5});
  }
}

}  // namespace quennary
