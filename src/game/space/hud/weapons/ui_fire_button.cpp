#include "game/space/hud/weapons/ui_fire_button.h"

#include <fmt/format.h>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/weapon_type.h"
#include "game/space/hud/shared/hud_widgets.h"
#include "game/windows/toolkit/click_and_touch.h"
#include "rules/combat.h"

namespace quennary {
namespace {

constexpr int kLongestCount = 10'000;

struct Slide {
  double x, seconds, delay = 0;
};
/// In the order of the states.
constexpr struct {
  Slide frame, button;
} kStateSlides[] = {
    {{-56, 0.3}, {-130, 0.3}},
    {{-77, 0.3, 0.2}, {-150, 0.3}},
    {{-77, 0.5}, {-150, 0.3, 0.2}},
    {{-56, 0.5}, {-96, 0.5}},
};

void showCentred(Container& holder, std::string_view model) {
  holder.clear();
  holder.add(Global::models->getDisplay(model))->centrePivot();
}

}  // namespace

UIFireButton::UIFireButton(int weaponSlot) : UIElementGpu("UI_FIREBUTTON"), controller(*this, weaponSlot) {
  name = Name(fmt::format("weapon{}", weaponSlot));
  for (const char* part : {"btn", "frame"}) ui->part(part)->touchable = false;
  cooldownAnimation_ =
      ui->get<Container>("btn/cooldown_container")
          ->add(make<FrameClip>(Global::models->getCollection("UI_FIREBUTTON_COOLDOWN"), 40, false));
  cooldownAnimation_->stop();
  cooldownAnimation_->on(scope_, "complete", [this](Event&) {
    cooldownAnimation_->stop();
    cooldownAnimation_->goTo(0);
  });
  Global::engine->motion.add(cooldownAnimation_);

  const DisplayObjectPtr trigger = button("trigger", [this] { toggle(); });
  ClickAndTouchGpu::add(scope_, *trigger, ON_OVER, [this] { highlight(true); });
  ClickAndTouchGpu::add(scope_, *trigger, ON_OUT, [this] { highlight(false); });
  ui->part("btn/weaponcontainer")->alpha = 0;
  on(scope_, "tweenComplete", [this](Event&) {
    Global::engine->motion.tween(scope_, ui->part("btn/weaponcontainer")).to("alpha", 1);
  });
  setState(STATE_NORMAL);
}

void UIFireButton::setState(State state) {
  state_ = state;
  highlight(isHighlighted_);
  setVisible("frame/autofire", state == STATE_AUTOFIRE);
  if (state == STATE_AUTOFIRE || state == STATE_COOLING)
    cooldownAnimation_->visible = state == STATE_AUTOFIRE;
  sliding_.reset();
  const auto slide = [this](std::string_view part, const Slide& way) {
    Global::engine->motion.tween(sliding_, ui->part(part), way.seconds).delay(way.delay).to("x", way.x);
  };
  slide("frame", kStateSlides[state - 1].frame);
  slide("btn", kStateSlides[state - 1].button);
}

void UIFireButton::highlight(bool highlighted) {
  isHighlighted_ = highlighted;
  const bool red = state_ == STATE_AUTOFIRE;
  setVisible("btn/blue_normal", !red && !highlighted);
  setVisible("btn/blue_highlight", !red && highlighted);
  setVisible("btn/red_normal", red && !highlighted);
  setVisible("btn/red_highlight", red && highlighted);
}

void UIFireButton::toggle() {
  if (state_ == STATE_AUTOFIRE)
    controller.stop();
  else if (state_ == STATE_NORMAL)
    controller.fire();
  else if (state_ == STATE_BLOCKED)
    controller.switchFire();
}

void UIFireButton::setAmmoGrade(int weaponSlot, int grade) {
  const bool endless = controller.hasFlatrate || grade == 0;
  for (int each = 0; each <= AmmoObject::kHighestGrade; ++each)
    setVisible(fmt::format("frame/infinity_{}", each), endless && each == grade);
  const char* const kind = weaponSlot == WeaponSlot::WEAPON_ENERGY ? "energy" : "missile";
  showCentred(*ui->get<Container>("frame/icon_container"), fmt::format("ICON_{}_ammo{}", kind, grade));
  setVisible("frame/amount", !endless);
  colourByGrade(*ui->text("frame/amount"), grade);
}

void UIFireButton::updateAmmo(int amount) {
  if (controller.hasFlatrate) return;
  setText("frame/amount", amount < 0 ? "" : Utils::numberToUnit(amount, kLongestCount));
}

void UIFireButton::setCoolDown(int milliseconds) {
  if (state_ != STATE_AUTOFIRE || milliseconds <= 0) return;
  cooldownAnimation_->perSecond = double(cooldownAnimation_->frameCount()) * 1000 / milliseconds;
  // The next shot often comes a frame before the last sweep has ended, and must get a sweep of its own.
  cooldownAnimation_->goTo(0);
  cooldownAnimation_->play();
}

void UIFireButton::setWeaponImage(std::string_view model) {
  showCentred(*ui->get<Container>("btn/weaponcontainer"), model);
}

void UIFireButton::clearWeaponImage() { ui->get<Container>("btn/weaponcontainer")->clear(); }

}  // namespace quennary
