/*
 * Shows six uses of masks on a grid of three by two cards. Four of the cards start from the same
 * scene, a ship before drifting stars, and differ in the shape that limits it; the other two mask
 * a bar and a glow. What moves is a plain tween, either of the mask or of what lies behind it, and
 * the tweens are bound to the page's scope.
 */
#include <numbers>

#include "app/gallery/cards.h"
#include "app/gallery/samples.h"
#include "controls/theme.h"
#include "display/particles.h"

namespace quennary {

void showMasks(PageContext& context) {
  FrameClock& motion = context.engine.motion;
  Cards cards(context, "Masks",
              "What lies outside is neither seen nor touched. Masks are objects, so they can move.", 3, 2);
  const float wide = cards.width, high = cards.height;
  const TexturePtr sky = samples::stars(256), ship = samples::ship(context.engine.renderer, theme::kFaction2);
  // Something to look at through a mask: a ship before stars that drift by.
  const auto scene = [&](Container& card) {
    const auto view = card.add(make<Container>());
    const auto stars = view->add(make<Image>(sky));
    stars->setTiles();
    stars->setSize(wide, high);
    // Drifts by 256, the number the star picture was made with, so the end of a round looks like
    // its beginning. Another size needs the same change here.
    motion.tween(context.scope, 12)
        .change(0, -256, [=](double at) { stars->setTileOffset(float(at), 0); })
        .ease(Ease::linear)
        .repeat(0);
    const auto hull = view->add(make<Image>(ship));
    hull->centrePivot();
    hull->setScale(1.3f);
    hull->moveTo(wide / 2, high / 2);
    return view;
  };

  Container& filling = cards.next("Progress", "bar->setMask(rectangle)");
  const auto bar = filling.add(make<Shape>()), trough = bar;
  trough->fill(0x000000, 0.6f)
      .outline(1, theme::kLine)
      .rect({0, high / 2 - 14, wide, 28}, Corners::cut(0, 0, 10, 0));
  const auto fill = filling.add(make<Shape>());
  // Drawn once at its full width, 3 inside the trough on each side. The mask uncovers it, so the
  // cut corner isn't squeezed while the bar is short.
  fill->fillAcross({theme::kAccent, 0.6f}, {0xB8E8FF})
      .rect({3, high / 2 - 11, wide - 6, 22}, Corners::cut(0, 0, 8, 0));
  // Has no width at first, so the bar begins empty.
  const auto shown = make<Quad>(0.f, high);
  fill->setMask(shown);
  motion.tween(context.scope, shown, 2.4).to("width", wide).ease(Ease::quadInOut).repeat(0, 0.6);

  const auto porthole = scene(cards.next("Any shape", "setMask(shape)"));
  // Drawn around its own origin, so moveTo puts its centre in the middle of the card.
  const auto disc = make<Shape>();
  disc->circle({}, high * 0.42f);
  disc->moveTo(wide / 2, high / 2);
  porthole->setMask(disc);

  const auto turning = scene(cards.next("In motion", "a tween of the mask"));
  const auto blades = make<Shape>();
  // Five blades of 0.8 radians, one every 0.4 pi or about 1.257: the second runs from 1.257 to
  // 2.057. That leaves gaps of about 0.457 between them.
  for (int i = 0; i < 5; ++i)
    blades->sector({}, wide, float(i) * std::numbers::pi_v<float> * 0.4f,
                   float(i) * std::numbers::pi_v<float> * 0.4f + 0.8f);
  blades->moveTo(wide / 2, high / 2);
  turning->setMask(blades);
  motion.tween(context.scope, blades, 9)
      .to("rotation", 2 * std::numbers::pi_v<float>)
      .ease(Ease::linear)
      .repeat(0);

  const auto outer = scene(cards.next("One inside another", "each limits what it holds"));
  const auto window = make<Shape>();
  window->rect({10, 10, wide - 20, high - 20}, Corners::cut(40, 0, 40, 0));
  outer->setMask(window);
  // Covers the whole card but shows only where both masks let it. The beam starts at 0.3 of the
  // height and reaches 0.45, so when it points up, the outer window cuts it off.
  const auto radar = outer->add(make<Quad>(wide, high, theme::kFaction2, 0.45f));
  const auto beam = make<Shape>();
  beam->sector({}, high * 0.45f, 0, 1);
  beam->moveTo(wide * 0.25f, high * 0.3f);
  radar->setMask(beam);
  motion.tween(context.scope, beam, 3)
      .to("rotation", 2 * std::numbers::pi_v<float>)
      .ease(Ease::linear)
      .repeat(0);

  const auto opening = scene(cards.next("Opening", "from(\"scale\", 0)"));
  const auto iris = make<Shape>();
  // A regular hexagon around the origin with corners 200 away; 173 is 200 times the cosine of 30
  // degrees, rounded.
  iris->polygon({{0, -200}, {173, -100}, {173, 100}, {0, 200}, {-173, 100}, {-173, -100}});
  iris->moveTo(wide / 2, high / 2);
  opening->setMask(iris);
  motion.tween(context.scope, iris, 1.6)
      .from("scale", 0)
      .to("scale", 1)
      .from("rotation", -1)
      .ease(Ease::quadInOut)
      .yoyo();

  Container& letters = cards.next("Letters", "setMask(text)");
  // The dim word that stays in sight. The white one below must have the same text, size and place,
  // or the light would miss the letters.
  letters.add(make<TextField>(wide, 80.f, "QX-7", theme::heading(72, theme::kRaised, Align::centre)))->y =
      high / 2 - 46;
  const auto light = letters.add(make<Container>());
  const auto glow = light->add(make<Image>(samples::glow(160, theme::kGold)));
  glow->centrePivot();
  glow->y = high / 2;
  const auto word = make<TextField>(wide, 80.f, "QX-7", theme::heading(72, kWhite, Align::centre));
  word->y = high / 2 - 46;
  // The mask is on the container and not on the glow, so the letters stay where they are while the
  // glow passes behind them.
  light->setMask(word);
  motion.tween(context.scope, glow, 2.2)
      .from("x", -60)
      .to("x", wide + 60)
      .ease(Ease::sineInOut)
      .repeat(0, 0.3);
}

}  // namespace quennary
