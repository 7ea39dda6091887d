/*
 * Chooses the two lines of text on the station's large button from the screen that is showing. A
 * table maps screens to the end of a language key, and setStateForScreen() turns the entry into
 * the lower line while the upper one says "back". Other code can set both lines itself through
 * setTextWithOutScreenID(), which leaves the remembered screen as it was.
 */
#include "game/station/frame/back_button.h"

#include <fmt/format.h>

#include "game/core/global.h"
#include "game/station/frame/screen_ids.h"
#include "game/station/frame/widgets/station_art.h"

namespace quennary {
namespace {

/// For each screen, the end of the key that names where the button leads.
constexpr std::pair<ScreenId::Id, const char*> kDestinations[] = {
    {ScreenId::HANGAR, "START"},
    {ScreenId::SHOP_MENU, "START"},
    {ScreenId::FACTORY, "START"},
    {ScreenId::MINING_BOTS, "START"},
    {ScreenId::STORAGE, "START"},
    {ScreenId::ALLIANCE, "START"},
    {ScreenId::ALLIANCE_LIST, "START"},
    {ScreenId::ALLIANCE_DETAILS, "START"},
    {ScreenId::SHOP_AMMO, "SHOPMENU"},
    {ScreenId::SHOP_SHIPS, "SHOPMENU"},
    {ScreenId::SHOP_LIST, "SHOPMENU"},
    {ScreenId::SHIP_UPGRADE, "SHIP_OVERVIEW"},
    {ScreenId::FITTING, "SHIP_OVERVIEW"},
    {ScreenId::SHIP_INFO, "SHIP_OVERVIEW"},
    {ScreenId::FACTORY_SELECT_MATERIAL, "FACTORY"},
    {ScreenId::FACTORY_CATEGORIES, "FACTORY"},
    {ScreenId::FACTORY_SELECT_PRODUCT, "PRODUCTIONMENU"},
    {ScreenId::FACTORY_PRODUCT_VIEW, "BLUEPRINTSELECTION"},
    {ScreenId::LOCK_BOX, "SHOP"},
    {ScreenId::ITEM_INFO, "SHOP"},
    {ScreenId::MINING_BOTS_SELECT, "MINING_BOTS"},
    {ScreenId::FITTING_WEAPON, "WEAPONS"},
    {ScreenId::FITTING_RESTOCK, "REPAIRKIT_OVERVIEW"},
    {ScreenId::WEAPON_INFO, "WEAPONSELECTION"},
    {ScreenId::WEAPON_UPGRADE, "WEAPON_INFO"},
};

}  // namespace

// The lower line is fitted to 143 units because that is what the padding leaves of the width: 230
// - 74 - 13. It has to exist before setStateForScreen() writes the first texts into it.
StationBackButton::StationBackButton() : subLabel_(fittedLabel("", 143, theme::text(18, theme::kAccent))) {
  setSkin(Press::up, stationImage("station_back_up"));
  setSkin(Press::hover, stationImage("station_bakc_down"));
  setSize(230, 96);
  setIcon(stationImage("station_back_icon"));
  setIconPlace(Point{18, 26});
  setPadding({74, 0, 13, 0});
  setContentAlign(Align::left);
  TextStyle style = theme::heading(28);
  style.capitals = true;
  setLabelStyle(style);
  setLabelColor(Press::disabled, theme::kDisabled);
  setDetail(subLabel_);
  setStateForScreen(ScreenId::MAIN);
}

// Works in three steps, of which a later one overwrites an earlier one. From the main screen to
// one that isn't in the table, the first step alone applies and gives "back" with the START line.
// From SHOP_MENU to SHOP_LIST only the table applies, with
// "station.mainbutton_view_SHOPMENU.text".
void StationBackButton::setStateForScreen(Name screen) {
  // The texts of the main screen would promise a launch.
  if (std::exchange(stateScreen_, screen) == ScreenId::MAIN)
    setTextWithOutScreenID({}, "station.mainbutton_view_START.text");
  if (screen == ScreenId::MAIN)
    setTextWithOutScreenID("station.mainbutton_title_space.text", "station.mainbutton_leave_station.text");
  for (const auto& [id, destination] : kDestinations)
    if (screen.text() == id)
      setTextWithOutScreenID({}, fmt::format("station.mainbutton_view_{}.text", destination));
}

void StationBackButton::setTextWithOutScreenID(std::string_view lText, std::string_view subLText) {
  setLabel(Global::_ln(lText.empty() ? "station.mainbutton_title_back.text" : lText));
  subLabel_->setText(Global::_ln(subLText));
}

}  // namespace quennary
