/*
 * Builds the gallery page that shows blend modes, colour changes, shadows and group fading side by
 * side. Each example asks Cards for the next free card and puts an image on it, and the order of
 * the calls is the order on the page. The examples fill the grid of five by three exactly; one
 * more would land below the page unless the grid grows. The ships share one texture, since the
 * effects are set on the images.
 */
#include "app/gallery/cards.h"
#include "app/gallery/samples.h"
#include "controls/theme.h"

namespace quennary {

void showBlending(PageContext& context) {
  FrameClock& motion = context.engine.motion;
  Cards cards(context, "Colour and light",
              "How an object meets what lies below, and what becomes of its colours.", 5, 3);
  const float wide = cards.width, high = cards.height;
  const Point middle{wide / 2, high / 2};
  const TexturePtr glow = samples::glow(128, 0x3A86FF),
                   ship = samples::ship(context.engine.renderer, theme::kFaction1);
  // Centres an image on `place`, a point within the card. Only the ship is enlarged, which is told
  // by comparing the texture pointers.
  const auto put = [&](Container& card, const TexturePtr& texture, Point place) {
    const auto image = card.add(make<Image>(texture));
    image->centrePivot();
    image->moveTo(place.x, place.y);
    if (texture == ship) image->setScale(1.4f);
    return image;
  };

  // A light that goes to and fro before stripes of all brightnesses.
  const struct {
    const char* name;
    const char* call;
    Blend blend;
  } blends[] = {{"normal", "as paint", Blend::normal},
                {"add", "blend = Blend::add", Blend::add},
                {"screen", "blend = Blend::screen", Blend::screen},
                {"none", "blend = Blend::none", Blend::none}};
  for (const auto& [name, call, blend] : blends) {
    Container& card = *cards.next(name, call).add(make<Container>());
    // Clips the light to the band that the stripes cover, from a tenth to nine tenths of the
    // height, so that it doesn't spill over the card.
    card.setMask(Rect{0, high * 0.1f, wide, high * 0.8f});
    const Rgb stripes[] = {0x000000, 0x402010, 0x804020, 0xC07040, 0xFFD9A0};
    for (int i = 0; i < 5; ++i)
      card.add(make<Quad>(wide / 5, high * 0.8f, stripes[i]))->moveTo(float(i) * wide / 5, high * 0.1f);
    // The light starts at a fifth of the width and the tween takes it to four fifths: on a card
    // 200 wide, from 40 to 160 and back.
    const auto light = put(card, glow, {wide * 0.2f, middle.y});
    light->blend = blend;
    // Shrinks the light on low cards: a height of 70 halves it, while 140 or more leaves it at
    // full size.
    light->setScale(std::min(1.f, high / 140));
    motion.tween(context.scope, light, 2.5).to("x", wide * 0.8f).ease(Ease::sineInOut).yoyo();
  }

  const auto lit = put(cards.next("brightness", "tween: 4 to 1"), ship, middle);
  motion.tween(context.scope, lit, 0.7).from("brightness", 4).to("brightness", 1).repeat(0, 0.8);
  const auto tinted = put(cards.next("tint", "tint = 0x7CE38B"), ship, middle);
  tinted->tint = theme::kSuccess;
  const auto grey = put(cards.next("colour matrix", "saturation(-1)"), ship, middle);
  grey->setColorMatrix(ColorMatrix::saturation(-1));
  const auto strange = put(cards.next("colour matrix", "inverted()"), ship, middle);
  strange->setColorMatrix(ColorMatrix::inverted());

  const auto flat = put(cards.next("colour matrix", "tint(colour, 0.8f)"), ship, middle);
  flat->setColorMatrix(ColorMatrix::tint(theme::kAccent, 0.8f));
  const auto bright = put(cards.next("colour matrix", "brightness(0.3f)"), ship, middle);
  bright->setColorMatrix(ColorMatrix::brightness(0.3f));
  // Shadows want something to fall on.
  const auto ground = [&](Container& card) -> Container& {
    card.add(make<Shape>())
        ->fillDown({0x6A86A4}, {0x3A5068})
        .rect({0, high * 0.1f, wide, high * 0.8f}, Corners::round(8));
    return card;
  };
  put(ground(cards.next("shadow", "setShadow({.distance = 8})")), ship, middle)
      ->setShadow(DisplayObject::Shadow{.distance = 8});
  put(ground(cards.next("soft shadow", ".distance = 10, .blur = 5")), ship, middle)
      ->setShadow(DisplayObject::Shadow{.distance = 10, .blur = 5});
  // Without a distance the shadow lies right behind the ship, so only its blurred edge shows
  // around it. It needs no ground, being a light colour on the panel.
  put(cards.next("glow", ".color, .distance = 0, .blur = 6"), ship, middle)
      ->setShadow(DisplayObject::Shadow{.distance = 0, .color = theme::kAccent, .alpha = 0.95f, .blur = 6});

  // Two ships that overlap, half transparent.
  for (const bool whole : {false, true}) {
    const auto pair =
        ground(whole ? cards.next("group, whole", "setFadesWhole(true)") : cards.next("group", "alpha"))
            .add(make<Container>());
    // On a card 200 wide and 100 high the ships lie 14 and 10 off the middle, in opposite
    // directions, so they overlap.
    put(*pair, ship, middle - Point{wide * 0.07f, high * 0.1f});
    put(*pair, ship, middle + Point{wide * 0.07f, high * 0.1f});
    // The pivot and the position are the same point, so the pair shrinks about the card's middle
    // and not towards its corner.
    pair->pivotX = middle.x, pair->pivotY = middle.y;
    pair->moveTo(middle.x, middle.y);
    pair->setScale(0.75f);
    // The two cards differ in this alone; look at the overlap of the ships while they fade.
    pair->setFadesWhole(whole);
    motion.tween(context.scope, pair, 1.6).from("alpha", 0).to("alpha", 1).ease(Ease::linear).yoyo();
  }
}

}  // namespace quennary
