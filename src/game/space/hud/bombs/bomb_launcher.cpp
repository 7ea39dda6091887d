#include "game/space/hud/bombs/bomb_launcher.h"

#include <algorithm>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/angles.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/space/effects/combat_text_manager.h"
#include "game/space/effects/sector_effects.h"
#include "game/space/hud/bombs/build_slots.h"
#include "game/space/hud/shared/own_ship.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"
#include "game/station/frame/station_data.h"
#include "game/windows/gamepad/gamepad.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr float kTargeterRadius = 300, kRingDegrees = 2;  // as drawn; turned in each frame
constexpr float kRangeOnScreen = 0.6f;                    // of its height
constexpr float kBelowScreen = 200;
constexpr Point kBombHint{190, 56};
constexpr double kArmingZoomSeconds = 0.4, kReturnZoomSeconds = 1;
constexpr Duration kZoomBackDelay = 2500ms;

}  // namespace

BombLauncher::BombLauncher(UIBombLauncher& view) : view_(view) {
  whenShipReady(scope_, [this](Player& ship) { buildBar(ship); });
  Global::dispatcher->addEventListener(scope_, AmmoUpdateEvent::UPDATE, [this] { updateAmmo(); });
  Global::world->effects->ownBombReady.connect(scope_, [this](int slot, bool& waits) {
    if (const UIBombLauncherSlot* const shown = view_.getSlot(slot)) waits = !shown->waitForAction;
  });
  whenFlightEnds(scope_, [this] { coolAgain_.clear(); });
  if (Global::gamepad->hasGamePad())
    Global::gamepad->setRTChangeListener(
        scope_, [this] { holdPadTrigger(Global::gamepad->getInputValue("right_trigger") > 0); });
}

void BombLauncher::holdPadTrigger(bool held) {
  if (std::exchange(padLaunchHasStarted_, held) == held) return;
  for (const char* action : {"stick_right_x", "stick_right_y", "stick_right_press"})
    if (held)
      Global::gamepad->pauseActionTrackingDispatcher(action);
    else
      Global::gamepad->resumeActionTrackingDispatcher(action);
  if (!held) {
    if (!view_.checkFire()) view_.deactivatePadSelection();
    return;
  }
  view_.activatePadSelection();
  if (Player* const ship = Global::getPlayer()) {
    ship->weapons.requestAutoFireStop();
    ship->crosshair().hide();
  }
}

void BombLauncher::buildBar(Player& ship) {
  ship_.reset();
  ship.weapons.fireCooling.connect(ship_, [this](const WeaponFireEvent& event) {
    coolAgain_[event.weaponType] = event.cooldownTime;
    if (UIBombLauncherSlot* const shown = view_.getSlot(event.weaponType))
      shown->setCoolDown(event.cooldownTime);
  });
  const bool hadNone = !view_.hasAmmo();
  view_.clearSlots();
  bombs_ = 0;
  for (const int id : BOMB_SLOT_IDS) {
    const DActionSlot* const slot = ship.weapons.getSlot(id);
    if (ammoOf(slot) <= 0) continue;
    bombs_ += ammoOf(slot);
    view_.addSlot(id, slot->name, ammoOf(slot), slot->max_range);
    if (coolAgain_[id] > Global::server->getServerTime()) view_.getSlot(id)->setCoolDown(coolAgain_[id]);
  }
  view_.arrangeSlots();
  // At the start the towers may have come first. They are one press away.
  if (hadNone && view_.hasAmmo()) view_.display();
}

void BombLauncher::updateAmmo() {
  Player* const ship = Global::getPlayer();
  if (!ship) return;
  int left = 0;
  for (const int id : BOMB_SLOT_IDS) {
    const int ammo = ammoOf(ship->weapons.getSlot(id));
    if (UIBombLauncherSlot* const shown = view_.getSlot(id)) shown->setAmmo(ammo);
    left += ammo;
  }
  if (std::exchange(bombs_, left) == 0 || left > 0) return;
  // The lessons load bombs onto ships that can't take any yet.
  const bool locked =
      Global::basePlayer->part<StationData>().isSlotPositionLocked(ship->getShipBlueprint(), "nuclear", 0);
  ship->notify(locked ? "notify.last_bomb_locked.text" : "notify.last_bomb.text");
}

UIBombLauncher::UIBombLauncher()
    : SlotBar(Global::models->getClip("bombtarget"), "tutorial.help.nuclearbomb"), controller(*this) {
  name = "bombs";
  const DisplayObjectPtr ring = static_cast<ClipSprite&>(*targeter_).part("ring");
  ring->centrePivot();
  ring->moveTo(0, 0);
  whenShipReady(scope_, [this](Player&) { ui->y = hasFoughtFirstFight() ? 0 : kBelowScreen; });
  Global::world->cleared.connect(scope_, [this] { zoom_.reset(); });
}

