#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/random.h"
#include "base/scope.h"
#include "display/display_object.h"

namespace quennary {

class BackgroundLayerGpu;
class BackgroundRepeatAnimatedLayer;
class Camera;
class Engine;
class Sector;

/// What is drawn behind the ships of one kind of sector, and the files that it comes in.
struct SkyPlan {
  enum class Kind { plane, stars, item, row };
  struct Layer {
    Kind kind;
    float depth;          ///< see BackgroundLayerGpu
    std::string picture;  ///< of rows: how their names begin
    float scale = 1;
    int count = 0;
    Point place = {};    ///< of items
    bool large = false;  ///< left out on the smallest screens
    bool apart = false, turned = false;
    Blend blend = Blend::normal;
  };
  std::string name;
  std::vector<std::string> files;
  std::vector<Layer> layers;  ///< the lowest first

  /// `raid` is the level of the raid that goes on there, from 1.
  static SkyPlan of(const Sector& sector, int raid = 1);
};

/// The layers of one sky, from the picture that fills the screen to the dust before the ships. Its files have
/// to be loaded. It is seen as long as it lives.
class LayersSet {
 public:
  /// `dust`: how many grains.
  LayersSet(Engine& engine, const Camera& camera, const SkyPlan& plan, Container& below, uint64_t seed,
            int dust);
  ~LayersSet();

  void update();
  /// Clouds with lightning before everything else; only on large screens. Both may be repeated.
  void activateStorm();
  void deactivateStorm();

 private:
  using LayerPtr = std::unique_ptr<BackgroundLayerGpu>;
  LayerPtr build(const SkyPlan::Layer& layer);
  void add(LayerPtr layer);

  Engine& engine_;
  const Camera& camera_;
  Container& below_;
  Random random_;
  std::vector<LayerPtr> layers_;
  std::vector<BackgroundRepeatAnimatedLayer*> storm_;
  Scope scope_;
};

}  // namespace quennary
