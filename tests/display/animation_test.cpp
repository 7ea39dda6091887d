/*
 * Steps frame clips, particles and tail emitters by hand with advance(), in seconds, so that each
 * expected frame, count and end follows from arithmetic and not from a real clock. The fixture
 * opens a headless window before textures are made, and its scope ties the listeners to the test.
 * Ends are counted through the "complete" event.
 */
#include <gtest/gtest.h>

#include "base/log.h"
#include "display/frame_clip.h"
#include "display/particles.h"
#include "display/tail_emitter.h"
#include "platform/window.h"

namespace quennary {
namespace {

class Animations : public testing::Test {
 protected:
  // Picture i is i + 1 wide, so width() tells which one is shown.
  FrameClip::Frames frames(int count) {
    FrameClip::Frames made;
    for (int i = 0; i < count; ++i) made.push_back(Texture::whole(Picture(i + 1, 4)));
    return made;
  }
  template <class Kind>
  int endsOf(const std::shared_ptr<Kind>& object, int& ends) {
    // The handler keeps a reference to the caller's counter, which must therefore outlive the last
    // event.
    object->on(scope, "complete", [&](Event&) { ++ends; });
    return ends;
  }
  std::unique_ptr<Window> window = Window::open({.width = 50, .height = 50, .headless = true});
  Scope scope;
};

TEST_F(Animations, ClipsPlayInLoopsOrOnce) {
  const auto clip = make<FrameClip>(frames(4), 10);
  int ends = 0;
  endsOf(clip, ends);
  // 2.5 frames: frame 2 shows and half a frame is carried over. The carry counts in frames, not
  // seconds, so at 20 per second 0.05 adds one: 3.5, then 4.5, which wraps to 0.
  clip->advance(0.25);
  EXPECT_EQ(clip->frame(), 2u);
  EXPECT_EQ(clip->width(), 3) << "the texture follows";
  clip->perSecond = 20;
  clip->advance(0.05);
  EXPECT_EQ(clip->frame(), 3u) << "half a frame was over already";
  clip->advance(0.05);
  EXPECT_EQ(clip->frame(), 0u);
  EXPECT_EQ(ends, 1);

  clip->loop = false;
  clip->advance(1);
  EXPECT_EQ(clip->frame(), 3u);
  EXPECT_FALSE(clip->playing());
  EXPECT_EQ(ends, 2);
  clip->play();
  EXPECT_EQ(clip->frame(), 0u) << "from the start again";
  // The order becomes 4, 3, 2, 1 wide and the shown picture moves to index 3, which is also where
  // goTo(99) is held.
  clip->reverse();
  EXPECT_EQ(clip->width(), 1) << "what is shown stays";
  clip->goTo(99);
  EXPECT_EQ(clip->width(), 1);
  clip->goTo(0);
  EXPECT_EQ(clip->width(), 4);
}

TEST_F(Animations, ClipsCallAtTheirFramesAndObey) {
  const auto clip = make<FrameClip>(frames(6), 60);
  std::string heard;
  clip->atFrame(scope, 1, [&] { heard += "1"; });
  clip->atFrame(scope, 3, [&] {
    heard += "3";
    clip->stop();
  });
  clip->atFrame(scope, 4, [&] { heard += "4"; });
  clip->advance(0.1);  // six frames at once
  // The frames passed over in one step still call in order, and stop() at 3 drops the rest of the
  // step.
  EXPECT_EQ(heard, "13");
  EXPECT_EQ(clip->frame(), 3u);
}

constexpr const char* kSparks = R"(<particleEmitterConfig>
  <maxParticles value="100"/><particleLifespan value="0.5"/><duration value="-1"/>
  <speed value="100"/><angle value="90"/><gravity x="0" y="50"/>
  <startParticleSize value="8"/><finishParticleSize value="0"/>
  <startColor red="1" green="0.5" blue="0" alpha="0.6"/><finishColor red="1" green="0" blue="0" alpha="0"/>
  <emitterType value="0"/><blendFuncSource value="770"/><blendFuncDestination value="1"/>
</particleEmitterConfig>)";

TEST_F(Animations, ParticlesFollowTheirFileAndLiveChanges) {
  const auto style = ParticleStyle::read(kSparks, "sparks");
  ASSERT_TRUE(style);
  EXPECT_TRUE(style->adds);
  EXPECT_NEAR(style->angle.value, 1.5708, 1e-3);
  EXPECT_FLOAT_EQ(style->startColor.alpha, 0.6f);
  const auto particles = make<Particles>(Texture::whole(Picture(8, 8)), *style);
  int ends = 0;
  endsOf(particles, ends);
  particles->start(1);
  for (int i = 0; i < 30; ++i) particles->advance(1 / 60.0);
  // 100 places for a life of 0.5 s make 200 births a second, and 30 steps last half a second.
  EXPECT_NEAR(double(particles->count()), 100, 3) << "as many as live at once, born evenly";
  particles->style.lifespan.value = 0.1f;
  particles->style.most = 10;
  // These lead to 61/60 s, just past the one second given to start().
  for (int i = 0; i < 31; ++i) particles->advance(1 / 60.0);
  EXPECT_FALSE(particles->emitting());
  EXPECT_EQ(ends, 0) << "the last are still to be seen";
  particles->advance(0.1);
  particles->advance(0.1);
  EXPECT_EQ(particles->count(), 0u);
  EXPECT_EQ(ends, 1);

  for (const char* broken : {"", "<a", "<config><maxParticles value='many'/></config>", "<config/>"})
    EXPECT_FALSE(ParticleStyle::read(broken, "broken particles")) << broken;
  EXPECT_TRUE(logged(Level::warning, "broken particles"));
}

TEST_F(Animations, TailsReportTheirEndOnce) {
  const auto tail = make<TailEmitter>(Texture::whole(Picture(8, 8)));
  int ends = 0;
  endsOf(tail, ends);
  tail->fading = {2, 1};  // in any order
  tail->startAlpha = {0.5f, 0.5f};
  tail->advance(1);
  EXPECT_EQ(ends, 0) << "it has not begun";
  for (int use = 1; use <= 2; ++use) {  // pooled with what it follows
    tail->start();
    for (int i = 0; i < 12; ++i) tail->point.x += 20, tail->advance(1 / 60.0);
    EXPECT_NEAR(double(tail->count()), 20, 2);
    tail->stop();
    tail->advance(0.2);
    EXPECT_GT(tail->count(), 0u);
    EXPECT_EQ(ends, use - 1);
    tail->advance(0.4);
    tail->advance(0.4);
    EXPECT_EQ(ends, use);
  }
  tail->start();
  tail->advance(0.1);
  // Drops what is alive at once, where the plain stop() above lets it fade out first.
  tail->stop(true);
  EXPECT_EQ(tail->count(), 0u);
}

}  // namespace
}  // namespace quennary
