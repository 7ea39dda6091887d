#pragma once

#include <memory>
#include <string>

#include "base/scope.h"
#include "display/display_object.h"
#include "game/space/sky/layers_set.h"
#include "game/space/world/sector.h"

namespace quennary {

class Camera;
class Engine;

/// What lies behind the ships of a sector. Each kind of sector has its own sky; the old one stays until the
/// new one's pictures are there.
class Background {
 public:
  Background(Engine& engine, const Camera& camera, std::shared_ptr<Container> layer);

  void changeLevel(const SectorPtr& sector);
  /// Calls back once the sky of the last changeLevel() is there; at once if it is already.
  void whenShown(Scope& scope, std::function<void()> done);
  /// While the world runs.
  void enableDisplay() { layer_->visible = true; }
  void disableDisplay() { layer_->visible = false; }
  /// Once in each frame of the world, after the camera has moved.
  void update();

 private:
  void show(const SkyPlan& plan);

  Engine& engine_;
  const Camera& camera_;
  std::shared_ptr<Container> layer_;
  std::unique_ptr<LayersSet> set_;
  std::vector<std::string> files_;
  SectorPtr sector_;
  bool pending_ = false;
  std::vector<CallbackPtr<>> waiting_;
  Scope loading_;
};

}  // namespace quennary
