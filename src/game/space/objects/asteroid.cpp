#include "game/space/objects/asteroid.h"

#include <fmt/format.h>

#include <algorithm>
#include <numbers>

#include "base/random.h"
#include "base/words.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/rented_packs.h"
#include "game/space/effects/combat_text_manager.h"
#include "game/space/effects/sector_effects.h"
#include "game/space/hud/radar/minimap_marker.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

/// In the order of their art.
constexpr std::string_view kMaterials[] = {
    "redrock",     "moonstone", "goldolite", "wormheart", "poisonium",  "bluetonium",   "bloodstone",
    "wormcrystal", "wormtear",  "dragolite", "toxium",    "marblelite", "alienasteroid"};
constexpr double kTumbleRate = 24;
constexpr float kShardScale = 0.4f;

/// "redrock" of "asteroid_Redrock"; empty if it names no material.
std::string materialOf(std::string_view type) {
  const std::string name = lowerCase(type);
  const auto found = std::ranges::find_if(
      kMaterials, [&](std::string_view material) { return name == fmt::format("asteroid_{}", material); });
  return found == std::end(kMaterials) ? "" : std::string(*found);
}

void showRock(Entity& rock, const std::string& material, float scale) {
  static Random turns;
  if (material.empty()) return;
  EntityDisplayGpu& display = rock.display();
  Container& art = display.getLayer(EntityDisplayGpu::SHIP_LAYER);
  art.rotation = float(turns.real(0, 2 * std::numbers::pi));
  art.setScale(scale);
  display.setFramerate(kTumbleRate);
  display.setDisplay(Asteroid::getAsteroidTextureName(material));
}

}  // namespace

std::string Asteroid::getAsteroidTextureName(std::string_view material) {
  const auto found = std::ranges::find(kMaterials, lowerCase(material));
  return fmt::format("asteroid{:02}", found == std::end(kMaterials) ? 1 : found - kMaterials + 1);
}

Asteroid::Asteroid(Engine& engine, Value data) : Entity(engine, std::move(data), EntityKind::asteroid) {
  isTargetable = true;
  const std::string material = materialOf(getType());
  showRock(*this, material, 1);
  const MinimapMarker::Options look{
      .fullModel = fmt::format("big_{}", material.empty() ? kMaterials[0] : material),
      .randomRotation = true};
  setMarker(std::make_unique<MinimapMarker>("asteroid", position, look));
}

std::shared_ptr<Entity> AsteroidCargo::create(Engine& engine, Value data) {
  if (!Global::world->entities.isListed(data["owner"].number())) return nullptr;
  return std::make_shared<AsteroidCargo>(engine, std::move(data));
}

AsteroidCargo::AsteroidCargo(Engine& engine, Value data)
    : Entity(engine, std::move(data), EntityKind::asteroidCargo), owner_(data_["owner"].number()) {
  // The shards of these two materials have each other's art.
  const std::string material = materialOf(data_["name"].view());
  showRock(*this,
           material == "marblelite" ? "wormtear"
           : material == "wormtear" ? "marblelite"
                                    : material,
           kShardScale);
  const bool quick = Global::basePlayer->part<RentController>().isActive(Rentables::PRODUCTION_HERO);
  pullTime_ = quick ? 400ms : 900ms;
  engine.clock.after(scope_, quick ? 300ms : 400ms, [this] { startPull(); });
}

void AsteroidCargo::startPull() {
  collecting_ = true;
  pulledFrom_ = position;
  pulledSince_ = engine_.clock.now();
  ActionEffect* const beam =
      Global::world->effects->add(Action::getGenericAction(owner_.id(), getId(), EffectId::tractorBeam));
  if (!beam) return;
  // The beam may end after the shard, so this holds on to nothing of it.
  const std::string name = lowerCase(data_["name"].view());
  beam->ended.connect(beam->scope, [id = getId(), owner = owner_.id(), amount = data_["raided"].number(),
                                    material = name.substr(name.find('_') + 1)] {
    GameWorld& world = *Global::world;
    world.entities.remove(id);
    if (world.player && world.player->getId() == owner) world.player->alerter().cargo(material, amount);
  });
}

void AsteroidCargo::update(bool slow) {
  const double part =
      collecting_ ? std::chrono::duration<double>(engine_.clock.now() - pulledSince_) / pullTime_ : 0;
  if (part >= 1) return dispose();
  if (collecting_) position = pulledFrom_ + (owner_.position() - pulledFrom_) * part;
  Entity::update(slow);
}

}  // namespace quennary
