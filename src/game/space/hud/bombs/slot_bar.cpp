#include "game/space/hud/bombs/slot_bar.h"

#include "display/engine.h"
#include "game/core/global.h"
#include "game/core/loop.h"
#include "game/space/hud/shared/hud_widgets.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr float kSlotStep = 94, kHeldBackAlpha = 0.3f;

/// The key of the text that tells why nothing may be launched; none if it may.
const char* launchRefusal(const Player& ship) {
  if (Global::world->sector.getCurrent()->isHome()) return "notify.cannotshootwhileinstationsector.text";
  return ship.isInvincible() ? "notify.cannotshootwhilesave.text" : nullptr;
}

}  // namespace

SlotBar::SlotBar(DisplayObjectPtr targeter, const char* howToLaunch)
    : UIElementGpu("UI_BOMBLAUNCHER"), targeter_(std::move(targeter)), howToLaunch_(howToLaunch) {
  targeter_->name = "targeter";
  targeter_->touchable = false;
  ui->visible = false;
  setVisible("slotswitch", false);
  widenForFingers(*ui->button("slotswitch"), {0, 1});
  button("slotswitch", [this] {
    if (otherBar()) otherBar()->display();
  });
  Global::world->cleared.connect(scope_, [this] { endArming(false); });
}

void SlotBar::clearSlots() {
  endArming(false);
  slots_.reset();
  for (const auto& [id, slot] : slotDisplays_) slot->removeFromParent();
  slotDisplays_.clear();
}

void SlotBar::addSlot(const std::shared_ptr<LauncherSlot>& slot, int amount) {
  slot->setAmmo(amount);
  slot->onTouch(slots_, [this, slot = slot.get()](TouchEvent& event) { touched(*slot, event); });
  slotDisplays_[slot->id] = ui->add(slot);
}

LauncherSlot* SlotBar::slotOf(int id) const {
  return slotDisplays_.contains(id) ? slotDisplays_.at(id).get() : nullptr;
}

void SlotBar::arrangeSlots() {
  ui->visible = hasAmmo();
  if (SlotBar* const other = otherBar()) {
    for (SlotBar* const bar : {this, other}) bar->setVisible("slotswitch", hasAmmo() && other->hasAmmo());
    if (!hasAmmo() && other->hasAmmo()) other->display();
    if (hasAmmo() && !other->hasAmmo()) display();
    other->layOut();
  }
  layOut();
}

void SlotBar::display() {
  visible = true;
  if (otherBar()) otherBar()->visible = false;
}

void SlotBar::layOut() {
  width_ = 0;
  const auto placeNext = [this](DisplayObject& cell) { cell.x = std::exchange(width_, width_ + kSlotStep); };
  for (const auto& [id, slot] : slotDisplays_) placeNext(*slot);
  if (const DisplayObjectPtr toOther = ui->part("slotswitch"); toOther->visible) placeNext(*toOther);
  ui->x = -kSlotStep * float(slotDisplays_.size()) / 2;
}

void SlotBar::tweenOut() { Global::engine->motion.tween(scope_, ui).to("y", ui->height()); }
void SlotBar::tweenIn() { Global::engine->motion.tween(scope_, ui).to("y", 0); }

void SlotBar::touched(LauncherSlot& slot, const TouchEvent& event) {
  const Touch& touch = event.changed;
  if (touch.phase == Touch::Phase::began) return onSlotDown(slot, touch);
  if (!armed_ || armed_->touch.id != touch.id) return;
  armed_->touch = touch;
  targeter_->visible = true;
  if (touch.phase != Touch::Phase::ended) return;
  Player* const ship = event.cancelled ? nullptr : Global::getPlayer();
  const bool takenBack = isTakenBack();
  endArming(ship && !takenBack);
  if (ship && takenBack) ship->notify(howToLaunch_);
}

bool SlotBar::mayLaunch(const LauncherSlot& slot) const {
  Player* const ship = Global::getPlayer();
  if (!ship || armed_ || !slot.takesPresses()) return false;
  const char* const refusal = launchRefusal(*ship);
  if (refusal) ship->notify(refusal);
  return !refusal && !ship->isSpectator();
}

void SlotBar::onSlotDown(LauncherSlot& slot, const Touch& touch) {
  if (!mayLaunch(slot) || !arm(slot)) return;
  armed_ = {slot.id, touch};
  slot.activate();
  targeter_->visible = !Device::current().touch;  // a finger has to move first
  Global::world->scene.addGameSprite(targeter_, "gameui");
  Global::loop->add(tracking_, [this] { track(); });
  track();
  raise("bombarmed");
}

void SlotBar::track() {
  const Point place = aim(*slotOf(armed_->slot), Global::world->camera.projectToWorld(armed_->touch.place));
  targeter_->moveTo(place.x, place.y);
  targeter_->alpha = isTakenBack() ? kHeldBackAlpha : 1;
}

/// Whether a release now launches nothing: over the bar, from whose edge a press may also slip.
bool SlotBar::isTakenBack() const {
  const Point place = ui->fromStage(armed_->touch.place);
  return armed_->touch.hardlyMoved() || (place.y > 0 && place.x > 0 && place.x < width_);
}

void SlotBar::endArming(bool launches) {
  if (!armed_) return;
  const Armed armed = *std::exchange(armed_, std::nullopt);
  tracking_.reset();
  targeter_->removeFromParent();
  LauncherSlot& slot = *slotOf(armed.slot);
  if (launches) {
    launch(slot, armed.touch.place);
  } else {
    if (slot.takesPresses()) slot.deactivate();
    disarmed();
  }
  raise(launches ? "bombfired" : "bombdisarmed");
}

}  // namespace quennary
