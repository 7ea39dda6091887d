#include "game/space/hud/ui_controller.h"

#include "display/engine.h"
#include "game/core/global.h"
#include "game/social/chat/ui_chat.h"
#include "game/space/combat/weapon_controller.h"
#include "game/space/hud/booster_bar.h"
#include "game/space/hud/cockpit.h"
#include "game/space/hud/fire_button.h"
#include "game/space/hud/level_bars.h"
#include "game/space/hud/minimap.h"
#include "game/space/hud/player_status.h"
#include "game/space/hud/touch_pads.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr double kArrival = 1.2;
constexpr float kWeapon = 160;  // from one weapon to the other

}  // namespace

UIController::UIController(Engine& engine)
    : engine_(engine), layer_(engine.stage->scene()->add(make<Container>())) {
  layer_->name = "hud";
  layer_->visible = false;
}

void UIController::build() {
  add(make<UIPlayerStatus>(), Resizer::ALIGN_TOP_LEFT, {6, 6});
  add(make<UIXPBar>(), Resizer::ALIGN_TOP_LEFT, {6, 97});
  add(make<UIDPBar>(), Resizer::ALIGN_TOP_LEFT, {6, 146});
  add(make<FireButton>(WeaponController::WEAPON_ENERGY), Resizer::ALIGN_CENTER_RIGHT, {0, -kWeapon / 2});
  add(make<FireButton>(WeaponController::WEAPON_MISSILE), Resizer::ALIGN_CENTER_RIGHT, {0, kWeapon / 2});
  if (Device::current().touch) {
    add(make<SteeringPad>(), Resizer::ALIGN_BOTTOM_LEFT);
    add(make<FiringPad>(), Resizer::ALIGN_BOTTOM_RIGHT);
  } else {
    add(make<ActionBar>(), Resizer::ALIGN_BOTTOM_RIGHT);
    add(make<BoosterBar>(), Resizer::ALIGN_BOTTOM_LEFT);
  }
  add(make<BombLauncher>(), Resizer::ALIGN_BOTTOM_CENTER);
  add(make<UIChatTopDisplay>(*Global::chat, *Global::roomManager), Resizer::ALIGN_TOP_CENTER);
  add(make<UICockpit>(), Resizer::ALIGN_TOP_CENTER);
  add(make<UIMiniMap>(add(make<UISectorMap>(), Resizer::ALIGN_CENTER)), Resizer::ALIGN_TOP_RIGHT);
}

void UIController::place(const DisplayObjectPtr& element, Point align, Point offset) {
  const auto slide = layer_->add(make<Container>());
  slide->add(element);
  elements_.push_back({slide, align});
  Global::resizer->registerElement(element, align, offset, Resizer::SCALEGROUP_HUD);
}

Point UIController::outside(const Element& element) const {
  const Rect bounds = element.slide->localBounds();
  const float width = engine_.stage->stageWidth(), height = engine_.stage->stageHeight();
  // Over the nearer side; what stands in the middle of one leaves over that.
  if (element.align.x == 0) return {-bounds.right(), 0};
  if (element.align.x == 1) return {width - bounds.x, 0};
  return {0, element.align.y < 0.5f ? -bounds.bottom() : height - bounds.y};
}

void UIController::showSpaceUI() {
  // Who was docked when the game began sees it now for the first time.
  if (elements_.empty()) return display();
  layer_->visible = true;
}

void UIController::display() {
  if (elements_.empty()) build();
  reset();
  layer_->visible = true;
  for (const Element& element : elements_)
    engine_.motion.tween(motion_, element.slide, kArrival).to("x", 0).to("y", 0);
}

void UIController::reset() {
  motion_.reset();
  for (const Element& element : elements_) {
    element.slide->moveTo(0, 0);
    const Point away = outside(element);
    element.slide->moveTo(away.x, away.y);
  }
}

}  // namespace quennary
