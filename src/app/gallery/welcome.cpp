#include <numbers>

#include "app/gallery/gallery.h"
#include "app/gallery/samples.h"
#include "controls/theme.h"
#include "display/particles.h"

namespace quennary {
namespace {

ParticleStyle exhaust() {
  ParticleStyle style;
  style.most = 90;
  style.adds = true;
  style.lifespan = {0.5f, 0.2f};
  style.placeSpread = {0, 5};
  style.startSize = {26, 8};
  style.endSize = {4, 0};
  style.angle = {std::numbers::pi_v<float>, 0.08f};
  style.speed = {260, 60};
  style.startColor = {0x9FE8FF, 0.9f};
  style.endColor = {0x3A5CFF, 0};
  return style;
}

}  // namespace

void showWelcome(PageContext& context) {
  FrameClock& motion = context.engine.motion;
  // Two skies that pass at different speeds, and somebody who flies through them.
  const auto view = context.area.add(make<Container>());
  view->setMask(Rect{0, 0, context.width, context.height});
  const TexturePtr sky = samples::stars(256);
  for (const float scale : {1.f, 2.2f}) {
    const auto stars = view->add(make<Image>(sky));
    stars->setScale(scale);
    stars->setTiles();
    stars->setSize(context.width, context.height);
    stars->alpha = scale > 1 ? 0.5f : 1;
    motion.tween(context.scope, 24 / scale)
        .change(0, -256, [=](double at) { stars->setTileOffset(float(at), 0); })
        .ease(Ease::linear)
        .repeat(0);
  }
  const auto flying = view->add(make<Container>());
  flying->setScale(1.6f);
  const auto flame = flying->add(make<Particles>(samples::glow(64, kWhite), exhaust()));
  flame->emitter = {-38, 0};
  flame->start();
  motion.add(flame);
  flying->add(make<Image>(samples::ship(context.engine.renderer, theme::kFaction2)))->centrePivot();
  flying->moveTo(context.width * 0.62f, context.height * 0.62f);
  motion.tween(context.scope, flying, 3.5).to("y", context.height * 0.68f).ease(Ease::sineInOut).yoyo();

  const float wide = std::min(context.width - 80, 620.f);
  context.area.add(make<TextField>(wide, 60, "Quennary", theme::heading(44)))->moveTo(40, 40);
  TextStyle style = theme::text(20, theme::kQuiet);
  style.leading = 6;
  context.area
      .add(make<TextField>(wide, 0,
                           "Every page shows one thing the engine can do, made with the calls that a feature "
                           "of the game would use. Choose one on the left, or with the up and down keys.",
                           style))
      ->moveTo(40, 110);
}

}  // namespace quennary
