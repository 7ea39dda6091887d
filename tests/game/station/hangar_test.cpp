/*
 * Checks two displays of the hangar that are computed from plain values: the row of stars for an
 * upgrade level, and the shield of a ship while it recharges and restores. Both take their state
 * as input, the shield also the time, so no clock or server is needed.
 */
#include <gtest/gtest.h>

#include "game/player/ship_object.h"
#include "game/station/hangar/widgets/shield_container.h"
#include "game/station/hangar/widgets/upgrade_status.h"

namespace quennary {
namespace {

// Level 7 with five places is two stars into the second tier, so two silver ones cover the first
// bronze ones and the next star takes the third place. A full row starts again at its first place.
TEST(UpgradeStatus, StarsFillARowAndThenTheNextTierTakesItsPlaces) {
  enum Next { nothing, possible, running };
  // B, S and G are the grades, * is the blue star and + the green one.
  const struct {
    int level, highest, row, size;
    Next next;
    const char* drawn;
  } cases[] = {{0, 15, 5, 0, nothing, ""},
               {3, 15, 5, 0, possible, "BBB+"},
               {5, 15, 5, 0, possible, "+BBBB"},
               {7, 15, 5, 0, possible, "SS+BB"},
               {10, 15, 5, 0, running, "*SSSS"},
               {12, 15, 5, 0, nothing, "GGSSS"},
               {15, 15, 5, 0, possible, "GGGGG"},
               {15, 15, 5, 0, running, "*GGGG"},
               // What has few levels is golden early.
               {2, 3, 3, 0, nothing, "GG"},
               {4, 5, 3, 0, possible, "GG+"},
               {4, 9, 3, 0, nothing, "SBB"},
               // What is made for one size of ships has one grade, and still shows what is going on.
               {2, 9, 3, 2, nothing, "SS"},
               {4, 9, 3, 2, running, "S*S"},
               {8, 9, 3, 3, possible, "GG+"}};
  for (const auto& one : cases) {
    UpgradeStatus status;
    status.currentLevel = one.level;
    status.maxLevel = one.highest;
    status.starsOnLevel = one.row;
    status.itemSize = one.size;
    status.isUpgradable = one.next != nothing;
    // A running upgrade also counts as upgradable, and its blue star must win over the green one.
    status.hasActiveProcess = one.next == running;
    std::string drawn;
    for (const UpgradeStatus::Star star : status.row()) drawn += "BSG*+"[star];
    EXPECT_EQ(drawn, one.drawn) << "level " << one.level << " of " << one.highest;
  }
}

TEST(ShieldReading, ClimbsWithTheRechargeAndThenWithTheRestore) {
  const ShipObject ship(Value::object({{"shield", 200}, {"maxshield", 1000}, {"full_maxshield", 2000}}));
  const auto process = [](int start, int end, int speedUps = 0) {
    return ShieldProcess(
        Value::object({{"start_time", start * 1000}, {"end_time", end * 1000}, {"speedup_times", speedUps}}));
  };
  // After 25 of 100 seconds a quarter of the missing 800 is back: 200 + 200 = 400. A speed-up
  // halves what remains, so 25 seconds left after one speed-up are a quarter of the work, which
  // gives 800. The restore then raises shield and capacity together, at half time to 1500. A
  // recharge of no length counts as complete and must not divide by zero.
  const struct {
    ShieldProcess recharge, restore;
    int second;
    ShieldReading::State state;
    double shield, capacity;
  } cases[] = {{process(0, 100), process(0, 200), 25, ShieldReading::RECHARGING, 400, 1000},
               {process(0, 50, 1), {}, 25, ShieldReading::RECHARGING, 800, 1000},
               {process(0, 100), process(0, 200), 100, ShieldReading::RESTORING, 1500, 1500},
               {process(30, 30), {}, 25, ShieldReading::RECHARGING, 1000, 1000},
               {process(0, 100), {}, 100, ShieldReading::IDLE, 200, 2000}};
  for (const auto& one : cases) {
    const ShieldReading reading = ShieldReading::of(ship, one.recharge, one.restore, one.second * 1000);
    EXPECT_EQ(reading.state, one.state);
    EXPECT_EQ(reading.shield, one.shield);
    EXPECT_EQ(reading.capacity, one.capacity);
  }
}

}  // namespace
}  // namespace quennary
