#include "game/core/features.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/station_ui.h"
#include "game/station/hangar/hangar_screen.h"
#include "game/station/hangar/info/item_overview_screen.h"
#include "game/station/hangar/info/ship_overview_screen.h"
#include "game/station/hangar/info/weapon_overview_screen.h"

namespace quennary {
namespace {

void showRepairKitHint() {
  StationUI* const station = StationUI::current();
  if (!station || !station->getCurrentScreen()) return;
  station->openFromMain(ScreenId::HANGAR);
  station->getCurrentScreen()->tutorialEvent({ScreenId::HANGAR, "chooseRepairkit"});
}

}  // namespace

void installHangar(Features& features) {
  features.add(stationScreen<HangarScreenUI>(ScreenId::HANGAR));
  features.add(stationScreen<ShipOverviewScreenUI>(ScreenId::SHIP_INFO));
  features.add(stationScreen<WeaponOverviewScreenUI>(ScreenId::WEAPON_INFO));
  features.add(stationScreen<ItemOverviewScreenUI>(ScreenId::ITEM_INFO));

  features.add(stationSample("hangar.ships", ScreenId::HANGAR));
  features.add(Sample{"hangar.repairkit-hint", showRepairKitHint, Sample::Where::station});
  features.add(
      stationSample("hangar.ship-info", ScreenId::SHIP_INFO, [](ScreenOptions& options, StationData& model) {
        options.transitionData = {.overviewShipTypeId = model.getActiveShip().getItemTypeId()};
      }));
  features.add(stationSample(
      "hangar.weapon-info", ScreenId::WEAPON_INFO, [](ScreenOptions& options, StationData& model) {
        options.transitionData = {.weaponItemTypeId = model.getActiveShip().getSlot(1).getItemTypeId()};
      }));
  features.add(
      stationSample("hangar.item-info", ScreenId::ITEM_INFO, [](ScreenOptions& options, StationData&) {
        options.transitionData = {.type = "repair", .itemTypeId = item::kCapitalRepairKit2};
      }));
}

}  // namespace quennary
