/*
 * Draws each easing curve on a card of its own and lets a dot run along it, with a second dot
 * beside the plot that makes the same climb without moving sideways. Two more cards show a path
 * through points and a pulse that goes back and forth. The tweens run on the engine's motion clock
 * and are bound to the page's scope.
 */
#include "app/gallery/cards.h"
#include "controls/theme.h"

namespace quennary {
namespace {

struct Named {
  const char* name;
  Curve curve;
};
// These 22 and the two cards at the end fill the grid of 6 by 4, so another curve needs a larger
// grid.
constexpr Named kCurves[] = {{"linear", Ease::linear},
                             {"quadIn", Ease::quadIn},
                             {"quadOut", Ease::quadOut},
                             {"quadInOut", Ease::quadInOut},
                             {"cubicIn", Ease::cubicIn},
                             {"cubicOut", Ease::cubicOut},
                             {"cubicInOut", Ease::cubicInOut},
                             {"quintIn", Ease::quintIn},
                             {"quintOut", Ease::quintOut},
                             {"quintInOut", Ease::quintInOut},
                             {"sineIn", Ease::sineIn},
                             {"sineOut", Ease::sineOut},
                             {"sineInOut", Ease::sineInOut},
                             {"backIn", Ease::backIn},
                             {"backOut", Ease::backOut},
                             {"backInOut", Ease::backInOut},
                             {"elasticIn", Ease::elasticIn},
                             {"elasticOut", Ease::elasticOut},
                             {"elasticInOut", Ease::elasticInOut},
                             {"bounceIn", Ease::bounceIn},
                             {"bounceOut", Ease::bounceOut},
                             {"bounceInOut", Ease::bounceInOut}};

// The halo, twice as wide and a quarter opaque, is drawn first so that the solid disc lies on it.
// Both are around the origin, so moveTo sets the centre.
std::shared_ptr<Shape> dot(Container& on, float radius, Rgb color) {
  const auto made = on.add(make<Shape>());
  made->fill(color, 0.25f).circle({}, radius * 2).fill(color).circle({}, radius);
  return made;
}

}  // namespace

void showMotion(PageContext& context) {
  FrameClock& motion = context.engine.motion;
  Cards cards(context, "Motion",
              "One number goes from one value to another. The curve says how it spends the time.", 6, 4);
  // The 14 taken off hold the riser: centred at wide + 9 with a radius of 4, its disc ends at wide
  // + 13, just inside the card. A height of 100 puts the plot between 20 and 82, which leaves room
  // for curves that overshoot.
  const float wide = cards.width - 14, high = cards.height * 0.62f, top = cards.height * 0.2f;
  for (const auto& [name, curve] : kCurves) {
    Container& card = cards.next(name);
    const auto plot = card.add(make<Shape>());
    plot->outline(1, theme::kRaised).line({0, top}, {wide, top}).line({0, top + high}, {wide, top + high});
    std::vector<Point> points;
    // Goes up to 60 inclusive, or the line would stop short of its end. As y grows downwards, the
    // value is turned over: 0 lies on the bottom line, 1 on the top one, and more than 1 above it.
    for (int i = 0; i <= 60; ++i)
      points.push_back({wide * float(i) / 60, top + high * (1 - float(curve(i / 60.0)))});
    plot->outline(2, theme::kAccent, 0.55f).lines(points);

    // Across at an even pace, upwards along the curve: so it runs on the line.
    const auto runner = dot(card, 3, theme::kText), riser = dot(card, 4, theme::kGold);
    runner->moveTo(0, top + high);
    riser->moveTo(wide + 9, top + high);
    // Two tweens share the runner, one for x and one for y. Length and pause must be equal in
    // both, or the dot would leave the drawn line.
    motion.tween(context.scope, runner, 1.6).to("x", wide).ease(Ease::linear).repeat(0, 0.6);
    motion.tween(context.scope, runner, 1.6).to("y", top).ease(curve).repeat(0, 0.6);
    motion.tween(context.scope, riser, 1.6).to("y", top).ease(curve).repeat(0, 0.6);
  }

  Container& path = cards.next("along(points)", "at an even pace");
  const std::vector<Point> points = {{wide * 0.3f, top},
                                     {wide * 0.5f, top + high},
                                     {wide, top + high * 0.3f},
                                     {wide * 0.6f, top + high * 0.4f},
                                     {0, top + high}};
  const auto marks = path.add(make<Shape>());
  for (const Point& point : points) marks->noFill().outline(1, theme::kLine).circle(point, 3);
  const auto flyer = dot(path, 4, theme::kFaction2);
  // Starts where the last point lies, so the way is closed and a new round begins without a jump.
  flyer->moveTo(0, top + high);
  motion.tween(context.scope, flyer, 4).along(points).ease(Ease::sineInOut).repeat(0);

  Container& pulse = cards.next("yoyo()", "from 0.5 to 1 and back");
  const auto heart = dot(pulse, 12, theme::kDanger);
  heart->moveTo(cards.width / 2, cards.height / 2);
  // For alpha just the start is given, so it rises from 0.4 to the value the dot already has.
  motion.tween(context.scope, heart, 0.6)
      .from("scale", 0.5)
      .to("scale", 1)
      .from("alpha", 0.4)
      .ease(Ease::sineInOut)
      .yoyo();
}

}  // namespace quennary
