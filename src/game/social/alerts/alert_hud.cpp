#include "game/social/alerts/alert_hud.h"

#include "controls/press.h"
#include "display/engine.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/social/alerts/alert_art.h"
#include "game/social/alerts/alert_cues.h"
#include "game/social/alerts/alert_splashes.h"
#include "game/social/alerts/alert_windows.h"
#include "game/social/alerts/faction_alert_controller.h"
#include "game/space/outposts/domination_controller.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/banners/announcements.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "rules/factions.h"

namespace quennary {
namespace {

constexpr Duration kBannerTime = 4s, kStatusTime = 4500ms;
constexpr Duration kUntilPanel = 3s, kUntilStartSplash = 4s, kUntilFleetPanel = 1s, kSplashTime = 3400ms;

/// The splashes belong to space.
bool isDocked() { return Global::gamestate->isInState(GAMESTATE_STATION); }

void offerReward() { Global::gpuUI->get<UIFactionAlertCollect>().offer(); }

/// Whose the sector's outpost was, if it lies in ruins. A ruin has no owner, so the event about its fall
/// doesn't tell good news from bad.
std::optional<int> ownerOfRuin(const std::string& name) {
  const SectorPtr sector = Global::getSector()->getSector(name);
  if (!sector || !sector->hasOutpost() || sector->getOutpost()->getOwnerFaction() != 0) return {};
  return sector->getOutpost()->getPreviousClaimFaction();
}

}  // namespace

void UINextFactionAlertTimer::show(double startTime) {
  hide();
  const auto tick = [this, startTime] {
    const double left = timeUntilAlert(startTime);
    if (left <= 0) return hide();
    art_->text("timecount")->setText(Utils::timeToCountDown(left, true, true));
  };
  art_->visible = true;
  onPress(shown_, *art_, [] { Global::gpuUI->get<UINextFactionAlert>().show(); });
  Global::engine->clock.every(shown_, 1s, tick);
  tick();
}

void UINextFactionAlertTimer::hide() {
  shown_.reset();
  art_->visible = false;
}

void UIActiveFactionAlert::show(double endTime) {
  hide();
  const auto tick = [this, endTime] {
    const double left = timeUntilAlert(endTime);
    if (left <= 0) return hide();
    art_->visible = !Global::basePlayer->isInTutorial();
    art_->text("timecount")->setText(Utils::timeToCountDown(left));
  };
  playAlertAnimation(shown_, art_->get<Container>("lamp"), "alertseq_small",
                     [](FrameClip& lamp) { lamp.scaleX = -1; });
  onPress(shown_, *art_->part("trigger"), [] { Global::gpuUI->get<UIFactionAlert>().show(); });
  Global::engine->clock.every(shown_, 1s, tick);
  tick();
}

void UIActiveFactionAlert::hide() {
  shown_.reset();
  art_->visible = false;
  art_->get<Container>("lamp")->clear();
  hideBanners();
}

void UIActiveFactionAlert::showUnderAttack(const Sector& sector) {
  showBanner("lost", "alert_sector_under_attack.text", sector.getName());
}

void UIActiveFactionAlert::showBanner(const char* banner, const char* titleKey, const std::string& sector) {
  if (sector.empty()) return;
  hideBanners();
  const auto shown = art_->clip(banner);
  shown->visible = true;
  shown->touchable = false;
  shown->text("title")->setText(Global::_ln(titleKey));
  shown->text("title2")->setText(alertSectorName(sector));
  Global::engine->clock.after(banner_, kBannerTime, [this] { hideBanners(); });
}

void UIActiveFactionAlert::hideBanners() {
  banner_.reset();
  for (const char* part : {"claimed", "lost"}) art_->part(part)->visible = false;
}

UIAlertInfo::UIAlertInfo(const std::shared_ptr<ClipSprite>& element, std::shared_ptr<ClipSprite> status)
    : status_(std::move(status)), next_(element->clip("next")), active_(element->clip("active")) {
  status_->visible = status_->touchable = false;
  hideAll();
  listen();
}

void UIAlertInfo::listen() {
  Dispatcher& dispatcher = *Global::dispatcher;
  const auto outsideTutorial = [&](auto notice, auto handler) {
    dispatcher.addEventListener(scope_, notice, [handler](const FactionAlertEvent& event) {
      if (!Global::basePlayer->isInTutorial()) handler(event);
    });
  };
  outsideTutorial(FactionAlertEvent::NEW, [this](const auto&) { showWaiting(); });
  outsideTutorial(FactionAlertEvent::STARTED, [this](const auto&) { onStarted(); });
  for (const auto notice : {FactionAlertEvent::ENDED_WIN, FactionAlertEvent::ENDED_LOST})
    outsideTutorial(notice, [this](const auto&) { onEnded(); });
  outsideTutorial(FactionAlertEvent::PROGRESS, [this](const FactionAlertEvent& event) {
    const int own = Global::basePlayer->getFactionId();
    if (event.faction == own)
      active_.showClaimed(event.sector);
    else if (ownerOfRuin(event.sector).value_or(own) != own)
      active_.showFreed(event.sector);
    else
      active_.showLost(event.sector);
  });
  dispatcher.addEventListener(
      scope_, FactionAlertEvent::DOMINATION_STATUS,
      [this](const FactionAlertEvent& event) { showStatus(event.faction, event.sector); });
  dispatcher.addEventListener(scope_, OutpostEvent::UNDER_ATTACK, [this](const OutpostEvent& event) {
    // Contested sectors have no owner, so there the outpost says whose they are.
    const SectorPtr sector =
        event.outpost ? Global::getSector()->getSector(event.outpost->getSector()) : nullptr;
    if (sector && (sector->getOwnerFaction() == Global::basePlayer->getFactionId() ||
                   sector->isClaimedByPlayerFaction()))
      active_.showUnderAttack(*sector);
  });
  dispatcher.addEventListener(scope_, AlertCue::FLEET_ARRIVED, [this] {
    hideAll();
    Global::gpuUI->get<UIFactionAlert>().hide();
    if (!isDocked()) make<UINewFactionAlert>(AlertKind::battleFleet)->announce();
  });
  dispatcher.addEventListener(scope_, ReadyEvent::CLIENT_READY, [this] { onClientReady(); });
  dispatcher.addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] { hideAll(); });
}

