/*
 * Gives station screens their access to the docked station, and turns their wishes to move on into
 * events that they raise for StationUI. The screens themselves don't touch the history.
 */
#include "game/station/frame/basic_station_screen.h"

#include <stdexcept>

#include "game/core/features.h"
#include "game/core/global.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/station_ui.h"

namespace quennary {
namespace {

// Throws instead of returning null, so a screen can hold references, but it can't be made before
// the station's view exists.
StationUI& currentStation() {
  if (!StationUI::current()) throw std::logic_error("a station screen needs a docked player");
  return *StationUI::current();
}

}  // namespace

BasicStationScreen::BasicStationScreen(LayoutPtr layout)
    : Screen(std::move(layout)),
      stationData(currentStation().stationData),
      stationController(currentStation().stationController),
      player(*Global::basePlayer),
      screenOptions(currentStation().screenOptions) {}

void BasicStationScreen::goTo(std::string_view screen) {
  raise(StationUI::SCREEN_EVENT, Value::object({{"screen", screen}}));
}

void BasicStationScreen::goTo(std::string_view screen, std::initializer_list<std::string_view> newHistory) {
  Value history = Value::list();
  for (const std::string_view id : newHistory) history.push(id);
  raise(StationUI::SCREEN_EVENT, Value::object({{"screen", screen}, {"newHistory", history}}));
}

void BasicStationScreen::goBack() { raise(StationUI::SCREEN_EVENT, Value::object({{"back", true}})); }

void BasicStationScreen::clearNavigationToStep(std::string_view screen) {
  raise(StationUI::CLEAR_NAVIGATION_TO_STEP, screen, true);
}

// The first call has to come before the listener is added, because `show` is moved into it.
void BasicStationScreen::follow(Scope& scope, std::function<void()> show) {
  show();
  stationData.addEventListener(scope, StationDataEvents::CHANGED, std::move(show));
}

Sample stationSample(std::string name, std::string screen,
                     std::function<void(ScreenOptions&, StationData&)> prepare) {
  // The station is looked up when the sample is opened, not when its row is made, so rows can be
  // made before any docking.
  const auto open = [screen = std::move(screen), prepare = std::move(prepare)] {
    StationUI& view = currentStation();
    // Must come before openFromMain(): a screen reads its arguments while it is constructed.
    if (prepare) prepare(view.screenOptions, view.stationData);
    view.unmarkBackBtn();  // an earlier sample may have marked it
    view.openFromMain(screen);
  };
  return {std::move(name), open, Sample::Where::station};
}

}  // namespace quennary
