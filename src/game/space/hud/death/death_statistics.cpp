#include "game/space/hud/death/death_statistics.h"

#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/hud/shared/hud_widgets.h"
#include "game/space/travel/entry.h"
#include "game/space/world/game_world.h"
#include "game/windows/banners/honours.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "rules/combat.h"

namespace quennary {
namespace {

constexpr Duration kUntilScreen = 3s, kUntilButton = 3s, kAskAgain = 10s;
constexpr double kDarkening = 2, kScreenFade = 0.8;
constexpr float kDeathEmblem = 290;
constexpr int kWreckZoomStep = 4, kArrivalZoomStep = 1;

constexpr std::pair<const char*, const char*> kEarnings[] = {
    {"xpcount", "earn_xp"}, {"dompointcount", "earned_domination_points"}, {"cashcount", "earned_credits"}};

}  // namespace

UIDeathStatistics::UIDeathStatistics()
    : UIWindow({.name = "death",
                .art = "UI_SPACE_DEATH",
                .atlas = "results_dynamic",
                .closable = false,
                .layer = UILayer::classic,
                .blackout = 0.85f,
                .group = SCALEGROUP_ORIGINAL}) {
  Global::server->addExtensionListener(scope_, "onShipActivityStatistic",
                                       [this](const Value& news) { onStatistic(news["statistic"]); });
  Global::server->addExtensionListener(scope_, "onResetShipAfterDeath",
                                       [this](const Value& answer) { onReset(answer); });
  // Whichever way the player leaves the state: into space, into the station, or out of the game.
  const auto end = [this] {
    dying_.reset();
    hide();
  };
  Global::gamestate->changed.connect(scope_, [end] {
    if (!Global::gamestate->isInState(GAMESTATE_DEAD)) end();
  });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this, end] {
    retry_.reset();
    waitsForShip_ = false;
    end();
  });
}

void UIDeathStatistics::onStatistic(const Value& statistic) {
  GameStartup& state = *Global::gamestate;
  if (!state.isInState(GAMESTATE_SPACE) && !state.isInState(GAMESTATE_JUMP)) return;
  const GroupPtr group = Global::getGroupController()->getCurrentGroup();
  Global::dispatcher->dispatch(InputCommandEvent::RESET, {});
  state.setState(GAMESTATE_DEAD);
  dying_.reset();
  if (group) return Global::engine->clock.after(dying_, kUntilScreen, [this] { respawnPlayer(); });
  Global::world->camera.tweenZoomStep(kWreckZoomStep, kDarkening);
  Global::gpuUI->enableBlackout(dying_, 1, kDarkening, kDarkening);
  Global::engine->clock.after(dying_, kUntilScreen, [this, statistic] {
    // The ship is asked for first, so that a screen that fails can't leave the player dead.
    requestShip();
    Global::world->camera.zoomStep(kArrivalZoomStep);
    show(statistic);
    dying_.reset();
  });
}

void UIDeathStatistics::show(const Value& statistic) {
  statistic_ = statistic;
  leaving_ = false;
  open();
}

void UIDeathStatistics::build() {
  for (const auto& [field, key] : kEarnings)
    countUp(
        whileOpen_, statistic_[key].real(),
        [this, part = field](double earned) { setText(part, groupedCount(earned)); }, kScreenFade);
  for (const char* part : {"gobtn", "label", "progressanim", "loadinglabel"}) setVisible(part, false);
  setVisible("wear", wearsWhenLost(ownVisitor().blueprint));
  showScene(*ui, Scene::loss);
  showHonour(whileOpen_, *ui->clip("emblem"), Honour::defeat, kDeathEmblem);
  landEmblem(whileOpen_, ui->part("emblem"), *ui->clip("light"), kDefeatLight, 0.7f, kScreenFade / 2);
  Global::engine->motion.tween(whileOpen_, ui, kScreenFade).from("alpha", 0).to("alpha", 1);
  widenForFingers(*ui->button("gobtn"), {0.5f, 1});
  mainButton("gobtn", [this] { go(); });
  Global::engine->clock.after(whileOpen_, kUntilButton, [this] {
    for (const char* part : {"gobtn", "label"}) setVisible(part, true);
  });
}

void UIDeathStatistics::go() {
  for (const char* part : {"gobtn", "label"}) setVisible(part, false);
  for (const char* part : {"progressanim", "loadinglabel"}) setVisible(part, true);
  if (const auto spinner = std::dynamic_pointer_cast<FrameClip>(ui->part("progressanim"))) {
    spinner->play();
    Global::engine->motion.add(spinner);
  }
  leaving_ = true;
  if (waitsForShip_) return;
  if (Global::gamestate->isInState(GAMESTATE_DEAD)) Global::gamestate->setState(GAMESTATE_SPACE);
  hide();
}

void UIDeathStatistics::respawnPlayer() {
  requestShip();
  Global::gamestate->setState(GAMESTATE_SPACE);
}

void UIDeathStatistics::requestShip() {
  // A wreck whose last shot never arrived must not be taken for the next ship.
  if (!std::exchange(waitsForShip_, true)) Global::world->entities.clear();
  Global::requests->resetShipAfterDeath();
  Global::engine->clock.after(retry_, kAskAgain, [this] { requestShip(); });
}

void UIDeathStatistics::onReset(const Value& answer) {
  if (!std::exchange(waitsForShip_, false)) return;
  retry_.reset();
  AmplitudeTracker::send(AmplitudeTracker::EVENT_SHIP_DESTROYED);
  if (!succeeded(answer)) return Global::requests->enterStation();
  Global::requests->setShipReady();
  if (isOpen() && leaving_) go();
}

}  // namespace quennary