void UIAlertInfo::onClientReady() {
  if (!Global::basePlayer->isAfterFullTutorial()) return;
  const FactionAlertController& alert = FactionAlertController::get();
  if (alert.hasActiveAlert() && timeUntilAlert(alert.getStartTime()) < 0)
    Global::engine->clock.after(pending_, kUntilPanel, [this] { onCompleteStartedSplash(); });
  else
    showWaiting();
}

void UIAlertInfo::showWaiting() {
  hideAll();
  const FactionAlertController& alert = FactionAlertController::get();
  if (alert.hasAlert()) next_.show(alert.getStartTime());
  // The result is told first.
  if (!Announcements::get().isAnnounced(UIFactionAlertResult::kName)) offerReward();
}

void UIAlertInfo::onStarted() {
  Global::gpuUI->get<UINextFactionAlert>().hide();
  hideAll();
  const FactionAlertController& alert = FactionAlertController::get();
  const int kind = alert.getType();
  const bool fleet = kind == AlertKind::battleFleet;
  Global::engine->clock.after(pending_, fleet ? kUntilFleetPanel : kUntilStartSplash, [this, kind, fleet] {
    if (fleet || isDocked()) return onCompleteStartedSplash();
    make<UINewFactionAlert>(kind)->announce();
    Global::engine->clock.after(pending_, kSplashTime, [this] { onCompleteStartedSplash(); });
  });
  AmplitudeTracker::send(AmplitudeTracker::EVENT_FACTION_ALERT_ACTIVATED);
}

void UIAlertInfo::onCompleteStartedSplash() {
  const FactionAlertController& alert = FactionAlertController::get();
  if (!alert.hasAlert() || alert.isWon()) return;
  next_.hide();
  active_.show(alert.getEndTime());
}

void UIAlertInfo::onEnded() {
  hideAll();
  Global::gpuUI->get<UIFactionAlert>().hide();
  if (isDocked()) return offerReward();
  const FactionAlertController& alert = FactionAlertController::get();
  make<UIFactionAlertResult>(alert.getType(), alert.getWinningFaction(), offerReward)->announce();
}

void UIAlertInfo::showStatus(int faction, const std::string& sector) {
  const SectorPtr changed = Global::getSector()->getSector(sector);
  if (!changed || !changed->isPVPAllowed()) return;
  const std::array<int, 2> held = Global::getDomination()->getSectorStatus();
  const int own = Global::basePlayer->getFactionId();
  const std::optional<int> ruin = ownerOfRuin(sector);
  const bool lost = ruin ? *ruin == own : faction == faction::enemyOf(own);
  const char* const gained = ruin ? "domination.freed.text" : "domination.claimed.text";
  status_->text("faction1")->setText(std::to_string(held[0]));
  status_->text("faction2")->setText(std::to_string(held[1]));
  status_->text("sectorname")
      ->setText(changed->getDisplayName() + " " + Global::_ln(lost ? "domination.lost.text" : gained));
  status_->part("red")->visible = lost;
  status_->part("green")->visible = !lost;
  status_->visible = true;
  statusShown_.reset();
  Global::engine->clock.after(statusShown_, kStatusTime, [this] { status_->visible = false; });
}

void UIAlertInfo::hideAll() {
  pending_.reset();
  next_.hide();
  active_.hide();
}

}  // namespace quennary
