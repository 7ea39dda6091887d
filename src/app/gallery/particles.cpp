/*
 * Fills the page with six cards, each running one effect: five are Particles built from a texture
 * and a ParticleStyle, the sixth is a TailEmitter whose point is led along a closed path. Each
 * effect is built, given its place, started and then handed to the motion clock. Two textures made
 * at the top serve all of them. The last card takes over the fountain's style with a few fields
 * changed, and touches move its emitter.
 */
#include "display/particles.h"

#include "app/gallery/cards.h"
#include "app/gallery/samples.h"
#include "controls/theme.h"
#include "display/tail_emitter.h"

namespace quennary {

void showParticles(PageContext& context) {
  FrameClock& motion = context.engine.motion;
  Cards cards(context, "Particles",
              "Many copies of one texture, drawn in one go. Move the pointer over the last card.", 3, 2);
  const float wide = cards.width, high = cards.height;
  const TexturePtr light = samples::glow(64, kWhite), puff = samples::smoke(64);
  // Hands the particles back, so that a caller can go on moving their emitter, as the last card
  // does.
  const auto start = [&](Container& card, const TexturePtr& texture, const ParticleStyle& style,
                         Point emitter) {
    const auto particles = card.add(make<Particles>(texture, style));
    particles->emitter = emitter;
    particles->start();
    motion.add(particles);
    return particles;
  };

  ParticleStyle engine;
  engine.adds = true;
  engine.most = 120;
  engine.lifespan = {0.7f, 0.2f};
  engine.speed = {150, 20};
  // An angle of 3.1416 is half a turn, so the jet goes left while the ship points right.
  engine.angle = {3.1416f, 0.06f};
  engine.startSize = {26, 4}, engine.endSize = {4, 2};
  engine.startColor = {0xFF7A30, 0.8f}, engine.endColor = {0xFF3A10, 0};
  Container& flight = cards.next("Engine", "style.speed, style.startColor ...");
  start(flight, light, engine, {wide * 0.62f, high / 2});
  const auto ship = flight.add(make<Image>(samples::ship(context.engine.renderer, theme::kFaction1)));
  // The pivot lies near the stern at half the height, and the ship then moves to the emitter's own
  // point, so the jet comes out of its tail.
  ship->alignPivot(0.1f, 0.5f);
  ship->moveTo(wide * 0.62f, high / 2);

  ParticleStyle sparks;
  sparks.adds = true;
  sparks.most = 150;
  sparks.lifespan = {1.2f, 0.5f};
  sparks.speed = {170, 60};
  // A quarter turn back is straight up, because y grows downwards; gravity is positive and pulls
  // down again. At a speed of 170 a spark climbs for about 0.65 seconds and some 55 units before
  // it falls.
  sparks.angle = {-1.5708f, 0.5f};
  sparks.gravity = {0, 260};
  sparks.startSize = {9, 4}, sparks.endSize = {3, 1};
  sparks.startColor = {theme::kGold}, sparks.endColor = {theme::kDanger, 0};
  start(cards.next("Fountain", "style.gravity = {0, 260}"), light, sparks, {wide / 2, high * 0.85f});

  ParticleStyle swirl;
  swirl.adds = true;
  swirl.most = 220;
  swirl.lifespan = {2.2f, 0.6f};
  swirl.circles = true;
  swirl.angle = {0, 3.1416f};
  swirl.circling = {2.6f, 0.5f};
  // The ring is 0.48 of the shorter side away from the middle, so it fits the card whichever way
  // that is longer.
  swirl.startDistance = {std::min(wide, high) * 0.48f, 8}, swirl.endDistance = {4, 2};
  swirl.startSize = {5, 2}, swirl.endSize = {22, 6};
  swirl.startColor = {0x3A86FF, 0}, swirl.endColor = {0xD08CFF, 0.7f};
  start(cards.next("Vortex", "style.circles = true"), light, swirl, {wide / 2, high / 2});

  ParticleStyle fumes;
  // Unlike the others this style leaves `adds` alone, as smoke should cover what is behind it and
  // not brighten it.
  fumes.most = 60;
  fumes.lifespan = {2.4f, 0.6f};
  fumes.speed = {55, 12};
  fumes.angle = {-1.3f, 0.25f};
  fumes.startTurn = {0, 3.1f}, fumes.endTurn = {0, 4.5f};
  fumes.startSize = {16, 4}, fumes.endSize = {90, 20};
  fumes.startColor = {0xFFB070, 0.8f}, fumes.endColor = {0x303848, 0};
  start(cards.next("Smoke", "matter, not light"), puff, fumes, {wide * 0.4f, high * 0.9f});

  Container& orbit = cards.next("Tail", "tail->point = shot");
  const auto tail = orbit.add(make<TailEmitter>(light, 160.f, 200));
  tail->blend = Blend::add;
  tail->startColor = theme::kFaction2;
  tail->startScale = {0.5f, 0.5f}, tail->growing = {-0.3f, -0.2f}, tail->fading = {0.7f, 0.9f};
  tail->point = {wide * 0.1f, high * 0.5f};
  tail->start();
  motion.add(tail);
  // The last point is the one the tail starts from, so the path closes and repeating it shows no
  // jump.
  const std::vector<Point> eight = {{wide * 0.3f, high * 0.1f}, {wide * 0.7f, high * 0.9f},
                                    {wide * 0.9f, high * 0.5f}, {wide * 0.7f, high * 0.1f},
                                    {wide * 0.3f, high * 0.9f}, {wide * 0.1f, high * 0.5f}};
  motion.tween(context.scope, 2.4).along(tail->point, eight).ease(Ease::linear).repeat(0);

  Container& hand = cards.next("Under the pointer", "particles->emitter = touch");
  // With an alpha of 0 the quad can't be seen, but it gives touches something to hit all over the
  // card.
  hand.add(make<Quad>(wide, high, 0, 0.f));
  sparks.angle = {0, 3.1416f}, sparks.speed = {60, 40}, sparks.gravity = {0, 60};
  sparks.startColor = {theme::kAccent}, sparks.endColor = {0x3A86FF, 0};
  const auto trail = start(hand, light, sparks, {wide / 2, high / 2});
  hand.onTouch(context.scope, [&hand, trail](TouchEvent& event) {
    // When the pointer has left, the emitter stays at its last point. Otherwise the place is
    // turned from stage coordinates into those of the card, in which the emitter is set.
    if (!event.left) trail->emitter = hand.fromStage(event.changed.place);
  });
}

}  // namespace quennary
