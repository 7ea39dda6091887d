#include "game/tutorial/script/fight_reminders.h"

#include "display/engine.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/progress/achievements/achievements.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/space/combat/action_handler.h"
#include "game/space/hud/bombs/bomb_launcher.h"
#include "game/space/hud/boosters/mobile_booster.h"
#include "game/space/hud/boosters/web_bars.h"
#include "game/space/hud/shared/own_ship.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/script/entity_guide.h"
#include "game/tutorial/script/hud_arrow.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "rules/combat.h"

namespace quennary {
namespace {

constexpr Duration kBombReminder = 5s;

DisplayObjectPtr repairKitButton() {
  const UIBaseBooster* bar = Global::gpuUI->existing<UIWebActions>();
  if (!bar) bar = Global::gpuUI->existing<UIMobileBooster>(0);
  return bar ? bar->getSlotDisplay(WeaponSlot::DEVICE_REPAIRKIT) : nullptr;
}

/// Of the first bombs on board; nullptr if there are none.
DisplayObjectPtr bombButton() {
  const auto* const bar = Global::gpuUI->existing<UIBombLauncher>();
  const Player* const ship = Global::getPlayer();
  if (!bar || !ship) return nullptr;
  for (const int id : BombLauncher::BOMB_SLOT_IDS)
    if (UIBombLauncherSlot* const slot = ammoOf(ship->weapons.getSlot(id)) > 0 ? bar->getSlot(id) : nullptr)
      return slot->shared_from_this();
  return nullptr;
}

}  // namespace

void FightReminders::watch() {
  Player* const ship = EntityGuide::flyingShip();
  if (!ship) return clear();
  place();
  if (!ship_.empty()) return;
  ship->ended.connect(ship_, [this] { clear(); });
  ship->actions().shieldCritical.connect(ship_, [this] { remindOfRepairKit(); });
  ship->weapons.fireCooling.connect(ship_, [this](const WeaponFireEvent& fired) {
    if (fired.weaponType != WeaponSlot::DEVICE_REPAIRKIT) return;
    if (!criticalRepairkitArrow.isVisible()) return;
    AmplitudeTracker::sendTutorialStep(13);
    criticalRepairkitArrow.hide();
  });
  if (!rules_.bombAtFights) return;
  Global::dispatcher->addEventListener(ship_, MusicEvent::FIGHT_STARTED, [this] {
    showBombArrow(false);
    Global::engine->clock.after(bomb_, kBombReminder, [this] { bombArrow.hide(); });
  });
}

void FightReminders::remindOfRepairKit() {
  if (Achievements::get().isComplete("fight_use_repairkit")) return;
  if (rules_.kitOnlyOnce && (kitShown_ || Global::world->sector.getCurrent()->isHome())) return;
  if (ammoOf(Global::getPlayer()->weapons.getSlot(WeaponSlot::DEVICE_REPAIRKIT)) == 0) return;
  kitShown_ = true;
  pointAtControl(criticalRepairkitArrow, "tutorialarrow.use_repairkit.text", repairKitButton());
}

void FightReminders::remindOfBomb() { showBombArrow(true); }

void FightReminders::showBombArrow(bool reports) {
  bomb_.reset();
  bombArrow.hide();
  pointAtControl(bombArrow, "tutorialarrow.use_bomb.text", bombButton());
  Global::gpuUI->get<UIBombLauncher>().on(bomb_, "bombarmed", [this, reports](Event&) {
    if (reports) AmplitudeTracker::sendTutorialStep(4);
    bombArrow.hide();
    bomb_.reset();
  });
}

void FightReminders::place() {
  if (criticalRepairkitArrow.isVisible()) pointAtControl(criticalRepairkitArrow, {}, repairKitButton());
  if (bombArrow.isVisible()) pointAtControl(bombArrow, {}, bombButton());
}

void FightReminders::clear() {
  ship_.reset();
  bomb_.reset();
  criticalRepairkitArrow.hide();
  bombArrow.hide();
}

}  // namespace quennary
