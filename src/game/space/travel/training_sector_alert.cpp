#include "game/space/travel/training_sector_alert.h"

#include "display/engine.h"
#include "game/core/events.h"
#include "game/core/global.h"

namespace quennary {
namespace {

constexpr double kAlertFade = 0.25;

}  // namespace

UITrainingSectorAlert::UITrainingSectorAlert() : UIElementGpu("UI_TRAININGSECTOR_INFO") {
  name = Name("sector-alert");
  touchable = false;
  ui->visible = false;
  ui->alpha = 0;
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] { hide(); });
}

void UITrainingSectorAlert::show(const std::string& stem, int number, bool stay, Duration delay) {
  const std::string title = stem + ".title";
  setText("title", number == -1 ? Global::_ln(title) : Global::_lnR(title, "<WAVE>", std::to_string(number)));
  setText("title2", Global::_ln(stem + ".text"));
  ui->visible = true;
  fading_.reset();
  Global::engine->motion.tween(fading_, ui, kAlertFade).to("alpha", 1);
  if (stay) return;
  hider_.reset();
  Global::engine->clock.after(hider_, delay, [this] { hide(); });
}

void UITrainingSectorAlert::hide() {
  hider_.reset();
  fading_.reset();
  Global::engine->motion.tween(fading_, ui, kAlertFade).to("alpha", 0).then([this] { ui->visible = false; });
}

}  // namespace quennary
