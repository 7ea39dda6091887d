/*
 * Registers the hangar and its three info screens, along with samples that open them in a known
 * state. The samples for the info screens fill transitionData first, because those screens read it
 * in their constructors. Two more samples show a hint in the hangar and a popup with a ship card.
 */
#include "game/core/features.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/station_ui.h"
#include "game/station/hangar/hangar_screen.h"
#include "game/station/hangar/info/item_overview_screen.h"
#include "game/station/hangar/info/ship_overview_screen.h"
#include "game/station/hangar/info/weapon_overview_screen.h"
#include "game/station/hangar/widgets/ship_card.h"
#include "game/windows/popups/popup_base.h"
#include "game/windows/popups/popup_manager.h"

namespace quennary {
namespace {

void showRepairKitHint() {
  StationUI* const station = StationUI::current();
  // A sample can be started before the station has a screen; then there is nothing to send the
  // hint to.
  if (!station || !station->getCurrentScreen()) return;
  station->openFromMain(ScreenId::HANGAR);
  // The screen is asked for again after the change, so that the event goes to the one now current
  // and not to the one left behind.
  station->getCurrentScreen()->tutorialEvent({ScreenId::HANGAR, "chooseRepairkit"});
}

/// The one layout of the ship card that no screen uses.
class SkinCardPopup : public PopupBase {
 public:
  SkinCardPopup() : PopupBase("hangar.title") { options.name = "skin-card"; }

 private:
  void initPopup() override {
    const auto card = content->add(make<ShipCard>(ShipCard::TYPE_HANGAR_SKIN));
    card->setImageSource(item::kStarterShip);
    card->setIconSizeSource(ShipCard::kStarter);
    card->setActiveShip(false);
    // Any trigger of the card closes the popup, whichever part of the card it came from.
    card->triggered.connect(whileOpen_, [this](ShipCard::Trigger) { hide(); });
  }
};

}  // namespace

void installHangar(Features& features) {
  features.add(stationScreen<HangarScreenUI>(ScreenId::HANGAR));
  features.add(stationScreen<ShipOverviewScreenUI>(ScreenId::SHIP_INFO));
  features.add(stationScreen<WeaponOverviewScreenUI>(ScreenId::WEAPON_INFO));
  features.add(stationScreen<ItemOverviewScreenUI>(ScreenId::ITEM_INFO));

  features.add(stationSample("hangar.ships", ScreenId::HANGAR));
  features.add(
      Sample{"hangar.skin-card", [] { PopupManager::open<SkinCardPopup>(); }, Sample::Where::station});
  features.add(Sample{"hangar.repairkit-hint", showRepairKitHint, Sample::Where::station});
  features.add(
      stationSample("hangar.ship-info", ScreenId::SHIP_INFO, [](ScreenOptions& options, StationData& model) {
        // Replaces the whole record, so the screen opens at the active ship and not at one left
        // from an earlier transition.
        options.transitionData = {.overviewShipTypeId = model.getActiveShip().getItemTypeId()};
      }));
  features.add(stationSample(
      "hangar.weapon-info", ScreenId::WEAPON_INFO, [](ScreenOptions& options, StationData& model) {
        // The weapon comes from the active ship's slot 1, so the sample depends on what is fitted
        // there. An id of 0 would make the screen fall back to the weapon shown last.
        options.transitionData = {.weaponItemTypeId = model.getActiveShip().getSlot(1).getItemTypeId()};
      }));
  features.add(
      stationSample("hangar.item-info", ScreenId::ITEM_INFO, [](ScreenOptions& options, StationData&) {
        // The screen takes its family from the categories of this item, so the id alone decides
        // which pages appear.
        options.transitionData = {.type = "repair", .itemTypeId = item::kCapitalRepairKit2};
      }));
}

}  // namespace quennary
