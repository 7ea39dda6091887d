#include "game/space/map/ui_sector_item.h"

#include <fmt/format.h>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/textures/texture_library.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/space/outposts/outpost_model.h"

namespace quennary {
namespace {

constexpr double kFightShown = 60'000;  // milliseconds since an attack
constexpr float kSignScale = 0.45f;     // it stands in the line of the level
constexpr Rgb kOwnSectorTint = 0xFFFF00;

}  // namespace

UISectorItem::UISectorItem(SectorPtr sector, Point place, Container& grounds)
    : sector_(std::move(sector)), art_(add(Global::models->getClip("UI_WORLDMAP_SECTOR"))) {
  name = Name(sector_->getName());
  moveTo(place.x, place.y);
  // Neighbours overlap at their corners, so only the inner area takes taps.
  for (const auto& part : art_->children()) part->touchable = part == art_->part("tap");
  const int owner = sector_->getOwnerFaction();
  ground_ = grounds.add(Global::models->getDisplay(owner == 1   ? "gridflower_red"
                                                   : owner == 2 ? "gridflower_green"
                                                                : "gridflower_blue"));
  ground_->moveTo(place.x, place.y);
  for (const char* text : {"view_full/sectorname", "view_attack_raid/sectorname"})
    art_->text(text)->setText(sector_->getDisplayName());
  art_->part("storm")->setScale(2);
  art_->part("view_full/dominationicon")->setScale(kSignScale);
  updatePlayerCount({});
  isCurrentPosition(false);
  pulse("position", 0.55);
  pulse("mission", 0.6);
}

void UISectorItem::pulse(const char* part, double least) {
  Global::engine->motion.tween(scope_, art_->part(part), 1).to("alpha", least).ease(Ease::quadInOut).yoyo();
}

void UISectorItem::setup(const MapOpening& opening, const MapPilot& pilot) {
  const Sector& sector = *sector_;
  const auto show = [this](const char* part, bool shown) { art_->part(part)->visible = shown; };
  block_ = blockOf(sector, opening, pilot);
  const bool open = block_ == MapBlock::none, pickable = open && opening.mode != MapOpening::Mode::view;
  // A blocked cell still has to stand out from the nebula behind it.
  for (const char* part : {"background", "view_full"}) art_->part(part)->alpha = open ? 1 : 0.55f;
  ground_->alpha = isGroundDimmed(sector, opening, pilot) ? 0.4f : 0.7f;
  setHandCursor(pickable);
  show("jumpmark", pickable);
  show("lock", block_ == MapBlock::beforeMining);
  show("faction_logo_1", block_ == MapBlock::foreign && pilot.faction == 1);
  show("faction_logo_2", block_ == MapBlock::foreign && pilot.faction == 2);
  show("view_full/count/faction1", pilot.faction == 1);
  show("view_full/count/faction2", pilot.faction == 2);
  show("mission", isMissionTarget(sector, pilot));

  const bool built = sector.getOutpostType() > OutpostModel::PIRATE;  // by players, who raise its level
  art_->text("view_full/sectorlevel")
      ->setText(std::to_string(built ? sector.getOutpost()->getLevel() : sector.getDangerLevel()));
  const bool alerted = pilot.alertStarted && sector.hasAlert && !isConcealed();
  const SectorYield yield = alerted ? SectorYield() : yieldOf(sector);
  const std::string material =
      yield.material.empty() ? "" : fmt::format("material_{}_{}", yield.material, yield.amount);
  showModel("view_full/dominationicon", outpostIcon(sector));
  showSite();
  showModel("view_full/materialicon", material);
  showClip("view_full/lamp", "alertseq_small", 15, alerted);
  showClip("storm", "twirl_rotate", 30, sector.hasStorm);
  // A picture without a neighbour stands in the middle.
  const float x = art_->part(material.empty() && !alerted ? "view_full/single" : "view_full/paired")->x;
  art_->part("view_full/site")->x = x;
  art_->part("view_full/fighticon")->x = x;
  checkLock();
}

void UISectorItem::showModel(const char* holder, const std::string& model) {
  if (std::exchange(shown_[holder], model) == model) return;
  const auto place = art_->get<Container>(holder);
  place->clear();
  if (!model.empty()) place->add(Global::models->getDisplay(model));
}

void UISectorItem::showSite() {
  const std::string picture = sitePicture(*sector_);
  if (std::exchange(shown_["site"], picture) == picture) return;
  siteLoading_.reset();
  Global::textures->createAtlas(siteLoading_, picture, [this](const FramesPtr& frames) {
    const auto place = art_->get<Container>("view_full/site");
    place->clear();
    place->add(make<Image>(frames->front()))->centrePivot();
  });
}

void UISectorItem::showClip(const char* holder, const char* atlas, double perSecond, bool shown) {
  const auto place = art_->get<Container>(holder);
  place->visible = shown;
  if (!shown || std::exchange(shown_[holder], atlas) == atlas) return;
  Global::textures->createAtlas(scope_, atlas, [place, perSecond](const FramesPtr& frames) {
    const auto clip = place->add(make<FrameClip>(*frames, perSecond));
    clip->centrePivot();
    Global::engine->motion.add(clip);
  });
}

void UISectorItem::checkLock() {
  const bool waiting = sector_->isWaitingForUnlock();
  const bool counts = (waiting || sector_->isUnlocked()) && !isConcealed();
  showModel("background", fmt::format("{}{}", counts ? "attackbg_" : "faction_bg", shownFaction(*sector_)));
  art_->part("view_full")->visible = !counts && !isConcealed();
  art_->part("view_full/locked")->visible = sector_->isLocked();
  art_->part("view_attack_raid")->visible = counts;
  if (!counts) return;
  const char* kind = sector_->isLocked(2) ? "raid" : "attack";
  const double until = double(waiting ? sector_->getStartTime() : sector_->getCloseTime());
  art_->text("view_attack_raid/timeleftlabel")
      ->setText(Global::_ln(fmt::format("galaxymap.{}_{}.text", kind, waiting ? "in" : "till")));
  art_->text("view_attack_raid/timeleft")
      ->setText(Utils::timeToCountDown(until - Global::server->getServerTime()));
}

void UISectorItem::isCurrentPosition(bool current) {
  art_->part("position")->visible = current;
  art_->image("jumpmark")->tint = current ? kOwnSectorTint : kWhite;
}

void UISectorItem::updatePlayerCount(const Value& count) {
  const int players = count["playercount"].number();
  art_->part("view_full/count")->visible = players > 0;
  art_->text("view_full/count/count")->setText(std::to_string(players));
  const double attack = count["attack_time"].real();
  const bool fight = attack > 0 && attack + kFightShown > Global::server->getServerTime();
  art_->part("view_full/fighticon")->visible = fight;
  for (const char* part : {"view_full/dominationicon", "view_full/site"}) art_->part(part)->visible = !fight;
}

}  // namespace quennary
