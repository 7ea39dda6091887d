#pragma once

#include <initializer_list>
#include <string_view>

#include "game/station/frame/basic_station_screen.h"

// What several scripts do to the station. `id` is that of the screen that is shown.
namespace quennary {

class StationUI;

/// Enables the back button and points at it: back to the main screen, and from there into space.
void markWayOut(StationUI& station);
/// On the main screen, points at the factory and switches all else off. False on any other screen.
bool markOnlyFactory(StationUI& station, BasicStationScreen& screen, std::string_view id);
/// Behind the factory's hub, points at the moonstone or the repair kit. False on any other screen.
bool markInFactory(BasicStationScreen& screen, std::string_view id);
/// Passes the step that is for this screen on to it; from a screen without a step the way leads back.
void markStep(StationUI& station, BasicStationScreen& screen, std::string_view id,
              std::initializer_list<TutorialStep> steps);
/// Opens again what these have closed, if the player is docked. The mark on the way back goes with a press.
void releaseStation();

}  // namespace quennary