SlotBar* UIBombLauncher::otherBar() const { return Global::gpuUI->existing<UIBuildSlots>(); }

void UIBombLauncher::addSlot(int slot, std::string_view iconName, int amount, int range) {
  SlotBar::addSlot(make<UIBombLauncherSlot>(slot, iconName, range), amount);
}

bool UIBombLauncher::arm(LauncherSlot& slot) {
  if (slot.id == blockedSlot_) return false;
  const float range = float(std::max(1, getSlot(slot.id)->range));
  // A bomb without a blast radius of its own hits all of its range.
  const Value& bomb = Global::getPlayer()->weapons.getSlot(slot.id)->blueprint.getData();
  targeter_->setScale(float(bomb["radius"].real(range)) / kTargeterRadius);
  Camera& camera = Global::world->camera;
  zoom_.reset();
  camera.tweenZoomValue(zoom_, Camera::scaleToZoom(camera.screen().y * kRangeOnScreen / (2 * range)),
                        kArmingZoomSeconds, [] {});
  hint_.setVisible(false);
  return true;
}

Point UIBombLauncher::aim(const LauncherSlot& slot, Point world) {
  static_cast<ClipSprite&>(*targeter_).part("ring")->rotation += kRingDegrees * float(MathUtils::DEG_TO_RAD);
  const Player* const ship = Global::getPlayer();
  if (!ship) return world;
  // The server lets no bomb fly further than its range.
  Vector2D way = Vector2D{world.x, world.y} - ship->position;
  way.truncate(getSlot(slot.id)->range);
  return (ship->position + way).toPoint();
}

void UIBombLauncher::launch(LauncherSlot& slot, Point screen) {
  const Camera& camera = Global::world->camera;
  const Point way = screen - camera.centre(), world = camera.projectToWorld(screen);
  getSlot(slot.id)->fire(std::atan2(way.y, way.x) + FrameAngle::kTurn / 4);
  Global::requests->doActionOnXY(slot.id, int(world.x), int(world.y));
  Global::engine->clock.after(zoom_, kZoomBackDelay, [this] { zoomBack(); });
  hint_.reappear();
}

void UIBombLauncher::disarmed() {
  zoomBack();
  hint_.reappear();
}

void UIBombLauncher::zoomBack() {
  zoom_.reset();
  if (Player* const ship = Global::getPlayer()) ship->weapons.fitZoom(kReturnZoomSeconds);
}

void UIBombLauncher::activatePadSelection() {
  for (const auto& [action, step] : {std::pair("dpad_left", -1), std::pair("dpad_right", 1)})
    Global::gamepad->addButtonTrigger(padSelection_, action, [this, step](bool pressed) {
      if (pressed) movePadSelection(step);
    });
}

void UIBombLauncher::movePadSelection(int step) {
  std::vector<int> choices{0};  // the first stands for none, so that the player can change their mind
  for (const auto& [id, slot] : slotDisplays_)
    if (slot->takesPresses() && id != blockedSlot_) choices.push_back(id);
  const auto count = std::ssize(choices), at = std::ranges::find(choices, padSlot_) - choices.begin();
  if (UIBombLauncherSlot* const last = getSlot(padSlot_)) last->deactivateWithPadOption();
  padSlot_ = choices[size_t((at + step + count) % count)];
  if (UIBombLauncherSlot* const next = getSlot(padSlot_)) next->activateWithPadOption();
}

void UIBombLauncher::deactivatePadSelection() {
  padSelection_.reset();
  if (UIBombLauncherSlot* const chosen = getSlot(std::exchange(padSlot_, 0)))
    chosen->deactivateWithPadOption();
}

bool UIBombLauncher::checkFire() {
  UIBombLauncherSlot* const chosen = getSlot(padSlot_);
  if (!chosen || !mayLaunch(*chosen)) return false;
  const Point stick{Global::gamepad->getInputValue("stick_right_x"),
                    Global::gamepad->getInputValue("stick_right_y")};
  const Point world = Global::getPlayer()->position.toPoint() + stick * float(chosen->range);
  chosen->fire(std::atan2(stick.y, stick.x) + FrameAngle::kTurn / 4);
  Global::requests->doActionOnXY(chosen->id, int(world.x), int(world.y));
  deactivatePadSelection();
  raise("bombfired");
  return true;
}

void UIBombLauncher::hideForTutorial() { ui->y = kBelowScreen; }

void UIBombLauncher::showForTutorial() {
  ui->y = 0;
  glow(scope_, ui);
}

void UIBombLauncher::showInfoForTutorial() { hint_.show(*this, "tutorial.help.nuclearbomb", kBombHint); }

}  // namespace quennary
