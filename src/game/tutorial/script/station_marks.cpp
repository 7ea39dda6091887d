#include "game/tutorial/script/station_marks.h"

#include <algorithm>

#include "game/station/factory/factory_screen.h"
#include "game/station/frame/main_screen.h"
#include "game/station/frame/screen_ids.h"
#include "game/station/frame/station_ui.h"

namespace quennary {

void markWayOut(StationUI& station) {
  station.enableBackBtn(true);
  station.unmarkBackBtn();
  station.markLeaveStationBtn();
}

bool markOnlyFactory(StationUI& station, BasicStationScreen& screen, std::string_view id) {
  auto* const hub = dynamic_cast<MainScreenUI*>(&screen);
  station.enableBackBtn(!hub);
  station.unmarkBackBtn();
  if (!hub) return false;
  hub->tutorialEvent({id, "markFactoryBtn"});
  hub->setTouchableForButtons(false, "factoryButton");
  return true;
}

bool markInFactory(BasicStationScreen& screen, std::string_view id) {
  constexpr TutorialStep kSteps[] = {{ScreenId::FACTORY_SELECT_MATERIAL, "clickRecycleBTN"},
                                     {ScreenId::FACTORY_CATEGORIES, "clickBasicsCategory"},
                                     {ScreenId::FACTORY_SELECT_PRODUCT, "clickRepairKit"},
                                     {ScreenId::FACTORY_PRODUCT_VIEW, "clickProduction"}};
  const auto step = std::ranges::find(kSteps, id, &TutorialStep::nameScreen);
  if (step == std::end(kSteps)) return false;
  screen.tutorialEvent(*step);
  return true;
}

void markStep(StationUI& station, BasicStationScreen& screen, std::string_view id,
              std::initializer_list<TutorialStep> steps) {
  station.unmarkBackBtn();
  for (const TutorialStep& step : steps)
    if (step.nameScreen == id) return screen.tutorialEvent(step);
  markWayOut(station);
}

void releaseStation() {
  StationUI* const station = StationUI::current();
  if (!station) return;
  station->enableBackBtn(true);
  if (auto* const hub = dynamic_cast<MainScreenUI*>(station->getCurrentScreen())) {
    hub->setTouchableForButtons(true);
    hub->unmark();
  }
  if (auto* const factory = dynamic_cast<FactoryScreenUI*>(station->getCurrentScreen()))
    factory->setClickTabBar(true);
}

}  // namespace quennary
