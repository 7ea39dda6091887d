/*
 * Builds the layers of a SkyPlan and owns them in one list, the lowest first. The constructor adds
 * the plan's layers and then three planes of dust; a storm is added later and so lies above both.
 * storm_ points at those layers in the list that are clouds not yet told to leave. Random places
 * come from random_, so a repeated sky needs the same seed and the same order of building.
 */
#include "game/space/sky/layers_set.h"

#include <fmt/format.h>

#include "display/engine.h"
#include "game/assets/textures/global_assets.h"
#include "game/core/device_size.h"
#include "game/core/global.h"
#include "game/space/sky/background_layers.h"

namespace quennary {
namespace {

constexpr int kStreaks = 25;

std::vector<TexturePtr> numbered(const char* stem, int from, int to) {
  std::vector<TexturePtr> pictures;
  for (int i = from; i <= to; ++i)
    pictures.push_back(Global::assets->getTexture(fmt::format("{}{}", stem, i)));
  return pictures;
}

}  // namespace

LayersSet::LayersSet(Engine& engine, const Camera& camera, const SkyPlan& plan, Container& below,
                     uint64_t seed, int dust)
    : engine_(engine), camera_(camera), below_(below), random_(seed) {
  const bool small = deviceSize() == 1;
  for (const SkyPlan::Layer& layer : plan.layers)
    if (!layer.large || !small) add(build(layer));

  std::vector<TexturePtr> streaks;
  for (int speed = 0; speed < kStreaks; ++speed)
    streaks.push_back(Global::assets->getTexture(fmt::format("stardust_0{:02}", speed)));
  // The shares add up to 1.2: a dust of 200 gives 100, 80 and 60 grains, with the fewest in the
  // nearest plane.
  for (const auto& [depth, share] : {std::pair(1.1f, 0.5), {0.9f, 0.4}, {0.7f, 0.3}})
    add(std::make_unique<StardustGpu>(camera, random_, depth, streaks, int(dust * share)));
}

// Defined here, where BackgroundLayerGpu is a complete type, as unique_ptr needs it to be for
// deleting.
LayersSet::~LayersSet() = default;

LayersSet::LayerPtr LayersSet::build(const SkyPlan::Layer& layer) {
  const GlobalAssets& assets = *Global::assets;
  switch (layer.kind) {
    case SkyPlan::Kind::plane:
      return std::make_unique<MainPlane>(camera_, layer.depth, assets.getPieces(layer.picture));
    case SkyPlan::Kind::item:
      return std::make_unique<BackgroundStaticItem>(camera_, layer.depth, assets.getTexture(layer.picture),
                                                    layer.place, layer.scale);
    case SkyPlan::Kind::stars:
      return std::make_unique<BlinkStarsLayer>(camera_, random_, layer.depth,
                                               assets.getTexture(layer.picture), layer.count, layer.blend);
    case SkyPlan::Kind::row:
      break;
  }
  return std::make_unique<BackgroundRepeatScrollingLayer>(
      camera_, random_, layer.depth, assets.getTextures(layer.picture),
      BackgroundRepeatScrollingLayer::Style{.scale = layer.scale,
                                            .count = layer.count,
                                            .apart = layer.apart,
                                            .turned = layer.turned,
                                            .blend = layer.blend});
}

void LayersSet::add(LayerPtr layer) {
  // The container goes in before the move, which leaves `layer` empty.
  below_.add(layer->container);
  layers_.push_back(std::move(layer));
}

void LayersSet::update() {
  for (const LayerPtr& layer : layers_) layer->update();
}

void LayersSet::activateStorm() {
  // Background::update() calls this in each frame of a storm, so it must do nothing once storm_ is
  // filled.
  if (!storm_.empty() || deviceSize() < 4) return;
  const auto clouds = numbered("cloud_", 1, 3), flashes = numbered("flash_", 1, 2);
  struct {
    float depth, scale;
    int count;
  } constexpr kClouds[] = {{1.3f, 1.2f, 4}, {1.2f, 0.8f, 3}, {1.1f, 0.8f, 3}};
  for (const auto& [depth, scale, count] : kClouds) {
    auto layer = std::make_unique<BackgroundRepeatAnimatedLayer>(engine_, camera_, random_, depth, clouds,
                                                                 flashes, scale, count);
    storm_.push_back(layer.get());
    add(std::move(layer));
  }
}

void LayersSet::deactivateStorm() {
  // storm_ is emptied at once, so a repeated call finds nothing to do, and a new storm can start
  // while the old one still fades. The leaving layers stay in layers_ and are updated until their
  // time is up; erasing one also takes its container off the screen.
  for (BackgroundRepeatAnimatedLayer* leaving : std::exchange(storm_, {})) {
    leaving->tweenOut();
    engine_.clock.after(scope_, seconds(BackgroundRepeatAnimatedLayer::kSecondsOut), [this, leaving] {
      std::erase_if(layers_, [leaving](const LayerPtr& layer) { return layer.get() == leaving; });
    });
  }
}

}  // namespace quennary
