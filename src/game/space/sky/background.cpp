/*
 * Turns a sector into its sky in two steps. changeLevel() picks a SkyPlan and starts loading its
 * files; once they are there, show() builds a LayersSet from it, and then the callbacks that
 * whenShown() kept are run. update() does nothing until a first set exists; after that it tells
 * the set in each frame whether there is a storm.
 */
#include "game/space/sky/background.h"

#include <algorithm>

#include "game/assets/textures/global_assets.h"
#include "game/core/global.h"
#include "game/core/performance_settings.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/world/sector.h"

namespace quennary {

Background::Background(Engine& engine, const Camera& camera, std::shared_ptr<Container> layer)
    : engine_(engine), camera_(camera), layer_(std::move(layer)) {
  layer_->touchable = false;
  layer_->visible = false;
}

void Background::changeLevel(const SectorPtr& sector) {
  if (sector == sector_) return;
  sector_ = sector;
  loading_.reset();
  const SkyPlan plan = SkyPlan::of(*sector, sector->isInstanceSector() && Global::basePlayer
                                                ? Global::getGroupController()->getRaidLevel()
                                                : 1);
  pending_ = true;
  Global::assets->loadAssets(loading_, plan.files, [this, plan] {
    // Cleared first, and the list is taken out before it is run, so a callback that calls
    // whenShown() again is answered at once and doesn't change the list under the loop.
    pending_ = false;
    guarded("sky", [&] { show(plan); });
    for (const auto& done : std::exchange(waiting_, {})) done->last();
  });
}

void Background::whenShown(Scope& scope, std::function<void()> done) {
  if (!pending_) return done();
  waiting_.push_back(std::make_shared<Callback<>>(scope, std::move(done)));
}

void Background::show(const SkyPlan& plan) {
  set_ = nullptr;
  // Each sector has its own rocks and clouds, which are there again when one comes back.
  const uint64_t seed = std::hash<std::string>()(sector_->getName());
  set_ = std::make_unique<LayersSet>(engine_, camera_, plan, *layer_, seed,
                                     Global::performanceSettings->current->stardustCount);
  // Files that both skies use stay loaded: going from a home sector to a general one drops
  // /game/bg_repeatable.atf but keeps /game/bg_items.xml and /game/bg_fog.xml.
  std::erase_if(files_, [&](const std::string& file) {
    return std::find(plan.files.begin(), plan.files.end(), file) != plan.files.end();
  });
  Global::assets->removeAssets(files_);
  files_ = plan.files;
}

void Background::update() {
  if (!set_) return;
  // The record also knows of storms that began or ended while the player was away.
  if (sector_->hasStorm)
    set_->activateStorm();
  else
    set_->deactivateStorm();
  set_->update();
}

}  // namespace quennary
