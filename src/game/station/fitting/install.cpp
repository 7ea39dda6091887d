#include "game/core/features.h"
#include "game/station/fitting/ammo_screen.h"
#include "game/station/fitting/devices_screen.h"
#include "game/station/fitting/restock_screen.h"
#include "game/station/fitting/slots_screen.h"
#include "game/station/fitting/weapons_screen.h"
#include "game/station/frame/station_data.h"

namespace quennary {
namespace {

/// A sample about a section of the active ship.
Sample fittingSample(const std::string& name, const char* screen, const std::string& section,
                     int itemTypeId = 0) {
  return stationSample("fitting." + name, screen, [=](ScreenOptions& options, StationData& model) {
    options.transitionData = {
        .shipId = model.getActiveShip().getId(), .type = section, .itemTypeId = itemTypeId};
  });
}

}  // namespace

void installFitting(Features& features) {
  features.add(stationScreen<ShipFittingSlotsListUI>(ScreenId::FITTING));
  features.add(stationScreen<ShipFittingWeaponsListScreenUI>(ScreenId::FITTING_WEAPON));
  features.add(stationScreen<ShipFittingDevicesListScreenUI>(ScreenId::FITTING_DEVICES));
  features.add(stationScreen<ShipFittingRestockScreenUI>(ScreenId::FITTING_RESTOCK));
  features.add(stationScreen<ShipFittingAmmoScreenUI>(ScreenId::FITTING_AMMO));

  for (const std::string section : {"weapon", "repair", "booster", "nuclear", "generator", "robot"})
    features.add(fittingSample(section, ScreenId::FITTING, section));
  for (const std::string section : {"booster", "nuclear", "generator", "robot"})
    features.add(fittingSample("choose-" + section, ScreenId::FITTING_DEVICES, section));
  features.add(fittingSample("choose-weapon", ScreenId::FITTING_WEAPON, "weapon"));
  features.add(fittingSample("ammo", ScreenId::FITTING_AMMO, "weapon"));
  features.add(fittingSample("restock", ScreenId::FITTING_RESTOCK, "weapon", item::kEnergyAmmo1));
}

}  // namespace quennary
