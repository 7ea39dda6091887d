#include <gtest/gtest.h>

#include "display/engine.h"
#include "display/frame_clip.h"
#include "display/particles.h"
#include "display/shape.h"
#include "display/tail_emitter.h"
#include "display/text.h"
#include "tests/display/allocations.h"

namespace quennary {
namespace {

TEST(SteadyFrame, AllocatesNothing) {
  Engine engine({.width = 300, .height = 200, .headless = true});
  engine.setFrameTime(1 / 60.0);
  Container& scene = *engine.stage->scene();
  Scope scope;
  std::vector<TexturePtr> textures;
  for (int i = 1; i < 6; ++i) {
    Picture made(i * 4, i * 4);
    std::fill(made.pixels.begin(), made.pixels.end(), uint8_t(i * 50));
    textures.push_back(Texture::whole(std::move(made)));
  }
  ParticleStyle sparks;
  sparks.most = 200;
  sparks.speed = {100, 50};
  sparks.angle = {0, 3};
  sparks.lifespan = {0.5f, 0.4f};

  const auto clip = scene.add(make<FrameClip>(textures, 24));
  const auto particles = scene.add(make<Particles>(textures[0], sparks));
  const auto tail = scene.add(make<TailEmitter>(textures[1]));
  for (const std::shared_ptr<Animated>& each : {std::shared_ptr<Animated>(clip), {particles}, {tail}})
    engine.motion.add(each);
  clip->atFrame(scope, 2, [] {});
  particles->start();
  tail->start();
  const auto clock = scene.add(make<Shape>());
  const auto panel = scene.add(make<Shape>());
  panel->fillDown({0x13202F}, {0x0A111C}).outline(1).rect({0, 0, 90, 60}, Corners::round(9));
  const auto group = scene.add(make<Container>());
  const auto image = group->add(make<Image>(textures[4]));
  image->setShadow(DisplayObject::Shadow{.blur = 2});
  group->setColorMatrix(ColorMatrix::saturation(-1));
  group->setMask(make<Image>(textures[3]));
  scene.add(make<TextField>(100.f, 20.f, "Steady"));

  double share = 0;
  engine.motion.tween(scope, image, 0.4).to("x", 50).to("width", 40).yoyo().each([&] {
    tail->point = {image->x, 9};
  });
  engine.motion.tween(scope, panel, 0.7).to("scale", 2).to("alpha", 0.5).yoyo();
  engine.motion.tween(scope, group, 2).along({{50, 20}, {0, 80}, {99, 99}}).repeat(0);
  engine.motion.tween(scope, 1).to(share, 1).repeat(0);
  group->onFrame(scope, [&](double) { clock->clear().fill(0, 0.7f).clock({0, 0, 60, 60}, float(share)); });

  const auto run = [&](int frames) {
    while (frames-- > 0) engine.step();
  };
  run(300);
  const auto count = particles->count();
  EXPECT_EQ(allocationsIn([&] { run(120); }), 0u) << "in 120 frames";
  EXPECT_GT(allocationsIn([&] { engine.motion.after(scope, 1, [] {}); }), 0u)
      << "or the count would mean nothing";
  EXPECT_GT(count, 50u);
  EXPECT_GT(tail->count(), 10u);
}

}  // namespace
}  // namespace quennary
