#pragma once

#include <list>

#include "base/clock.h"
#include "base/random.h"
#include "display/image.h"

namespace quennary {

/// Sprays stars that fly up, fall and fade: for upgrades. Nothing is shown on machines that are too slow for
/// it. What was timed ends with the burst.
class StarBurstGpu : public Container {
 public:
  StarBurstGpu();

  void spawn(float x = 0, float y = 0);  ///< four stars
  void spawnInstantLine(int count = 10, float x = 0, float length = 0, float y = 0);
  void clear();

  // No caller in the game.
  void spawnFireworks(int count = 1, int x1 = 0, int x2 = 0, int y1 = 0, int y2 = 0);
  void spawnLine(int count = 10, float x = 0, float length = 0, float y = 0);  ///< one after the other

 private:
  struct Star {
    std::shared_ptr<Image> image;
    double turn, across, down;
  };
  void update();

  TexturePtr texture_;
  std::vector<Star> stars_;
  Random random_;
  Scope loop_, timers_;
};

/// Explosions of small stars in several colours: for rewards and victories.
class StarBurst2Gpu : public Container {
 public:
  enum Kind { CASHICON = 4, EXPLOSION = 1 };

  /// One of the four pictures, or any of them for each star.
  explicit StarBurst2Gpu(int kind = -1);

  // What the next ones look like.
  uint32_t particle_explosive_power = 2;  ///< units a frame at the start
  uint32_t particle_max_size = 10;        ///< how much they differ, in hundredths
  double particle_lifetime = 0.01;        ///< what they lose of size and opacity in a frame
  double friction = 0.98;
  double gravity = 0.3;  ///< whole units count

  void fire(float x, float y, int strength = 2, double gravity = -1, double power = -1);
  void explosion(float x, float y, int strength = 2, int gravity = 0, int power = 0, int delay = 0);
  /// Fires again and again where an object is by then.
  void interval(const DisplayObjectPtr& target, int times = 10, int seconds = 1, int kind = 0);
  void dispose();

 private:
  struct Particle {
    std::shared_ptr<Image> image;
    double px, py, friction, life;
    uint32_t gravity;
  };
  void update();

  const int kind_;
  std::vector<Particle> particles_;
  DisplayObjectPtr target_;
  int targetKind_ = 0;
  Random random_;
  Scope loop_, timers_;
};

}  // namespace quennary
