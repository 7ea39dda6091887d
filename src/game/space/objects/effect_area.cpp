#include "game/space/objects/effect_area.h"

#include <fmt/format.h>

#include <cmath>

#include "display/engine.h"
#include "game/core/angles.h"
#include "game/core/global.h"
#include "game/space/hud/radar/minimap_marker.h"
#include "game/space/objects/area_layout.h"

namespace quennary {
namespace {

constexpr int kFamilies = 5;  // of pictures, for each kind of area
constexpr double kStillRocks = 0.15;
constexpr Rgb kBarren = 0x9FA9BF;  // rocks that nobody mines are paler

/// An area's ellipse, and the container that it is drawn into.
struct AreaGround {
  AreaGround(Entity& area, std::string_view marker)
      : width(float(area.data()["ellipse"].at(2).real())),
        height(float(area.data()["ellipse"].at(3).real())),
        density(area.data()["ellipse"].at(5).number()),
        // The place is the seed, so that all players see the same area.
        chance(uint64_t(std::llround(area.position.x * 5000 + area.position.y))),
        container(*area.display().getLayer(EntityDisplayGpu::TOP_LAYER).add(make<Container>())) {
    container.rotation = float(area.data()["ellipse"].at(4).real() * MathUtils::DEG_TO_RAD);
    area.setMarker(std::make_unique<AreasMinimapMarkers>(marker, area.position, area.data()));
    // It stays drawn while any part of it can be on the screen, however it is turned.
    const float half = std::max(width, height) / 2 + float(maxTextureSize(width, height));
    area.display().setRect({-half, -half, 2 * half, 2 * half});
  }

  const float width, height;
  const int density;
  Random chance;
  Container& container;
};

}  // namespace

EffectArea::EffectArea(Engine& engine, Value data) : Entity(engine, std::move(data), EntityKind::effectArea) {
  const bool slows = data_["typ"].view() == EntityConst::SLOW_SPOT;
  AreaGround ground(*this, slows ? "belt_magnetic" : "belt_mist");
  for (const CloudDisc& disc : layOutClouds(ground.width, ground.height, ground.density)) {
    // The holder keeps the order of the discs, whichever texture comes first.
    Container& holder = *ground.container.add(make<Container>());
    holder.moveTo(disc.centre.x, disc.centre.y);
    const std::string art =
        fmt::format("{}{}", slows ? "MagneticShroud" : "SpaceMist", ground.chance.whole(1, kFamilies));
    Global::textures->createAtlas(scope_, art, [&holder, radius = disc.radius](const FramesPtr& frames) {
      const auto cloud = holder.add(make<Image>(frames->front()));
      cloud->centrePivot();
      cloud->setScale(2 * radius / cloud->localBounds().width);
    });
  }
}

AsteroidsArea::AsteroidsArea(Engine& engine, Value data)
    : Entity(engine, std::move(data), EntityKind::asteroidsArea) {
  AreaGround ground(*this, "belt_asteroid");
  ground.container.tint = kBarren;
  Random& chance = ground.chance;
  for (const AsteroidInfo& place : layOutBelt(ground.width, ground.height, ground.density, chance)) {
    const float size = float(maxTextureSize(ground.width, ground.height) * chance.real(0.8, 1.2));
    const int perSecond = chance.real() < kStillRocks ? 0 : chance.whole(12, 17);
    Global::textures->createAtlas(
        scope_, fmt::format("Meteor{}", chance.whole(1, kFamilies)),
        [this, &belt = ground.container, place, size, perSecond](const FramesPtr& frames) {
          const auto rock = belt.add(make<FrameClip>(*frames, std::max(1, perSecond)));
          rock->centrePivot();
          rock->setScale(size / rock->localBounds().width);
          rock->moveTo(float(place.x), float(place.y));
          rock->rotation = float(place.rotation * MathUtils::DEG_TO_RAD);
          if (perSecond > 0) engine_.motion.add(rock);
        });
  }
}

}  // namespace quennary
