#include "game/space/travel/menus/jumpgate_menu.h"

#include <cmath>

#include "base/log.h"
#include "display/engine.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/transfers.h"
#include "game/progress/achievements/achievements.h"
#include "game/social/alliances/alliance_controller.h"
#include "game/social/alliances/space/stock_windows.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/map/world_map.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/ships/player.h"
#include "game/space/travel/jump.h"
#include "game/space/travel/jumpgate.h"
#include "game/space/travel/menus/jump_dialogs.h"
#include "game/space/travel/training_sector_alert.h"
#include "game/space/travel/travel.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/lesson_effects.h"
#include "game/windows/gamepad/gamepad.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "rules/travel.h"

namespace quennary {
namespace {

constexpr char kArt[] = "UI_JUMPGATE_HUD";
constexpr Point kBesideGate{80, 80};
constexpr Duration kHitLock = std::chrono::seconds(travel_rules::kHitLockSeconds), kHitTick = 100ms;

/// Plain transfer outposts can't be lost, so nothing is risked by leaving them.
bool hasTransfersHere() {
  const auto& outpost = Global::world->sector.getCurrent()->getOutpost();
  return outpost && outpost->getType() != OutpostModel::TRANSFER &&
         Global::basePlayer->part<MaterialTransfers>().getNumActiveSlotsInOutpost(outpost->getId()) > 0;
}

/// Whether the player's fight group has started and is away from home.
bool isAwayWithGroup() {
  const Sector& sector = *Global::world->sector.getCurrent();
  const GroupPtr& group = Global::getGroupController()->getCurrentGroup();
  return group && group->hasStarted() && !sector.isHome() && !sector.isPVPMatchSector();
}

/// The leaders of an alliance lock the gate of the sector in which its finished battlestar stands.
bool mayLockGate() {
  const Sector& sector = *Global::world->sector.getCurrent();
  return sector.isBattleStarSector() && !sector.isLocked() && AllianceController::get().isAdmin() &&
         sector.getOutpost()->getAllianceId() == Global::basePlayer->getAllianceId() &&
         !sector.getOutpost()->isUnderConstruction();
}

}  // namespace

UIJumpGateMenu::UIJumpGateMenu(Jumpgate& gate)
    : WorldMenu(gate, kArt, kBesideGate), gate_(gate), barWidth_(art_->part("timelock/bar")->width()) {
  onPressed("btn1", "option1_label", [this] { use(); });
  onPressed("lockbtn", "lockbtn_label", [this] {
    if (isAwayWithGroup())
      refit();
    else
      Global::gpuUI->get<UIInstallJumpgateLock>().show();
  });
}

bool UIJumpGateMenu::isLocked() const { return !isHidden() && art_->part("timelock")->visible; }

void UIJumpGateMenu::show() {
  if (isGateClosedByLesson()) return hide();
  const Player* const ship = Global::getPlayer();
  if (!ship || Global::world->part<Jump>().isUnderWay()) {
    question_.reset();
    return hide();
  }
  const GroupPtr& group = Global::getGroupController()->getCurrentGroup();
  if (!ship->isReady() && group && group->isPvEInstance()) return;
  setLabel("actionslabel", "space.jumpgate_options.text");
  setLabel("timelock/transferlabel", "space.jumpgate_unlocking_block_timer.text");
  arrange();
  if (!unfold()) return;
  jumpPriceConfirmed_ = -1;
  Global::gamepad->addGpuTrigger(whileOpen_, art_->part("btn1"), "action_down");
  Global::engine->clock.every(whileOpen_, kHitTick, [this] { arrange(); });
}

void UIJumpGateMenu::arrange() {
  const Duration left = hitLockLeft();
  const bool locked = left > 0s;
  art_->part("timelock")->visible = locked;
  for (const char* part : {"btn1", "option1_label"}) art_->part(part)->visible = !locked;
  for (const char* part : {"lockbtn", "lockbtn_label"}) art_->part(part)->visible = false;
  fitGroundTo("btn1");
  if (!locked) return setDefaultMenuArrange();
  const double seconds = std::chrono::duration<double>(left).count();
  const double passed = 1 - seconds / std::chrono::duration<double>(kHitLock).count();
  art_->part("timelock/bar")->setMask(Rect{0, 0, barWidth_ * float(passed), art_->part("btn1")->height()});
  art_->text("timelock/time_label")->setText(Utils::timeToCountDown(std::ceil(seconds) * 1000, true));
}

void UIJumpGateMenu::setDefaultMenuArrange() {
  const bool away = isAwayWithGroup();
  setLabel("option1_label", away ? "space.use_gate_and_leave_fg.text" : "space.use_jumpgate_button.text");
  const bool hasSecondButton = away ? !Global::world->sector.getCurrent()->isInstanceSector() : mayLockGate();
  if (!hasSecondButton) return;
  setLabel("lockbtn_label", away ? "space.use_jumpgate_to_refit.text" : "alliance.lock_gate_button.text");
  for (const char* part : {"lockbtn", "lockbtn_label"}) art_->part(part)->visible = true;
  fitGroundTo("lockbtn");
}

void UIJumpGateMenu::use(bool skipTransferCheck, bool skipCargoCheck) {
  Player* const ship = Global::getPlayer();
  if (!ship) return logWarning("travel", "not found player or player disposed");
  if (isBlocked_) return logWarning("travel", "Jumpgate button is blocked");
  // The warnings call this again later, when the ship may have drifted off or been hit.
  if (!isShipNear() || hitLockLeft() > 0s) return;
  question_.reset();
  Travel& travel = ship->part<Travel>();
  if (gate_.isPvPJumpgate) {
    hide();
    return travel.startJumpSectorByName(gate_.model.toSectorName(), gate_.model.fromSectorName());
  }
  if (!skipTransferCheck && hasTransfersHere())
    return Global::gpuUI->get<UITransferJumpDialog>().show(question_, [this](bool skip) { use(skip); });
  const bool laden = jumpPriceConfirmed_ <= 0 && ship->cargo.getUsedCargoSpace() > 0;
  if (laden && !skipCargoCheck && !Achievements::get().isCurrentGoalTutorial())
    return Global::gpuUI->get<UICargoJumpDialog>().show(question_, [this, skipTransferCheck](int price) {
      jumpPriceConfirmed_ = price;
      use(skipTransferCheck, true);
    });
  hide();
  const GroupPtr group = Global::getGroupController()->getCurrentGroup();
  if (group && group->hasStarted() && Global::world->sector.getCurrent()->isHome()) {
    Global::gpuUI->get<UITrainingSectorAlert>().hide();
    Global::getGroupController()->rejoin(jumpPriceConfirmed_);  // drops the cargo itself, if it may jump
    return;
  }
  if (laden) travel.dropAllCargo();
  if (group) {
    if (group->hasStarted()) return Global::getGroupController()->flyHomeAlone(false, jumpPriceConfirmed_);
    group->end();
    Global::getGroupController()->leaveCurrent();
  }
  if (Global::world->sector.getCurrent()->isPVPMatchSector())
    return travel.startJumpHome(false, false, jumpPriceConfirmed_);
  Global::dispatcher->dispatch(JumpgateEvent::ON_JUMPGATE_USED, {});
  Global::map->showJumpMap(jumpPriceConfirmed_);
}

void UIJumpGateMenu::refit() {
  Player* const ship = Global::getPlayer();
  if (!ship) return;
  hide();
  ship->part<Travel>().dropAllCargo();
  Global::getGroupController()->flyHomeAlone(true);
}

}  // namespace quennary
