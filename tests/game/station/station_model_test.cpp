/*
 * Runs the station model against a local server. Commands leave through the controller or the
 * sender, the answers reach StationData, and its notices tell a test when it may compare.
 * remote.control() changes or reads the server's side directly, so dock() is often called
 * afterwards to bring the model up to date.
 */
#include <gmock/gmock.h>

#include "game/player/mastery.h"
#include "game/player/repairs.h"
#include "game/station/frame/station_controller.h"
#include "game/station/frame/station_data.h"
#include "tests/game/live_player.h"

namespace quennary {
namespace {

using ::testing::ElementsAre;

/// The model of a rich player who is docked at the local server.
class StationModel : public LivePlayer {
 protected:
  // The first login comes before the controls, which change this player on the server; dock(true)
  // then logs in again with the new state.
  StationModel() {
    commands.emplace(model);
    EXPECT_TRUE(logIn());
    remote.control("become me rich");
    remote.control("set me docked 1");
    dock(true);
  }

  void dock(bool newLogin = false) {
    if (newLogin) EXPECT_TRUE(logIn());
    sender.enterStation();
    EXPECT_TRUE(heard(StationDataEvents::ENTERED));
  }
  template <class Event>
  bool heard(Notice<Event> notice) {
    // Listening starts only here, so a notice that was delivered before the call is missed. Call
    // this right after the command, before anything else waits.
    Scope listening;
    bool came = false;
    model.addEventListener(listening, notice, [&] { came = true; });
    return until([&] { return came; });
  }
  RepairController& repairs() { return player->part<RepairController>(); }

