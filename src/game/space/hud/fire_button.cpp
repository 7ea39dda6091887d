#include "game/space/hud/fire_button.h"

#include <algorithm>
#include <cmath>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/core/loop.h"
#include "game/space/hud/own_ship.h"
#include "game/space/world/game_world.h"
#include "game/windows/toolkit/click_and_touch.h"

namespace quennary {
namespace {

constexpr float kHold = 139;  // how long its bar is when full

}  // namespace

FireButton::FireButton(int slot) : slot_(slot), art_(add(Global::models->getClip("UI_FIREBUTTON"))) {
  name = Name("weapon" + std::to_string(slot));
  art_->visible = false;
  for (const char* part : {"btn", "frame"}) art_->part(part)->touchable = false;
  sweep_ = art_->get<Container>("btn/cooldown_container")
               ->add(make<FrameClip>(Global::models->getCollection("UI_FIREBUTTON_COOLDOWN")));
  sweep_->visible = false;

  DisplayObject& trigger = *art_->part("trigger");
  ClickAndTouchGpu::add(scope_, trigger, ON_PRESSED, [this](TouchEvent&) {
    if (WeaponController* const own = weapons()) own->activateWeapon(slot_);
  });
  for (const TouchKind kind : {ON_OVER, ON_OUT})
    ClickAndTouchGpu::add(scope_, trigger, kind, [this, kind](TouchEvent&) {
      over_ = kind == ON_OVER;
      update();
    });
  follow(
      scope_, ship_, [this] { newShip(); }, [this] { update(); });
  Global::loop->add(scope_, [this] { sweep(); });
}

void FireButton::newShip() {
  WeaponController* const own = weapons();
  art_->visible = own && own->getSlot(slot_);
  slid_ = false;
  ammunition_.clear();
  if (!art_->visible) return;
  if (own->currentAutoFireType() == WeaponSlot::NONE) own->activateWeapon(slot_, true);
  const auto holder = art_->get<Container>("btn/weaponcontainer");
  holder->clear();
  holder->add(Global::models->getDisplay(own->getSlot(slot_)->name))->centrePivot();
  update();
}

void FireButton::update() {
  const WeaponController* const own = weapons();
  if (!own || !art_->visible) return;
  const bool before = std::exchange(active_, own->currentAutoFireType() == slot_);
  for (const bool red : {false, true})
    for (const bool over : {false, true})
      art_->part(std::string("btn/") + (red ? "red" : "blue") + (over ? "_highlight" : "_normal"))->visible =
          red == active_ && over == over_;
  if (active_ != before || !std::exchange(slid_, true)) {
    FrameClock& motion = Global::engine->motion;
    sliding_.reset();
    motion.tween(sliding_, art_->part("btn"), 0.3).to("x", active_ ? -150 : -130);
    motion.tween(sliding_, art_->part("frame"), 0.3).to("x", active_ ? -77 : -56);
  }

  const int grade = gradeOf(*own, slot_), count = ammunition(*own, slot_);
  const std::string kind = slot_ == WeaponController::WEAPON_ENERGY ? "energy" : "missile";
  const std::string icon = "ICON_" + kind + "_ammo" + std::to_string(grade);
  if (icon != std::exchange(ammunition_, icon)) {
    const auto holder = art_->get<Container>("frame/icon_container");
    holder->clear();
    holder->add(Global::models->getDisplay(icon))->centrePivot();
  }
  for (int i = 0; i < 4; ++i)
    art_->part("frame/infinity_" + std::to_string(i))->visible = count < 0 && i == grade;
  art_->part("frame/autofire")->visible = false;
  showCount(*art_->text("frame/amount"), count, grade);
}

void FireButton::sweep() {
  const WeaponController* const own = weapons();
  const double cooling = own && active_ ? own->cooling(slot_) : 0;
  sweep_->visible = cooling > 0;
  if (cooling > 0) sweep_->goTo(size_t((1 - cooling) * double(sweep_->frameCount() - 1)));
}

ActionBar::ActionBar() : art_(add(Global::models->getClip("UI_DEVICES_WEB"))) {
  name = "actions";
  art_->visible = false;
  for (const char* part : {"mining_active", "device_cooldown", "cargobar", "count"})
    art_->part(part)->touchable = false;
  const auto press = [this](const char* button, std::function<void(WeaponController&)> does) {
    ClickAndTouchGpu::add(scope_, *art_->button(button), ON_PRESSED, [does = std::move(does)](TouchEvent&) {
      if (WeaponController* const own = weapons()) does(*own);
    });
  };
  press("btn_mining", toggleMining);
  press("btn_repair", [](WeaponController& own) { own.requestFire(WeaponController::DEVICE_REPAIRKIT); });
  follow(
      scope_, ship_, [this] { newShip(); }, [this] { update(); });
  Global::loop->add(scope_, [this] {
    const WeaponController* const own = weapons();
    showCooling(*art_->part("device_cooldown"), own ? own->cooling(WeaponController::DEVICE_REPAIRKIT) : 0);
  });
}

void ActionBar::newShip() {
  const WeaponController* const own = weapons();
  art_->visible = own;
  if (!own) return;
  art_->button("btn_mining")->setEnabled(own->getSlot(WeaponController::DEVICE_MINING));
  art_->button("btn_repair")->setEnabled(own->getSlot(WeaponController::DEVICE_REPAIRKIT));
  update();
}

void ActionBar::update() {
  const WeaponController* const own = weapons();
  if (!own) return;
  constexpr int kKit = WeaponController::DEVICE_REPAIRKIT;
  art_->part("mining_active")->visible = own->currentAutoFireType() == WeaponController::DEVICE_MINING;
  showCount(*art_->text("count"), ammunition(*own, kKit), gradeOf(*own, kKit));
  const Player& ship = *Global::world->player;
  art_->clip("cargobar")->setClipWidth(kHold * cargoPart(ship));
}

}  // namespace quennary
