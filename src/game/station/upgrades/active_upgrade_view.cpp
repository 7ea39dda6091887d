#include "game/station/upgrades/active_upgrade_view.h"

#include <fmt/format.h>

#include "display/engine.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/mastery.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/station_ui.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/pay/server_request.h"

namespace quennary {

UpgradeProcess upgradeProcessOf(int itemTypeId) {
  const auto& mastery = Global::basePlayer->part<MasteryLevelingStatus>();
  const ShipBlueprint ship = Global::basePlayer->part<StationData>().getShipBlueprintByItemTypeId(itemTypeId);
  return ship ? mastery.getShipUpgradeProcessByTacticalClass(ship.getTacticalClass())
              : mastery.getProcess(itemTypeId);
}

UpgradeCountdown::UpgradeCountdown(int itemTypeId, float width, std::string title, bool solarFirst)
    : CountdownRow(width),
      itemTypeId_(itemTypeId),
      upgradeProcess_(upgradeProcessOf(itemTypeId)),
      runningTitle_(std::move(title)),
      solarFirst_(solarFirst) {
  showState();
  finished.connect(speeding_, [this] { showState(); });
  speedUpButton()->onTriggered(speeding_, [this] { speedUp(); });
}

void UpgradeCountdown::showState() {
  show(upgradeProcess_,
       upgradeProcess_.isComplete() ? Global::_ln("upgrade_progress_complete.text") : runningTitle_);
}

void UpgradeCountdown::speedUp() {
  const std::string amount = speedUpKey(upgradeProcess_, "speedup_boost_amount.text");
  const Price price = Price::solar(upgradeProcess_.getTurboPrice());
  if (amount.empty() || (solarFirst_ && !checkFunds(price))) return;
  const bool isShip = upgradeProcess_.getItemTypeId() == 0;
  sendRequest(speeding_, {.price = price,
                          .title = "speedup_upgrading.title",
                          .description = "speedup_upgrading.text",
                          .product = amount,
                          .okText = "speedup_pay_button.name",
                          .button = speedUpButton(),
                          .send =
                              [this] {
                                StationUI::current()->stationController.turboUpgradeItem(itemTypeId_);
                                speedUpSent();
                              },
                          .answer = isShip ? ServerMessage("onTurboUpgradeTacticalClass")
                                           : ServerMessage("onTurboUpgrade"),
                          .about = itemTypeId_,
                          .done =
                              [this](const Value&) {
                                show(upgradeProcess_, Global::_ln("upgrade_speedup_running.text"));
                                Global::engine->clock.after(speeding_, 1s, [this] { showState(); });
                              }});
}

ActiveUpgradeView::ActiveUpgradeView(int itemTypeId) : LayoutGroup(column(10, 24, Align::centre)) {
  constexpr float kText = 512;
  name = "running";
  setBackground(stretchableImage("ship_card_active_upgrade_back"));
  add(fittedLabel(Global::_ln("upgrade_process.title"), kText,
                  theme::heading(28, theme::kAccent, Align::centre)));
  add(fittedLabel(Global::_ln("upgrade_process.subtitle"), kText,
                  theme::text(20, theme::kQuiet, Align::centre)));
  add(make<LayoutGroup>(column(0, {0, 16, 0, 16})))
      ->add(make<UpgradeCountdown>(itemTypeId, kText,
                                   Global::_ln("station.mainbutton_view_ITEM_UPGRADE.text")));
  const int currentProcesses = Global::basePlayer->part<MasteryLevelingStatus>().getNumUpgradeProcesses();
  add(fittedLabel(fmt::format("{} {}/{}", Global::_ln("active_upgrade_process.text"), currentProcesses,
                              MasteryLevelingStatus::MAX_UPGRADE_PROCESSES),
                  kText, theme::text(20, theme::kQuiet, Align::centre)));
}

}  // namespace quennary
