#include "game/tutorial/script/station_marks.h"

#include "game/station/frame/main_screen.h"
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
}

}  // namespace quennary
