#include "game/space/outposts/outpost.h"

#include "display/engine.h"
#include "game/assets/language/localization.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/space/outposts/outpost_collector.h"
#include "game/space/outposts/outpost_levels.h"
#include "game/space/outposts/outpost_looks.h"
#include "game/space/outposts/outpost_menu.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/outposts/transfers/material_transfer_window.h"
#include "game/space/outposts/waves/new_wave_begins.h"
#include "game/space/outposts/waves/wave_display.h"
#include "game/space/ships/player.h"
#include "game/space/travel/jump.h"
#include "game/space/travel/training_sector_alert.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/lesson_effects.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "rules/outposts.h"

namespace quennary {
namespace {

constexpr Duration kOutpostNearing = 250ms, ALERT_DELAY = 60s, kUntilPiratesWon = 4s;

/// By the outpost's type; empty for silence.
struct OutpostSounds {
  std::string_view started, finished, destroyed;
};
constexpr OutpostSounds kOutpostSounds[] = {{},
                                            {},
                                            {"Outpost_01", "Outpost_02", "Outpost_07"},
                                            {"", "", "Outpost_07"},
                                            {"Outpost_01", "Outpost_02", "Outpost_07"},
                                            {"Outpost_03", "Outpost_04", "Outpost_08"},
                                            {"Outpost_01", "", "Outpost_07"},
                                            {"", "", "Outpost_07"}};

const OutpostSounds& soundsOf(const OutpostModel& outpost) {
  const auto type = size_t(outpost.getType());
  return kOutpostSounds[type < std::size(kOutpostSounds) ? type : 0];
}

void playOutpostSound(std::string_view sound) {
  if (!sound.empty()) Global::sounds->play(sound, SoundManager::MID_VOLUME);
}

/// The first lessons are about other things in its sector.
bool isHiddenByTutorial() {
  return Global::basePlayer->isInTutorial() && isInLesson(LessonEffect::hidesOutposts);
}

}  // namespace

OutPost::OutPost(Engine& engine, Value data) : Entity(engine, std::move(data), EntityKind::outpost) {
  bindModel();
  isTargetable = true;
  addMenu();
  listenToNotices();
  listenToUpgrades();
  Global::localization->updateText.connect(scope_, [this] { addMenu(); });
  engine.clock.every(scope_, kOutpostNearing, [this] { checkNearing(); });
  showShield();
  Global::dispatcher->dispatch(OutpostEvent::SHIELD_UPDATE, {});
  Global::world->part<Jump>().afterJump(scope_, UINewWaveBegins::showPirateHint);
  if (isHiddenByTutorial()) hide();
}

OutPost::~OutPost() { display().clearUI(); }

void OutPost::addMenu() {
  menu_ = std::make_shared<UIOutpostMenu>(*this);
  display().setUI(menu_);
  setState();
}

void OutPost::bindModel() {
  Sector& sector = *Global::world->sector.getCurrent();
  // Entities wait in a queue while a sector loads, and news of the outpost may have overtaken this one.
  const auto known = sector.getOutpost();
  if (known && known->getId() == getShipId() &&
      known->data["revision"].integer() > data_["revision"].integer())
    for (const auto& [key, value] : known->data.entries()) data_.set(key, value);
  sector.updateOutpost(data_);
  model_ = sector.hasOutpost() ? sector.getOutpost() : std::make_shared<OutpostModel>(data_);
  model_->update(data_, this);
  model_->updated.connect(scope_, [this] { showPlate(); });
}

void OutPost::listenToNotices() {
  const auto on = [this](Notice<OutpostEvent> notice, void (OutPost::*handler)()) {
    Global::dispatcher->addEventListener(scope_, notice, [this, handler](const OutpostEvent& event) {
      if (event.outPostId != model_->getId()) return;
      changeShield(model_->getShield(), model_->getMaxShield());
      (this->*handler)();
    });
  };
  on(OutpostEvent::CONSTRUCTION_STARTED, &OutPost::onConstructionStarted);
  on(OutpostEvent::CONSTRUCTION_FINISHED, &OutPost::onConstructionFinished);
  on(OutpostEvent::DESTROYED, &OutPost::onDestruction);
}

void OutPost::listenToUpgrades() {
  SmartfoxManager& server = *Global::server;
  server.addExtensionListener(scope_, "onOutpostUpgradeStarted", [this](const Value& news) {
    if (!news.has("end_time")) return;  // a refusal
    playOutpostSound("Outpost_09");
    model_->startUpgrading(news["end_time"].integer(), news["level"].number());
    menu_->updateReadyOptions();
  });
  server.addExtensionListener(scope_, "onOutpostUpgradeFinished", [this](const Value& news) {
    if (news["outpost_id"].number() != model_->getId()) return;
    model_->endUpgrading(news["level"].number());
    playOutpostSound("Outpost_10");
    changeShield(news["outpost_shield"].number(), news["outpost_maxshield"].number());
    if (!isInvisible())
      engine_.motion.tween(scope_, display().getLayerContainer()).from("alpha", 0).to("alpha", 1);
    setState();
    AmplitudeTracker::send(AmplitudeTracker::EVENT_STATION_CONSTRUCTED);
  });
  server.addExtensionListener(scope_, "onOutpostUpgradeSpeededUp", [this](const Value& news) {
    if (!succeeded(news)) return;
    model_->speedUpUpgrading(news["end_time"].integer(), news["turbo_times"].number());
    menu_->showProgress();
  });
  server.addExtensionListener(scope_, "onOutpostConstructionSpeededUp", [this](const Value& news) {
    if (!news.has("end_time")) return;  // a refusal
    model_->speedUpConstruction(news["end_time"].integer());
    menu_->showProgress();
  });
}

int OutPost::getFaction() const { return model_->getOwnerFaction(); }

int OutPost::getUsedStorageSpace() const {
  return Global::basePlayer->part<OutpostCollector>().getCollectableOutpostVolume(model_->getId());
}

int OutPost::getMaximumFeeStorageSpace() const {
  return OutpostUpgradeBlueprints::of(*model_).getMaxOwnerFee();
}

void OutPost::showPlate() { display().getInfoHud().setName(outpostPlate(*model_)); }

void OutPost::setState() {
  // The plate's place depends on its style, and is set when the art is there, which may be at once.
  showPlate();
  const std::string art =
      outpostArt(*model_, model_->getLevel(), Global::world->sector.getCurrent()->getMaxSize());
  if (art != display().currentDisplay()) display().setDisplay(art);
  setMarker(outpostMarker(*model_));
  chooseMenu();
}

void OutPost::chooseMenu() {
  const OutpostCondition condition = conditionOf(*model_);
  const int type = model_->getType();
  menu_->showChoice(outpostMenuChoice(type, condition, OutpostViewer::of(*model_)));
  if (condition == OutpostCondition::destroyed && type == OutpostModel::PIRATE) buildMenuOpen();
  if (condition == OutpostCondition::construction && type != OutpostModel::BATTLESTAR) constructionStart();
  if (isInvisible()) menu_->disable();
}

void OutPost::checkNearing() {
  const Player* const ship = Global::getPlayer();
  if (!ship) return;
  near_ = ship->position.distanceTo(position) < outpost_rules::kReach;
  if (near_) return menu_->show();
  if (getCurrentShield() > 0) menu_->hide();
  if (auto* const window = Global::gpuUI->existing<UIMaterialTransferGpu>()) window->hideOutOfReach();
}

void OutPost::update(bool slow) {
  Entity::update(slow);
  menu_->place(near_);
}

void OutPost::hide() {
  setInvisible(true);
  menu_->disable();
}

void OutPost::unHide() {
  setInvisible(false);
  chooseMenu();
}

void OutPost::changeShield(int shield, int most) {
  setMaxShield(most, true);
  model_->data.set("maxshield", most);
  setShield(shield);
}

void OutPost::setShield(int shield) {
  const bool hurt = shield < getCurrentShield();
  Entity::setShield(shield);
  model_->data.set("shield", shield);
  showShield();
  Global::dispatcher->dispatch(OutpostEvent::SHIELD_UPDATE, {});
  if (hurt) raiseShieldAlert();
}

void OutPost::raiseShieldAlert() {
  if (model_->isHostile() || hasFullShield()) return;
  const double part = double(getCurrentShield()) / getMaximumShield();
  const size_t band = part <= 0.25 ? 0 : part <= 0.5 ? 1 : 2;
  const Duration now = engine_.clock.now();
  if (now - alertedAt_[band] <= ALERT_DELAY) return;
  alertedAt_[band] = now;
  if (band > 0 && getFaction() != Global::basePlayer->getFactionId()) return;
  constexpr Notice<OutpostEvent> kAlerts[] = {OutpostEvent::SHIELD_CRITICAL, OutpostEvent::SHIELD_DANGER,
                                              OutpostEvent::SHIELD_UNDER_ATTACK};
  if (band == 2) playOutpostSound("Notifications_01");
  Global::dispatcher->dispatch(kAlerts[band], {.outpost = model_.get()});
}

void OutPost::onConstructionStarted() {
  Global::dispatcher->dispatch(OutpostEvent::CHANGED_TYPE, {});
  playOutpostSound(soundsOf(*model_).started);
  if (model_->getType() == OutpostModel::PIRATE_PLAYER)
    AmplitudeTracker::send(AmplitudeTracker::EVENT_ASTERIODS_SPAWNED);
  setState();
}

void OutPost::onConstructionFinished() {
  Global::dispatcher->dispatch(OutpostEvent::CHANGED_TYPE, {});
  if (model_->getType() == OutpostModel::PIRATE && Global::getPlayer())
    engine_.clock.after(scope_, kUntilPiratesWon, [] {
      if (Global::getSector()->getCurrent()->hasPirateOutpost())
        Global::gpuUI->get<UIWaveDisplay>().showPiratesWon();
    });
  if (model_->getType() == OutpostModel::PIRATE_PLAYER) {
    const bool barren = Global::world->sector.getCurrent()->getPrimaryMaterial().empty();
    Global::gpuUI->get<UITrainingSectorAlert>().show(barren ? "asteroidsspawned_nomaterials"
                                                            : "asteroidsspawned");
  }
  playOutpostSound(soundsOf(*model_).finished);
  setState();
  AmplitudeTracker::send(AmplitudeTracker::EVENT_STATION_CONSTRUCTED);
}

void OutPost::onDestruction() {
  setState();
  playOutpostSound(soundsOf(*model_).destroyed);
  AmplitudeTracker::send(AmplitudeTracker::EVENT_STATION_DESTROYED);
}

}  // namespace quennary
