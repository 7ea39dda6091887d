#include "game/station/frame/main_screen.h"

#include <fmt/format.h>

#include "controls/theme.h"
#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/assets/textures/global_assets.h"
#include "game/core/global.h"
#include "game/windows/toolkit/ui_utils.h"

namespace quennary {
namespace {

struct Facility {
  const char* name;  ///< of its button, and of its word in the menu
  const char* icon;
  Point corner;                  ///< the upper right one, on the plan
  const char* screen = nullptr;  ///< none yet
  const char* sound = nullptr;
};
constexpr Facility kFacilities[] = {
    {"miningbots", "miningbot", {739, 30}},
    {"hangar", "hangar", {402, 54}, "hangar_screen", "45_hangar_betreten"},
    {"shop", "shop", {924, 190}},
    {"factory", "production", {252, 263}},
    {"headquarter", "alliance", {829, 390}},
    {"transfer", "storage", {464, 433}},
};
constexpr double kApart = 0.05, kPop = 0.4;

std::shared_ptr<Button> facilityButton(const Facility& facility) {
  const bool open = facility.screen != nullptr;
  const auto button = UIUtils::buttonFactory("station_main_up", "station_main_down", "station_main_down",
                                             "station_main_disable");
  button->setSize(230, 84);
  button->name = facility.name;
  const auto icon =
      make<Image>(Global::assets->getTexture(fmt::format("station_main_{}_icon", facility.icon)));
  icon->alpha = open ? 1 : 0.4f;
  button->setIcon(icon);
  button->setIconPlace(Point{16, 16});
  button->setPadding({78, 0, 13, 0});
  button->setContentAlign(Align::left);
  button->setLabelStyle(theme::heading(21));
  button->setLabelColor(Press::disabled, theme::kQuiet);
  button->setLabel(Global::_ln(fmt::format("menu.{}.name", facility.name)));
  if (!open)
    button->setDetail(theme::label(Global::_ln("station.locked.text"), theme::text(18, theme::kWarning)));
  button->setEnabled(open);
  return button;
}

}  // namespace

MainScreenUI::MainScreenUI() {
  const auto plan = add(make<Container>(), {.across = 0, .down = 10});
  plan->name = "plan";
  plan->add(make<Image>(Global::assets->getTexture("station_bg_outline")))->touchable = false;
  for (const Facility& facility : kFacilities) {
    const auto button = plan->add(facilityButton(facility));
    button->validate();
    button->pivotX = button->ownWidth();
    button->moveTo(facility.corner.x, facility.corner.y);
    button->alpha = 0;
    button->touchable = false;  // until it has its place
    buttons_.push_back(button);
    button->onTriggered(scope_, [this, &facility] {
      Global::sounds->play(facility.sound, SoundManager::MID_VOLUME);
      raise("screen_event", Value::object({{"screen", facility.screen}}));
    });
  }
}

void MainScreenUI::arrived() {
  double delay = 0;
  for (const auto& button : buttons_) {
    Global::engine->motion.tween(scope_, button, kPop).to("alpha", 1).delay(delay);
    Global::engine->motion.tween(scope_, button, kPop)
        .from("scale", 0.1)
        .to("scale", 1)
        .delay(delay)
        .ease(Ease::backOut)
        .then([button = button.get()] { button->touchable = true; });
    delay += kApart;
  }
}

}  // namespace quennary
