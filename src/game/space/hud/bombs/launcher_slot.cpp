#include "game/space/hud/bombs/launcher_slot.h"

#include <cmath>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/textures/texture_library.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/angles.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/space/effects/sector_effects.h"
#include "game/space/hud/shared/hud_widgets.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr double kLaunchSeconds = 0.4, kRearmMilliseconds = 1000;
constexpr float kLaunchArc = 0.4f;  // of the screen's height
constexpr float kCoolingAlpha = 0.45f, kPadLift = 0.4f, kTurretWidth = 84;
constexpr size_t kTurretFrame = 36;

}  // namespace

LauncherSlot::LauncherSlot(int slot, Look look)
    : UIElementGpu("UI_BOMBLAUNCHER_SLOT"),
      id(slot),
      look_(look),
      icon_(ui->get<Container>("icon_container")->add(make<Container>())) {
  icon_->touchable = false;
  icon_->y = look.rest;
  ui->part("trigger")->setHandCursor(true);
  showLamps();
}

void LauncherSlot::setAmmo(int count) {
  hasAmmo_ = count > 0;
  setText("ammo", Utils::numberToUnit(count));
  showLamps();
}

void LauncherSlot::showLamps() {
  setVisible("trigger", takesPresses());
  setVisible("lamp_red", !hasAmmo_);
  setVisible("lamp_orange", hasAmmo_ && !ready_);
  setVisible("lamp_green", hasAmmo_ && ready_);
}

void LauncherSlot::moveIcon(float height, double seconds) {
  Global::engine->motion.tween(moving_, icon_, seconds).to("y", height).ease(Ease::linear);
}

void LauncherSlot::beginLaunch() {
  ready_ = false;
  moving_.reset();
  showLamps();
}

void LauncherSlot::cool(double milliseconds) {
  beginLaunch();
  icon_->setScale(1);
  icon_->rotation = 0;
  icon_->alpha = kCoolingAlpha;
  const float sunk = icon_->height() / 2;
  icon_->moveTo(0, sunk);
  if (!hasAmmo_) return;
  runCountdown(
      moving_, milliseconds, [this, sunk](float left) { icon_->y = std::lerp(look_.rest, sunk, left); },
      [this] {
        ready_ = true;
        icon_->alpha = 1;
        showLamps();
      });
}

UIBombLauncherSlot::UIBombLauncherSlot(int slot, std::string_view iconName, int reach)
    : LauncherSlot(slot, {.rest = 5, .armed = -50, .riseSeconds = 0.4}), range(reach) {
  name = Name(iconName);
  icon_->add(Global::models->getDisplay(iconName))->centrePivot();
}

bool UIBombLauncherSlot::isCooling() const { return cooldown_ > Global::server->getServerTime(); }

void UIBombLauncherSlot::setCoolDown(double serverTime) {
  cooldown_ = serverTime;
  if (waitForAction) startCooldown();
}

void UIBombLauncherSlot::fire(double targetRotation) {
  waitForAction = false;
  beginLaunch();
  const Camera& camera = Global::world->camera;
  const Point middle = icon_->parent()->fromStage(camera.centre());
  Global::engine->motion.tween(moving_, icon_, kLaunchSeconds)
      .along({{0, -kLaunchArc * camera.screen().y}, middle})
      .to("scale", 0.5)
      .to(&DisplayObject::rotation, std::remainder(targetRotation, FrameAngle::kTurn))
      .ease(Ease::linear)
      .then([this] {
        waitForAction = true;
        Global::world->effects->continueSpawn(id);
        startCooldown(!isCooling());
      });
}

void UIBombLauncherSlot::startCooldown(bool aborted) {
  cool(aborted ? kRearmMilliseconds : cooldown_ - Global::server->getServerTime());
}

void UIBombLauncherSlot::activateWithPadOption() {
  if (takesPresses()) moveIcon(look_.armed * kPadLift, 0.2);
}

void UIBombLauncherSlot::deactivateWithPadOption() {
  if (takesPresses()) moveIcon(look_.rest, 0.3);
}

UIBuildSlot::UIBuildSlot(int slot, std::string_view atlas)
    : LauncherSlot(slot, {.rest = -10, .armed = -60, .riseSeconds = 0.5}) {
  name = Name(atlas);
  Global::textures->createAtlas(scope_, std::string(atlas), [this](const FramesPtr& frames) {
    const auto turret = icon_->add(make<Image>(frames->at(std::min(kTurretFrame, frames->size() - 1))));
    turret->centrePivot();
    turret->setScale(kTurretWidth / turret->width());
  });
}

void UIBuildSlot::fire() {
  beginLaunch();
  Global::engine->motion.tween(moving_, icon_, kLaunchSeconds)
      .to("scale", 0.5)
      .ease(Ease::linear)
      .then([this] { cool(kRearmMilliseconds); });
}

}  // namespace quennary
