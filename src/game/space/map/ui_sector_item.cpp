#include "game/space/map/ui_sector_item.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/assets/models/gpu_display_library.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/core/utils.h"

namespace quennary {
namespace {

constexpr float kDimmed = 0.4f;
constexpr double kFightShown = 60'000;  // milliseconds since an attack
constexpr std::string_view kMoney = "ziduvivari";

DisplayObjectPtr model(const std::string& name) { return Global::models->getDisplay(name); }

void put(const ClipSprite& art, std::string_view holder, const std::string& picture) {
  const auto place = std::dynamic_pointer_cast<Container>(art.find(holder));
  if (!place) return;
  place->clear();
  if (picture.empty()) return;
  const auto icon = place->add(model(picture));
}

/// Who holds it: the claimer, or the owner while nobody or a pirate has claimed it.
int holderOf(const Sector& sector) {
  const int claimed = sector.getClaimFaction();
  return claimed == 1 || claimed == 2 ? claimed : sector.getOwnerFaction();
}

const char* signOf(const Sector& sector) {
  if (sector.isHome()) return "home";
  if (sector.getRoyalFaction() > 0) return "fortress";
  switch (sector.getData()["outpost"]["outpost_type"].number(1)) {
    case 2:
      return sector.getDangerLevel() > 0 ? "fightgrouppirate" : "pirate";
    case 3:
      return "pirate";
    case 4:
    case 6:
      return "tower";
    case 5:
      return "fortress";
    default:
      return sector.getNPCStrategy().empty() ? "mining" : "smalloutpost";
  }
}

}  // namespace

UISectorItem::UISectorItem(SectorPtr sector, int playerFaction, bool open)
    : sector_(std::move(sector)),
      playerFaction_(playerFaction),
      open_(open),
      ground_(add(make<Container>())),
      art_(add(Global::models->getClip("UI_WORLDMAP_SECTOR"))) {
  name = Name(sector_->getName());
  alpha = open ? 1 : kDimmed;
  art_->text("view_full/sectorname")->setText(sector_->getDisplayName());
  art_->text("view_full/sectorlevel")->setText(std::to_string(sector_->getDangerLevel()));
  art_->part("view_full/count/faction1")->visible = playerFaction == 1;
  art_->part("view_full/count/faction2")->visible = playerFaction == 2;
  for (const char* part : {"view_full/count", "fighticon", "lock", "faction_logo_1", "faction_logo_2"})
    art_->part(part)->visible = false;
  refresh();
}

void UISectorItem::refresh() {
  showFaction();
  showIcons();
  showLock();
}

void UISectorItem::showFaction() {
  ground_->clear();
  ground_->add(model(fmt::format("faction_bg{}", std::clamp(holderOf(*sector_), 0, 2))));
}

void UISectorItem::showIcons() {
  put(*art_, "view_full/dominationicon", fmt::format("2ui_galaxymap-icon-{}", signOf(*sector_)));
  std::string material = sector_->hasStorm ? sector_->stormMaterial() : sector_->getPrimaryMaterial();
  int size = sector_->getAsteroidDisplayCount();
  if (material.empty()) {
    const bool paid = !sector_->isPVPAllowed() && !sector_->isHome() && sector_->hasOutpost();
    material = paid ? kMoney : "";
    size = sector_->getDangerLevel();
  }
  for (char& letter : material) letter = char(std::tolower(uint8_t(letter)));
  put(*art_, "view_full/materialicon",
      material.empty() ? "" : fmt::format("material_{}_{}", material, std::clamp(size, 1, 3)));
}

void UISectorItem::showLock() {
  const bool waiting = sector_->isWaitingForUnlock(), unlocked = sector_->isUnlocked();
  const bool counts = waiting || unlocked;
  art_->part("view_full")->visible = !counts;
  art_->part("view_attack_raid")->visible = counts;
  art_->part("view_full/locked")->visible = sector_->isLocked();
  if (!counts) return;
  const bool raid = sector_->getData()["lock"]["type"].number() == 2;
  const double until = double(waiting ? sector_->getStartTime() : sector_->getCloseTime());
  art_->text("view_attack_raid/sectorname")->setText(sector_->getDisplayName());
  art_->text("view_attack_raid/timeleftlabel")
      ->setText(Global::_ln(
          fmt::format("galaxymap.{}_{}.text", raid ? "raid" : "attack", waiting ? "in" : "till")));
  art_->text("view_attack_raid/timeleft")
      ->setText(Utils::timeToCountDown(until - Global::server->getServerTime()));
}

void UISectorItem::setCurrent(bool current) {
  if (here_) here_->removeFromParent();
  here_ = current ? DisplayObjectPtr(add(model("playpositionmark"))) : nullptr;
  if (here_) here_->touchable = false;
}

void UISectorItem::updatePlayerCount(const Value& count) {
  const int players = count["playercount"].number();
  art_->part("view_full/count")->visible = players > 0;
  art_->text("view_full/count/count")->setText(std::to_string(players));
  const bool fight = count["attack_time"].real() + kFightShown > Global::server->getServerTime();
  art_->part("fighticon")->visible = fight;
  art_->part("view_full/dominationicon")->visible = !fight;
}

}  // namespace quennary
