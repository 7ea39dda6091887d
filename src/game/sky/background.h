#pragma once

#include <memory>
#include <string>

#include "base/random.h"
#include "display/display_object.h"

namespace quennary {

class Camera;
class Engine;

/// What lies behind the ships of a sector. So far that is the same for all: stars, of which the near ones
/// pass by faster.
class Background {
 public:
  Background(Engine& engine, std::shared_ptr<Container> layer);

  void changeLevel(const std::string& sector);
  void enableDisplay() { layer_->visible = true; }
  void disableDisplay() { layer_->visible = false; }
  void update(const Camera& camera);

 private:
  struct Star {
    std::shared_ptr<DisplayObject> dot;
    Point place;  ///< in parts of the screen
    float depth;  ///< how much of the camera's way it goes along
  };
  Engine& engine_;
  std::shared_ptr<Container> layer_;
  std::shared_ptr<class Shape> ground_;
  std::vector<Star> stars_;
};

}  // namespace quennary
