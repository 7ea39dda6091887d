/*
 * Chooses what is behind a sector and writes it down as data, without loading or drawing it.
 * SkyPlan::of() picks one of five plans, which list their layers from the lowest up along with the
 * files that hold the pictures. The small functions before them fill in a Layer with the usual
 * depth, size and place of its kind. A new picture in a layer needs its file in the same plan, so
 * the two lists have to be changed together.
 */
#include <fmt/format.h>

#include <algorithm>

#include "game/space/sky/layers_set.h"
#include "game/space/world/sector.h"

namespace quennary {
namespace {

using Layer = SkyPlan::Layer;
using Kind = SkyPlan::Kind;

constexpr int kRaidSkies = 3;

std::vector<std::string> filesOf(std::string_view plane, std::string_view items) {
  return {fmt::format("/game/{}.atf", plane), fmt::format("/game/{}.xml", items), "/game/bg_fog.xml"};
}

// No layer here is deeper, so nothing moves less: at camera zoom 1 the plane goes at 1 / 4.84 of
// the ships' pace.
Layer plane(const std::string& picture) { return {Kind::plane, 2.2f, picture}; }

Layer stars(float depth, const char* picture, int count, Blend blend = Blend::add) {
  return {.kind = Kind::stars, .depth = depth, .picture = picture, .count = count, .blend = blend};
}

// The scale is the one before depth shrinks it: at depth 2 and camera zoom 1, a scale of 4 is seen
// as 1. The place is in sector coordinates.
Layer planet(float depth, const std::string& picture, float scale = 4) {
  return {Kind::item, depth, picture, scale, 0, {4500, 4500}};
}

Layer cloud(float depth, const std::string& picture, float scale = 6, Point place = {4500, 2000}) {
  return {
      .kind = Kind::item, .depth = depth, .picture = picture, .scale = scale, .place = place, .large = true};
}

Layer lowerCloud(float depth, const std::string& picture) { return cloud(depth, picture, 7, {3000, 6500}); }

Layer row(float depth, const std::string& picture, float scale, int count) {
  return {Kind::row, depth, picture, scale, count};
}

/// A row so far away that small screens do without it.
Layer farRow(float depth, const std::string& picture, int count) {
  return {
      .kind = Kind::row, .depth = depth, .picture = picture, .scale = 1.5f, .count = count, .large = true};
}

Layer belts(int count) {
  Layer layer = farRow(1.7f, "bg_asteroidline", count);
  layer.apart = layer.turned = true;
  return layer;
}

// Since it isn't blended normally, the fog doesn't get the haze tint of the rocks. At a depth
// below 1 it passes faster than the ships' own plane.
Layer fog(float depth, float scale) {
  return {.kind = Kind::row,
          .depth = depth,
          .picture = "env_fog01_",
          .scale = scale,
          .count = 1,
          .large = true,
          .apart = true,
          .turned = true,
          .blend = Blend::screen};
}

const Layer kStars[] = {stars(2.2f, "bg_blinkstar-1", 8), stars(2.2f, "bg_blinkstar-2", 10),
                        stars(2.1f, "bg_blinkstar-2", 10)};

SkyPlan home() {
  Layer world = planet(2, "bg_planet-01");
  // Planets in the other plans stay on the smallest screens.
  world.large = true;
  return {"HomeLayersSet",
          filesOf("bg_repeatable", "bg_items"),
          {plane("bg_repeatable"), stars(2.2f, "bg_blinkstar-1", 100, Blend::screen), world,
           cloud(1.8f, "bg_cloud-01"), lowerCloud(1.8f, "bg_cloud-02"), belts(2),
           row(1.3f, "bg_asteroid_", 1.1f, 5), row(1.1f, "bg_asteroid_", 0.8f, 3), fog(1, 0.9f)}};
}

SkyPlan general() {
  return {"GeneralLayersSet",
          filesOf("bg_home", "bg_items"),
          {plane("bg_home"), kStars[0], kStars[1], kStars[2], cloud(1.9f, "bg_cloud-01"),
           lowerCloud(1.9f, "bg_cloud-02"), belts(3), row(1.3f, "bg_asteroid_", 1.1f, 5),
           row(1.1f, "bg_asteroid_", 0.8f, 3), fog(1, 0.9f)}};
}

SkyPlan pirate() {
  const std::string items = "bg_items_pirate_", mist = "bg_items-pirate-cloud";
  return {"PirateLayersSet",
          filesOf("bg_pirate", "pirates_items"),
          {plane("bg_pirate"), kStars[0], kStars[1], kStars[2], cloud(1.7f, mist), lowerCloud(1.7f, mist),
           farRow(1.6f, items, 8), row(1.3f, items, 1.1f, 8), row(1.1f, items, 0.8f, 5), fog(0.9f, 1.5f)}};
}

SkyPlan contested() {
  const std::string large = "bg_items_pvp_big_", small = "bg_items_pvp_small_";
  Layer dust = row(1.5f, small, 0.8f, 4);
  dust.large = true;
  return {"PVPLayersSet",
          filesOf("bg_pvp", "pvp_items"),
          {plane("bg_pvp"), kStars[0], kStars[1], kStars[2], planet(1.7f, "bg_items_pvp-planet"),
           farRow(1.7f, large, 6), row(1.4f, large, 1.1f, 6), dust, row(1.1f, small, 0.8f, 4), fog(1, 0.9f)}};
}

SkyPlan alien(int level) {
  // Level 2, for example, leads to /game/bg_alien2.atf and /game/bg_items-alien2.xml.
  const std::string sky = fmt::format("bg_alien{}", level), items = fmt::format("bg_items-alien{}", level);
  SkyPlan plan{"HivespawnLayersSet",
               filesOf(sky, items),
               {plane(sky), kStars[0], kStars[1], kStars[2], planet(1.7f, items + "-planet")}};
  // This has to come before the loop below, so that clouds, rocks and fog lie over the broken
  // planet. At depth 1 it moves just as the ships' plane does.
  if (level == kRaidSkies) {
    plan.files.push_back("/game/alien_broken_planet.atf");
    plan.layers.push_back({Kind::item, 1, "alien_broken_planet", 16, 0, {4500, 500}});
  }
  for (const Layer& layer :
       {cloud(1.7f, items + "-cloud"), lowerCloud(1.7f, items + "-cloud"), farRow(1.6f, items + "_", 8),
        row(1.3f, items + "_", 1.1f, 8), row(1.1f, items + "_", 0.8f, 5), fog(0.9f, 1.5f)})
    plan.layers.push_back(layer);
  return plan;
}

}  // namespace

// The first match wins, so a sector with a pirate outpost gets the pirate sky even if PVP is
// allowed there. `raid` counts in instance sectors alone, where 0 becomes 1 and 7 becomes 3.
SkyPlan SkyPlan::of(const Sector& sector, int raid) {
  if (sector.isHome()) return home();
  if (sector.isInstanceSector()) return alien(std::clamp(raid, 1, kRaidSkies));
  if (sector.hasPirateOutpost()) return pirate();
  return sector.isPVPAllowed() ? contested() : general();
}

}  // namespace quennary
