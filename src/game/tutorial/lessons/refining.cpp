#include "game/core/features.h"
#include "game/station/factory/factory_screen.h"
#include "game/station/frame/screen_ids.h"
#include "game/station/frame/station_ui.h"
#include "game/tutorial/lessons/lessons.h"
#include "game/tutorial/script/station_marks.h"
#include "game/tutorial/script/tutorial_script.h"

namespace quennary {
namespace {

/// Leads from wherever the player is to the factory's refining slots. The screens show their arrows
/// themselves: the hub points at whatever its slot needs next, be it material, a speed-up or collecting.
class RefineSpeedUpMoonstone : public StationScript {
 protected:
  void onStationScreen(StationUI& station, BasicStationScreen& screen, std::string_view id) override {
    if (markOnlyFactory(station, screen, id)) return;
    if (id == ScreenId::FACTORY) {
      static_cast<FactoryScreenUI&>(screen).setClickTabBar(false);
      screen.tutorialEvent({id, "markRefiningBtn"});
    } else if (!id.starts_with("factory_")) {
      markWayOut(station);
    }
  }

  void exit() override {
    StationUI* const station = StationUI::current();
    if (!station) return;
    if (auto* const factory = dynamic_cast<FactoryScreenUI*>(station->getCurrentScreen()))
      factory->setClickTabBar(true);
  }
};

/// Also leads through the screens behind the factory's hub.
class RefineMoonstone final : public RefineSpeedUpMoonstone {
  static constexpr TutorialStep kSteps[] = {{ScreenId::FACTORY_SELECT_MATERIAL, "clickRecycleBTN"},
                                            {ScreenId::FACTORY_CATEGORIES, "clickBasicsCategory"},
                                            {ScreenId::FACTORY_SELECT_PRODUCT, "clickRepairKit"},
                                            {ScreenId::FACTORY_PRODUCT_VIEW, "clickProduction"}};

  void onStationScreen(StationUI& station, BasicStationScreen& screen, std::string_view id) override {
    RefineSpeedUpMoonstone::onStationScreen(station, screen, id);
    for (const TutorialStep& step : kSteps)
      if (step.nameScreen == id) screen.tutorialEvent(step);
  }
};

}  // namespace

void addRefiningLessons(Features& features) {
  features.add(tutorialStep<RefineMoonstone>("tutorial_refine_moonstone_30"));
  features.add(tutorialStep<RefineSpeedUpMoonstone>("tutorial_speed_up_refine"));
}

}  // namespace quennary
