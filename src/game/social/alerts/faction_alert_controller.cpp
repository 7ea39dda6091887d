#include "game/social/alerts/faction_alert_controller.h"

#include <algorithm>

#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/notifications.h"
#include "game/social/alerts/alert_cues.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/world/sector_controller.h"

namespace quennary {

FactionAlertController::FactionAlertController(BasePlayer& player) : player_(player) {
  player.informed.connect(scope_, [this](const Value& information) {
    if (information["faction_alert"].isObject() && !player_.isInTutorial())
      update(information["faction_alert"]);
  });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] {
    nextAlert_ = {};
    clear();
  });
  for (const auto notice : {OutpostEvent::DESTROYED, OutpostEvent::CONSTRUCTION_FINISHED})
    Global::dispatcher->addEventListener(scope_, notice, [this](const OutpostEvent& event) {
      if (event.outpost && player_.isAfterFullTutorial()) onOutpostChanged(*event.outpost);
    });
  listen();
}

FactionAlertController& FactionAlertController::get() {
  return Global::basePlayer->part<FactionAlertController>();
}

void FactionAlertController::listen() {
  const auto afterTutorial = [this](ServerMessage message, auto handler) {
    Global::server->addExtensionListener(scope_, message, [this, handler](const Value& news) {
      if (player_.isAfterFullTutorial()) handler(news);
    });
  };
  afterTutorial("onFactionAlert", [this](const Value& news) { update(news["alert"], true); });
  afterTutorial("onFactionAlertStatus", [this](const Value& news) { readSectors(news["alert"]["sectors"]); });
  afterTutorial("onFactionAlertEnded",
                [this](const Value& news) { onEnded(news["winning_faction"].number()); });
  Global::server->addExtensionListener(scope_, "onFactionAlertCollected", [this](const Value& news) {
    if (refuses(news)) return;
    keyRewards_.clear();
    news["key_reward"].each([this](const Value& kind) { keyRewards_.push_back(kind.number()); });
    Global::dispatcher->dispatch(FactionAlertEvent::COLLECT, {});
  });
}

bool FactionAlertController::hasActiveAlert() const {
  return hasAlert() && Global::server->getServerTime() < getEndTime();
}

bool FactionAlertController::isWon() const { return hasAlert() && winningFaction_ == player_.getFactionId(); }

void FactionAlertController::update(const Value& record, bool isNew) {
  // An alert that is over without a reward holds nothing back, and a reward is never pushed aside.
  if (isNew && (isWon() || (hasActiveAlert() && nextAlert_.isNone()))) {
    nextAlert_ = record;
    return;
  }
  record_ = record;
  winningFaction_ = record["winning_faction"].number();
  started_ = false;
  readSectors(record["sectors"]);
  ticker_.reset();
  player_.clock.every(ticker_, 1s, [this] { tick(); });
  Global::dispatcher->dispatch(isNew ? FactionAlertEvent::NEW : FactionAlertEvent::UPDATE, {});
  const double left = getStartTime() - Global::server->getServerTime();
  if (isNew && left > 0)
    player_.part<NotificationController>().tellIfAsked(
        record_, "factionalert.title", Utils::timeToCountDown(left, true, true), "Notifications_09");
}

void FactionAlertController::next() {
  clear();
  if (const Value waiting = std::exchange(nextAlert_, {}); waiting.isObject()) update(waiting, true);
}

void FactionAlertController::clear() {
  record_ = {};
  winningFaction_ = 0;
  started_ = false;
  ticker_.reset();
  readSectors({});
}

void FactionAlertController::refresh() const { Global::requests->getFactionAlertStatus(); }

void FactionAlertController::readSectors(const Value& entries) {
  sectors_.clear();
  entries.each([this](const Value& entry) {
    sectors_.push_back(
        {entry["sector_name"].text(), entry["faction_1"].number(), entry["faction_2"].number()});
  });
  markSectors();
}

void FactionAlertController::markSectors() const {
  if (!Global::world) return;
  const bool active = hasActiveAlert();
  for (const SectorPtr& sector : Global::getSector()->getSectorList())
    sector->hasAlert = active && std::ranges::count(sectors_, sector->getName(), &AlertSector::sector) > 0;
}

void FactionAlertController::tick() {
  if (!player_.isAfterFullTutorial()) return;
  markSectors();
  if (started_ || winningFaction_ != 0 || !hasActiveAlert() ||
      Global::server->getServerTime() <= getStartTime())
    return;
  started_ = true;
  Global::dispatcher->dispatch(FactionAlertEvent::STARTED, {});
}

void FactionAlertController::onEnded(int winner) {
  // Behind a reward that waits, it is the queued alert that has ended.
  if (isWon()) {
    nextAlert_ = {};
    return;
  }
  if (getType() == AlertKind::battleFleet) {
    Global::dispatcher->dispatch(AlertCue::FLEET_ARRIVED, {});
    return next();
  }
  // After a login shortly before the end, the ticker may not have seen the start.
  const bool begun = started_ || (hasAlert() && Global::server->getServerTime() > getStartTime());
  if (!begun) return;
  winningFaction_ = winner;
  started_ = false;
  if (isWon()) return Global::dispatcher->dispatch(FactionAlertEvent::ENDED_WIN, {});
  Global::dispatcher->dispatch(FactionAlertEvent::ENDED_LOST, {});
  next();
}

void FactionAlertController::onOutpostChanged(const OutpostModel& outpost) const {
  const FactionAlertEvent event{outpost.getOwnerFaction(), outpost.getSector()};
  if (!started_ || std::ranges::count(sectors_, event.sector, &AlertSector::sector) == 0)
    return Global::dispatcher->dispatch(FactionAlertEvent::DOMINATION_STATUS, event);
  Global::dispatcher->dispatch(
      sectors_.size() == 1 ? FactionAlertEvent::DOMINATION : FactionAlertEvent::PROGRESS, event);
}

}  // namespace quennary
