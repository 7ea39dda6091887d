#include "game/station/hangar/upgrade_stars.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "display/engine.h"
#include "game/assets/textures/global_assets.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/mastery.h"
#include "game/player/ship_object.h"

namespace quennary {
namespace {

constexpr int kStarterShip = 1, kStarterLevels = 5, kShipLevels = 15;
constexpr double kTurn = 3;

int sizeOf(const ItemType& type) {
  const std::string& size = type.sub2Category == "repair" ? type.sub1Category : type.sub2Category;
  return size == "assault" ? 1 : size == "battle" ? 2 : size == "capital" ? 3 : 0;
}

}  // namespace

UpgradeStars UpgradeStars::of(int itemTypeId) {
  const BasePlayer& player = *Global::basePlayer;
  const auto& mastery = player.part<MasteryLevelingStatus>();
  const ItemType& type = player.getItemType(itemTypeId);
  const auto runs = [](const UpgradeProcess& process) { return process && !process.isComplete(); };
  if (type.mainCategory != "ship")
    return {.level = mastery.getItemLevel(itemTypeId),
            .highest = mastery.getMaxLevel(itemTypeId),
            .size = sizeOf(type),
            .upgrading = runs(mastery.getProcess(itemTypeId))};
  const bool starter = itemTypeId == kStarterShip;
  const auto ship =
      firstWith(recordsOf<ShipObject>(player.getShips()), &ShipObject::getItemTypeId, itemTypeId);
  return {.level = mastery.getTacticalClassLevel(itemTypeId),
          .highest = starter ? kStarterLevels : kShipLevels,
          .row = kStarterLevels,
          .size = starter ? 1 : 0,
          .upgrading =
              runs(mastery.getShipUpgradeProcessByTacticalClass(ship.getBlueprint().getTacticalClass()))};
}

std::vector<std::string_view> UpgradeStars::colours() const {
  constexpr std::string_view kTiers[] = {"bronze", "silver", "gold"};
  std::vector<std::string_view> stars;
  for (int i = 0; i < level; ++i)
    stars.push_back(size > 0             ? kTiers[size - 1]
                    : highest - i <= row ? "gold"
                    : i < row            ? "bronze"
                                         : "silver");
  if (upgrading) {
    // Behind those of its tier, which the row shows from its other end.
    const bool begins = level < row || level % row == 0;
    stars.insert(begins ? stars.end() : std::find(stars.begin(), stars.end(), stars.back()), "blue");
  }
  if (int(stars.size()) > row) {
    stars.erase(stars.begin(), stars.end() - row);
    std::reverse(stars.begin(), stars.end());
  }
  return stars;
}

std::shared_ptr<LayoutGroup> UpgradeStars::picture(bool large, float gap) const {
  const auto stars = make<LayoutGroup>(quennary::row(gap));
  stars->touchable = false;
  for (const std::string_view colour : colours()) {
    const auto star = stars->add(make<Image>(Global::assets->getTexture(
        fmt::format("hangar_upgrade_star_{}_{}", large ? "big" : "small", colour))));
    if (colour != "blue") continue;
    star->centrePivot();
    star->onFrame(star->companion<Scope>(), [star = star.get()](double seconds) {
      star->rotation =
          float(std::fmod(star->rotation + seconds * 2 * std::numbers::pi / kTurn, 2 * std::numbers::pi));
    });
  }
  return stars;
}

}  // namespace quennary
