/*
 * Builds the docked player's view, a window with one button that sends the request to leave; the
 * handler hangs on scope_, a member, and needs nothing from the view itself.
 */
#include "game/station/station_ui.h"

#include "controls/theme.h"
#include "game/connection/requests.h"
#include "game/global.h"

namespace quennary {

StationUI::StationUI() : LayoutGroup(column()) {
  name = "station";
  const auto parts =
      theme::window(Global::_ln("station.text"), column(0, {}, Align::centre), theme::kAccent, false);
  const auto leave = parts.content->add(
      theme::button(Global::_ln("station.mainbutton_leave_station.text"), theme::Role::main));
  leave->name = "leave";
  leave->setLimits({300, 52}, {});
  leave->onTriggered(scope_, [] { Global::requests->leaveStation(); });
  add(parts.window);
}

}  // namespace quennary