  // The controller is built on the model, so the model must be declared first: members are
  // destroyed in reverse order, and the controller has to go before it.
  StationData model{*player};
  std::optional<GpuStationController> commands;
};

TEST_F(StationModel, KeepsItsCataloguesAndTheOrderOfShipsUntilTheLoginEnds) {
  // The ship that is active at login leads the list. Changing ships and docking again must not
  // reorder it; only the cleanup and a new login put the second ship in front.
  const ShipObject first = model.getShips().front(), second = model.getShips().at(1);
  EXPECT_TRUE(first.isActive()) << "the server lists it last";
  commands->changeShip(second.getId());
  ASSERT_TRUE(heard(StationDataEvents::ACTIVE_SHIP_CHANGED));
  EXPECT_TRUE(second.isActive()) << "every copy of the record follows";

  dock();  // comes without the catalogues
  EXPECT_EQ(model.getShips().front().getId(), first.getId());
  EXPECT_EQ(model.getActiveShip().getId(), second.getId());
  EXPECT_FALSE(model.getProductionBlueprint(55).getItems().empty());
  EXPECT_TRUE(model.getShipUpgradeBlueprintForLevel(first.getItemTypeId(), 3));
  EXPECT_EQ(model.getAvailableWeapons(first.getId(), 1).front().weapon.getItemTypeId(), 46);

  dispatcher.dispatch(BasePlayerEvent::CLEANUP);
  EXPECT_TRUE(model.getShopItems().empty());
  dock(true);
  EXPECT_FALSE(model.getShopItems().empty());
  EXPECT_EQ(model.getShips().front().getId(), second.getId());
}

TEST_F(StationModel, TellsHowAStorageFillsAlsoWhileThePlayerIsAway) {
  // Without a controller the model still has to follow the storage by itself.
  commands.reset();
  const int before = model.getStorage(StorageChange::kAsteroids).nAmount;
  StorageChange change;
  model.addEventListener(scope, StationDataEvents::INVENTORY_UPDATE,
                         [&](const StorageChange& told) { change = told; });
  remote.control("give me 97 20");
  ASSERT_TRUE(heard(StationDataEvents::INVENTORY_UPDATE));
  EXPECT_EQ(change.type, StorageChange::kAsteroids);
  EXPECT_EQ(change.pAmount, before);
  EXPECT_EQ(change.nAmount, before + 20);
  EXPECT_GT(change.max, change.nAmount);
  const StorageChange refined = model.getStorage(StorageChange::kMaterials);
  EXPECT_GT(refined.max, refined.nAmount) << "the rich player must be able to collect from the factory";
}

TEST_F(StationModel, IsNotChangedByRefusals) {
  const ShipObject ship = model.getActiveShip();
  // A clone is needed because copies of a ship share one record; otherwise the comparison below
  // would set the record against itself.
  const Value before = ship.getData().clone();
  const size_t slots = model.getProductionSlots().size();
  for (const char* answer : {"onProduceItem", "onAmmoGradeChanged", "onGeneratorUninstalled", "onShipSold"}) {
    // One body carries the fields for all four answers. The doubled braces are literal ones for
    // fmt, and the single pair takes the ship's id.
    tell(answer, fmt::format(R"({{"successful":0,"ship_id":{},"item_type_id":77,"ammo_type_name":"energy",)"
                             R"("grade":0,"process":{{"slot_id":2}}}})",
                             ship.getId()));
    ASSERT_TRUE(heard(StationDataEvents::REQUEST_REFUSED)) << answer;
  }
  EXPECT_EQ(model.getActiveShip().getData(), before);
  EXPECT_EQ(model.getProductionSlots().size(), slots);
}

TEST_F(StationModel, SellsAShipAndKeepsWhatWasOnBoard) {
  commands->sellShip(model.getActiveShip().getId());
  ASSERT_TRUE(heard(StationDataEvents::REQUEST_REFUSED)) << "the ship that is flown stays";

  const ShipObject ship = model.getShips().back();
  const InventoryController& stock = model.getInventory();
  // The amounts in before are captured when the lambda is created, ahead of the sale, while stock
  // is read anew at each call. The result is therefore what the sale added.
  const auto gains = [&, before = std::vector{stock.getItem(32).amount, stock.getItem(81).amount,
                                              stock.getItem(73).amount}] {
    return std::vector{stock.getItem(32).amount - before[0], stock.getItem(81).amount - before[1],
                       stock.getItem(73).amount - before[2]};
  };
  const int64_t credits = player->getCredits();
  commands->sellShip(ship.getId());
  // The refusal answers this second request, so hearing it means that the first has been dealt
  // with. The credits must have risen by 1200 only once.
  commands->sellShip(ship.getId());
  ASSERT_TRUE(heard(StationDataEvents::REQUEST_REFUSED)) << "it is sold once";
  EXPECT_FALSE(model.getShipById(ship.getId()));
  EXPECT_EQ(player->getCredits(), credits + 1200);
  EXPECT_THAT(gains(), ElementsAre(1, 1, 2000));
}

TEST_F(StationModel, RechargesAndThenRestoresWithThreeSpeedUpsEach) {
  remote.control("wear me 0 80");
  dock();
  const ShipObject ship = model.getActiveShip();
  const RechargeProcess recharge = repairs().getShipRechargeProcess(ship.getId());
  ASSERT_EQ(recharge.getEndTime() - recharge.getStartTime(), 300'000);
  const int64_t solar = player->getSolar();
  // The first two speed-ups halve the remaining 300 seconds to 150 and then 75, and the third ends
  // the recharge. The tolerance covers the time that passes during the test.
  for (const double left : {150'000, 75'000, 0}) {
    commands->speedUpRecharging(recharge.getId());
    ASSERT_TRUE(heard(StationDataEvents::RECHARGE_SPEEDUP));
    EXPECT_NEAR(recharge.getRemainingTime(), left, 10'000);
  }
  EXPECT_EQ(player->getSolar(), solar - 3 * recharge.getTurboPrice());
  ASSERT_TRUE(until([&] { return bool(repairs().getShipRestoreProcess(ship.getId())); }));
  // The recharge fills the shield only up to the worn maximum of 80 percent, 6120; the restore
  // that follows brings both back to 7650.
  EXPECT_EQ(ship.shield(), 7650 * 80 / 100);

  // Taking the solar away makes the server refuse the next speed-up, so the restore has to finish
  // by time alone.
  remote.control("give me solar -1000000");
  commands->speedUpRestore(repairs().getShipRestoreProcess(ship.getId()).getId());
  ASSERT_TRUE(heard(StationDataEvents::REQUEST_REFUSED));
  remote.control("time 900");
  EXPECT_TRUE(until([&] { return ship.shield() == 7650 && ship.maxshield() == 7650; }));
}

TEST_F(StationModel, AShipThatLeavesKeepsWhatItHasGained) {
  remote.control("wear me 0");
  dock();
  // This is half of a recharge of 300 seconds, so about 3825 of 7650 should be there. Leaving must
  // store that share and remove the process.
  remote.control("time 150");
  sender.leaveStation();
  // The server has to have handled the departure before its ships are read.
  ASSERT_TRUE(until([&] { return !remote.control("get me docked").flag(); }));
  EXPECT_NEAR(remote.control("get me ships").at(3)["shield"].real(), 7650 / 2, 400);
  EXPECT_TRUE(remote.control("get me recharge_processes").empty());
}

}  // namespace
}  // namespace quennary
