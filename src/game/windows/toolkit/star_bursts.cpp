/*
 * Two particle effects work the same way: a call adds images to the container and records their
 * motion in a vector, and update() moves and fades them until they are spent. Each joins a game
 * loop when its vector stops being empty and leaves it when the vector is empty again. Delayed
 * bursts wait in timers_, and whether stars are shown is asked when one goes off, not when it is
 * set.
 */
#include "game/windows/toolkit/star_bursts.h"

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/angles.h"
#include "game/core/global.h"
#include "game/core/performance_settings.h"
#include "game/windows/toolkit/frames.h"

namespace quennary {
namespace {

bool showsStars() {
  return !Global::performanceSettings || Global::performanceSettings->current->rewardStars;
}

constexpr int kStars = 4;
constexpr double kTurn = 2 * std::numbers::pi;

// A missing library or an empty collection ends in the placeholder, so front() is not called on an
// empty list.
TexturePtr firstFrame(std::string_view model) {
  const FrameClip::Frames frames =
      Global::models ? Global::models->getCollection(model) : FrameClip::Frames{placeholderTexture()};
  return frames.empty() ? placeholderTexture() : frames.front();
}

uint64_t seed() { return uint64_t(Global::engine->clock.now().count()); }

Duration milliseconds(double count) { return seconds(count / 1000); }

}  // namespace

StarBurstGpu::StarBurstGpu() : texture_(firstFrame("explosionStar1")), random_(seed()) { touchable = false; }

void StarBurstGpu::spawn(float x, float y) {
  if (!showsStars()) return;
  if (stars_.empty()) Global::constloop->add(loop_, [this] { update(); });
  for (int i = 0; i < kStars; ++i) {
    const auto image = add(make<Image>(texture_));
    image->centrePivot();
    image->moveTo(std::trunc(x), std::trunc(y));
    // The turn sets the fade too, by turn / 80 an update: from full opacity a star with 0.55 lasts
    // 146 updates, one with 1.55 only 52.
    const double turn = random_.real(0.55, 1.55), across = random_.real(0, 5) - random_.real(0, 5);
    // From -19 to 1. A star at -19 rises 5.7 units in its first update, and as update() adds 1
    // each time, it starts to fall after 20 updates.
    const double down = 1 - random_.real(0, 20);
    image->setScale(float(random_.real(0.1, 0.5)));
    stars_.push_back({image, turn, across, down});
  }
}

void StarBurstGpu::update() {
  for (Star& star : stars_) {
    Image& image = *star.image;
    image.rotation += float(star.turn * MathUtils::DEG_TO_RAD);
    image.alpha -= float(star.turn / 80);
    image.x += float(star.across);
    image.y += float(star.down * 0.3);
    star.down += 1;
    // The image only leaves the container here; its entry goes after the loop, since erasing now
    // would upset the iteration.
    if (image.alpha <= 0) remove(image);
  }
  std::erase_if(stars_, [](const Star& star) { return star.image->alpha <= 0; });
  if (stars_.empty()) loop_.reset();
}

void StarBurstGpu::spawnLine(int count, float x, float length, float y) {
  for (int i = 0; i < count; ++i) {
    // With a count of 10 and a length of 100 the bursts stand at 0 to 90 from x and go off at 100
    // to 1000 ms.
    const float at = x + length / float(count) * float(i), down = y + float(random_.whole(-20, 35));
    Global::engine->clock.after(timers_, milliseconds(i * 100 + 100), [=, this] { spawn(at, down); });
  }
}

void StarBurstGpu::spawnInstantLine(int count, float x, float length, float y) {
  for (int i = 0; i < count; ++i)
    spawn(x + length / float(count) * float(i), y + float(random_.whole(-15, 40)));
}

void StarBurstGpu::spawnFireworks(int count, int x1, int x2, int y1, int y2) {
  for (int i = 0; i < count; ++i) {
    const float x = float(random_.whole(x1, x2)), y = float(random_.whole(y1, y2));
    Global::engine->clock.after(timers_, milliseconds(random_.real(300, 1300)), [=, this] { spawn(x, y); });
  }
}

void StarBurstGpu::clear() {
  loop_.reset();
  // Timers end too, or a waiting burst would spawn into the cleared container.
  timers_.reset();
  stars_.clear();
  Container::clear();
}

StarBurst2Gpu::StarBurst2Gpu(int kind) : kind_(kind), random_(seed()) { touchable = false; }

void StarBurst2Gpu::fire(float x, float y, int strength, double gravity, double power) {
  if (!showsStars()) return;
  if (particles_.empty() && strength > 0) Global::loop->add(loop_, [this] { update(); });
  // Clamped before the cast, as a negative double has no valid uint32_t; the fraction is cut, so
  // the default gravity of 0.3 pulls with 0.
  const auto whole = [](double value) { return uint32_t(std::clamp(value, 0.0, 1e6)); };
  const uint32_t pull = whole(gravity == -1 ? this->gravity : gravity);
  const uint32_t speed = power == -1 ? particle_explosive_power : whole(power);
  for (int i = 0; i < strength; ++i) {
    const int which = kind_ >= 0 ? kind_ : random_.whole(0, 3);
    const auto image = add(make<Image>(firstFrame("explosionStar" + std::to_string(which + 1))));
    image->centrePivot();
    image->moveTo(std::trunc(x), std::trunc(y));
    image->setScale(float((random_.real() * particle_max_size + 25) / 100));
    // Two angles, not one: they fly in a square rather than in a ring.
    particles_.push_back({image, std::cos(random_.real(0, kTurn)) * speed,
                          std::sin(random_.real(0, kTurn)) * speed, friction, particle_lifetime, pull});
  }
}

void StarBurst2Gpu::update() {
  const double frames = passedFrames();
  for (Particle& particle : particles_) {
    Image& image = *particle.image;
    image.x += float(particle.px * frames);
    image.y -= float(particle.py * frames);
    image.alpha -= float(particle.life * frames);
    image.setScale(image.scaleX - float(particle.life * frames));
    // Friction is per frame, so two frames at once leave 0.98 * 0.98 = 0.9604 of the speed, as two
    // single updates would.
    const double left = std::pow(particle.friction, frames);
    particle.px *= left;
    particle.py = particle.py * left - particle.gravity * frames;
    if (image.alpha <= 0) remove(image);
  }
  std::erase_if(particles_, [](const Particle& particle) { return particle.image->alpha <= 0; });
  if (particles_.empty()) loop_.reset();
}

void StarBurst2Gpu::explosion(float x, float y, int strength, int gravity, int power, int delay) {
  if (delay <= 0) return fire(x, y, strength, gravity, power);
  Global::engine->clock.after(timers_, milliseconds(delay),
                              [=, this] { fire(x, y, strength, gravity, power); });
}

void StarBurst2Gpu::interval(const DisplayObjectPtr& target, int times, int seconds, int kind) {
  target_ = target;
  targetKind_ = kind;
  if (times <= 0) return;
  // 10 times in 1 second means every 100 ms, ending at 1000. The target and kind are shared
  // fields, so a second call redirects shots that are still waiting.
  for (int i = 1; i <= times; ++i)
    Global::engine->clock.after(timers_, milliseconds(1000.0 * seconds * i / times), [this] {
      if (targetKind_ == EXPLOSION)
        fire(target_->x, target_->y, 10, 0, 5);
      else
        fire(target_->x, target_->y, 2, int(gravity), 1);
    });
}

void StarBurst2Gpu::dispose() {
  loop_.reset();
  // The timers read target_, so they must end before it is emptied.
  timers_.reset();
  particles_.clear();
  target_ = nullptr;
  clear();
  removeFromParent();
}

}  // namespace quennary
