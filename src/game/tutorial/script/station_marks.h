#pragma once

#include <initializer_list>
#include <string_view>

// What several scripts do to the station. `id` is that of the screen that is shown.
namespace quennary {

class BasicStationScreen;
class StationUI;

/// Enables the back button and points at it: back to the main screen, and from there into space.
void markWayOut(StationUI& station);
/// On the main screen, points at the factory and switches all else off. False on any other screen.
bool markOnlyFactory(StationUI& station, BasicStationScreen& screen, std::string_view id);
/// The mark that a screen is to show; none if `data` is empty.
struct ScreenHook {
  std::string_view screen, data;
};
/// Calls the hook of the screen; from one without a hook the way leads back.
void markByHook(StationUI& station, BasicStationScreen& screen, std::string_view id,
                std::initializer_list<ScreenHook> hooks);
/// Opens again what these have closed, if the player is docked. The mark on the way back goes with a press.
void releaseStation();

}  // namespace quennary
