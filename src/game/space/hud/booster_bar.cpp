#include "game/space/hud/booster_bar.h"

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/connection/requests.h"
#include "game/core/loop.h"
#include "game/space/hud/own_ship.h"
#include "game/windows/toolkit/click_and_touch.h"

namespace quennary {
namespace {

constexpr int kBombs[] = {7, 8, 9, 10, 17, 18, 19, 20, 21, 22, 23, 25, 26};
constexpr float kRing = 300;  // its radius as drawn

}  // namespace

BoosterBar::BoosterBar() : LayoutGroup(row(4)) {
  name = "boosters";
  all_ = {{15, "INVISIBLE", "CloakBooster", {}},
          {13, "SPEED", "SpeedBooster", {}},
          {11, "SHIELD", "ShieldBooster", {}},
          {12, "DAMAGE", "DamageBooster", {}},
          {14, "COOLDOWN", "CooldownBooster", {}}};
  follow(
      scope_, ship_, [this] { newShip(); }, [this] { update(); });
  Global::loop->add(scope_, [this] { step(); });
}

void BoosterBar::newShip() {
  clear();
  WeaponController* const own = weapons();
  for (Booster& one : all_) {
    one.art = nullptr;
    if (!own || ammunition(*own, one.slot) <= 0) continue;
    one.art = Global::models->getClip(std::string("UI_BOOSTER_WEB_") + one.name);
    one.art->name = Name(one.name);
    for (const char* part : {"icon_inactive", "icon_active", "active", "cooldown", "count"})
      one.art->part(part)->touchable = false;
    ClickAndTouchGpu::add(ship_, *one.art, ON_PRESSED, [slot = one.slot](TouchEvent&) {
      if (WeaponController* const ship = weapons()) useBooster(*ship, slot);
    });
    add(one.art);
  }
  update();
}

void BoosterBar::update() {
  const WeaponController* const own = weapons();
  if (!own) return;
  for (const Booster& one : all_)
    if (one.art) showCount(*one.art->text("count"), ammunition(*own, one.slot), 0);
}

void BoosterBar::step() {
  const WeaponController* const own = weapons();
  if (!own) return;
  for (const Booster& one : all_)
    if (one.art) showBooster(*own, one.slot, one.modifier, *one.art);
}

void showBooster(const WeaponController& own, int slot, const char* modifier, const ClipSprite& art) {
  const bool active = Global::world->player->mods.active(modifier);
  const double cooling = active ? 0 : own.cooling(slot);
  art.part("active")->visible = art.part("icon_active")->visible = active;
  art.part("icon_inactive")->visible = !active;
  art.part("icon_inactive")->alpha = cooling > 0 || ammunition(own, slot) <= 0 ? 0.4f : 1;
  showCooling(*art.part("cooldown"), cooling);
}

BombLauncher::BombLauncher() : LayoutGroup(row(0)) {
  name = "bombs";
  follow(
      scope_, ship_, [this] { newShip(); }, [this] { update(); });
  Global::loop->add(scope_, [this] { step(); });
}

void BombLauncher::newShip() {
  clear();
  all_.clear();
  if (ring_) ring_->removeFromParent();
  ring_ = nullptr;
  WeaponController* const own = weapons();
  for (const int slot : kBombs) {
    if (!own || ammunition(*own, slot) <= 0) continue;
    const auto art = add(Global::models->getClip("UI_BOMBLAUNCHER_SLOT"));
    const std::string kind = own->getSlot(slot)->name;
    art->name = Name(kind);
    const auto holder = art->get<Container>("icon_container");
    holder->touchable = false;
    holder->clear();
    holder->add(Global::models->getDisplay(kind))->centrePivot();
    art->onTouch(ship_, [this, slot](TouchEvent& event) { drag(slot, event); });
    all_.push_back({slot, art});
  }
  update();
}

void BombLauncher::update() {
  const WeaponController* const own = weapons();
  if (!own) return;
  for (const Bomb& one : all_) showCount(*one.art->text("ammo"), ammunition(*own, one.slot), 0);
}

void BombLauncher::step() {
  const WeaponController* const own = weapons();
  if (!own) return;
  for (const Bomb& one : all_) {
    const bool empty = ammunition(*own, one.slot) <= 0, cools = own->cooling(one.slot) > 0;
    one.art->part("lamp_red")->visible = empty;
    one.art->part("lamp_orange")->visible = !empty && cools;
    one.art->part("lamp_green")->visible = !empty && !cools;
  }
}

void BombLauncher::drag(int slot, TouchEvent& event) {
  const Touch& touch = event.changed;
  const WeaponController* const own = weapons();
  const bool outside = !boundsIn(nullptr).contains(touch.place);
  const bool ready = own && ammunition(*own, slot) > 0 && own->cooling(slot) <= 0;
  if (touch.phase == Touch::Phase::moved && ready && outside) return aim(slot, touch.place);
  const auto ring = std::exchange(ring_, nullptr);
  if (!ring) return;
  ring->removeFromParent();
  if (touch.phase == Touch::Phase::ended && ready && outside && !event.cancelled)
    Global::requests->doActionOnXY(slot, int(ring->x), int(ring->y));
}

void BombLauncher::aim(int slot, Point screen) {
  const Player& ship = *Global::world->player;
  const Value& bomb = ship.weapons.getSlot(slot)->blueprint.getData();
  if (!ring_) {
    ring_ = Global::models->getClip("bombtarget");
    ring_->touchable = false;
    Global::world->scene.addGameSprite(ring_, "effects");
    ring_->setScale(bomb["radius"].real(250) / kRing);
  }
  const Point own = ship.position.toPoint(), way = Global::world->camera.projectToWorld(screen) - own;
  const Point place =
      own + way * std::min(1.f, float(bomb["max_range"].real()) / std::max(1.f, way.length()));
  ring_->moveTo(place.x, place.y);
}

}  // namespace quennary
