#include "game/space/hud/boosters/web_bars.h"

#include <cctype>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/space/hud/shared/own_ship.h"

namespace quennary {
namespace {

constexpr float kBoosterStep = 83, kRowTop = -88;
constexpr Point kBoosterHint{190, -210}, kRepairHint{-244, -154};
/// So far to the right the repair kit is off the screen, and so far down all of the bar.
constexpr Point kActionsAway{86, 106};

}  // namespace

UIWebBooster::UIWebBooster() : UIBaseBooster({}, BoosterController::BoosterControllerWeb) {
  name = "boosters";
}

void UIWebBooster::cleanOptions() {
  UIBaseBooster::cleanOptions();
  row_->clear();
  row_->visible = true;
}

UIBaseBooster::Parts UIWebBooster::partsOf(int /*slot*/, std::string_view option, bool installed) {
  std::string model = "UI_BOOSTER_WEB_";
  for (const char letter : option) model += char(std::toupper(letter));
  const auto art = Global::models->getClip(model);
  art->name = Name(option);
  art->moveTo(kBoosterStep * float(row_->children().size()), kRowTop);
  if (installed) row_->add(art);
  return boosterParts(art, installed);
}

void UIWebBooster::showInfoForTutorial() { hint_.show(*this, "tutorial.help.damagebooster", kBoosterHint); }

void UIWebBooster::hideForTutorial() {
  glows_.reset();
  row_->visible = false;
}

void UIWebBooster::showForTutorial() {
  row_->visible = true;
  glow(glows_, row_);
}

UIWebActions::UIWebActions() : UIBaseBooster("UI_DEVICES_WEB", BoosterController::ActionControllerWeb) {
  name = "actions";
  ui->moveTo(kActionsAway.x, kActionsAway.y);
  followCargo(139);
  whenShipReady(scope_, [this](Player&) {
    ui->x = hasFoughtFirstFight() ? 0 : kActionsAway.x;
    refreshMininglaser();
  });
}

UIBaseBooster::Parts UIWebActions::partsOf(int slot, std::string_view option, bool installed) {
  const auto device = ui->button("btn_" + std::string(option));
  device->setEnabled(installed);
  if (slot == WeaponSlot::DEVICE_MINING) return {.button = device, .active = ui->part("mining_active")};
  return {.button = device, .cooldown = ui->part("device_cooldown"), .count = ui->text("count")};
}

void UIWebActions::refreshMininglaser() {
  // The repair kit has its lesson first, so the bar stays up for it.
  const bool mines = hasReachedMining();
  for (const char* part : {"btn_mining", "cargobar", "cargobarbg"}) setVisible(part, mines);
  Global::engine->motion.tween(scope_, ui).to("y", 0);
}

void UIWebActions::showInfoForTutorial() { hint_.show(*this, "tutorial.help.repairkit", kRepairHint); }
void UIWebActions::hideForTutorial() { ui->x = kActionsAway.x; }

void UIWebActions::showForTutorial() {
  ui->x = 0;
  glow(scope_, ui);
}

}  // namespace quennary
