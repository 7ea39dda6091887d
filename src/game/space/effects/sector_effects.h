#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/random.h"
#include "display/image.h"
#include "game/core/vector2d.h"

namespace quennary {

class Engine;

/// Whatever flies, flashes and burns in a sector for a moment: shots on their way, beams, explosions, numbers
/// that rise. Each piece ends by itself; those in flight find their target by its id, and where it last was
/// when it is gone.
class SectorEffects {
 public:
  using Hit = std::function<void(Vector2D from)>;
  SectorEffects(Engine& engine, std::shared_ptr<Container> layer);

  struct Shot {
    std::string picture;
    double speed = 650;  ///< units a second
    float size = 1;
  };
  /// Flies after its target, and calls when it is there.
  void shoot(const Shot& shot, Vector2D from, int target, Hit hit);
  /// Flies straight on until its range ends.
  void shootAhead(const Shot& shot, Vector2D from, double heading, double range);
  /// Stands between two of them for a while.
  void beam(const std::string& picture, int from, int to, double seconds);
  /// Flies to a place, and calls when it is there.
  void bomb(const std::string& picture, Vector2D from, Vector2D to, double seconds,
            std::function<void()> there);
  /// A ring that grows and fades.
  void shockwave(Vector2D place, float radius);
  /// Plays a picture once.
  void burst(const std::string& picture, Vector2D place, float size = 1, double perSecond = 20,
             float rotation = 0, Blend blend = Blend::normal);
  /// Rises and fades.
  void text(const std::string& words, Vector2D place, Rgb color, float size = 20, double delay = 0);

  /// A frame of the world.
  void update();
  void clear();

 private:
  struct Flight {
    std::shared_ptr<Image> image;
    Vector2D place, goal;
    double speed, left;  // how far it may still fly
    int target;
    Hit hit;
  };
  struct Beam {
    std::shared_ptr<Image> image;
    int from, to;
    int frames;  // of the world that it still stands
  };
  std::shared_ptr<Image> picture(const std::string& name);
  void place(const Flight& flight) const;

  Engine& engine_;
  const std::shared_ptr<Container> layer_;
  std::vector<Flight> flights_;
  std::vector<Beam> beams_;
  Random chance_;
  Scope scope_;
};

}  // namespace quennary
