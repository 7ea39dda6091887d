/*
 * Checks what a Sector makes of its data: the sky that suits it, its spots and areas, and its
 * outpost, along with the lock of its gate. Most tests build a sector from a Value and ask it;
 * those for gates and outposts also change it afterwards and ask again.
 */
#include <gtest/gtest.h>

#include "game/space/outposts/outpost_model.h"
#include "game/space/sky/layers_set.h"
#include "game/space/world/sector.h"

using namespace quennary;

// The order of the rules matters: a home sector keeps its sky even with a pirate strategy. A
// strategy may carry settings after the "#" and still counts.
TEST(Sectors, KnowWhatTheyAreLikeAndHaveTheSkyForIt) {
  const auto named = [](const char* name) { return Value::object({{"name", name}}); };
  const auto planned = [](const char* strategy, const char* name = "1_4_3_3") {
    return Value::object({{"name", name}, {"strategy", strategy}});
  };
  const struct {
    Value data;
    const char* sky;
  } sectors[] = {
      {named("1_1_3_3"), "HomeLayersSet"},
      {planned("pirate#", "2_3_3_3"), "HomeLayersSet"},  // home comes first
      {planned("instance#", "pveinstance_12"), "HivespawnLayersSet"},
      {planned("pirate#wave_time=-1"), "PirateLayersSet"},
      {named("PvEInstance_12"), "PVPLayersSet"},
      {named("pveinstance_x"), "GeneralLayersSet"},
      {Value::object({{"name", "3_1_2_2"}, {"pvp_allowed", 1}}), "PVPLayersSet"},
      {planned(""), "GeneralLayersSet"},
  };
  for (const auto& [data, sky] : sectors)
    EXPECT_EQ(SkyPlan::of(Sector(data)).name, sky) << data["name"].view() << " " << data["strategy"].view();
}

// Entries end with "#" and their fields are split by ":". "7:8" lacks its third field and the
// second slow area its seventh, so both are dropped without harming their neighbours. The area
// "slow" is asked for as "slow_spot".
TEST(Sectors, ReadTheirSpotsAndAreasAndLeaveOutWhatIsCut) {
  const Sector sector(
      Value::object({{"hiding_spots", "100:200:50#7:8#-3.5:4:1#"},
                     {"effect_areas", "slow:1:2:30:40:45:2#slow:1:2:30:40:45#asteroids:9:8:7:6:5:4:3"}}));
  const auto spots = sector.getHidingSpots();
  ASSERT_EQ(spots.size(), 2u);
  EXPECT_EQ(spots[0].position, (Point{100, 200}));
  EXPECT_EQ(spots[1].position, (Point{-3.5f, 4}));
  const auto slow = sector.getEffectEllipses("slow_spot");
  ASSERT_EQ(slow.size(), 1u);
  EXPECT_EQ(slow[0].centre, (Point{1, 2}));
  EXPECT_EQ(slow[0].density, 2);
  EXPECT_EQ(sector.getEffectEllipses("asteroids_spot").size(), 1u);
  EXPECT_TRUE(sector.getEffectEllipses("invisibility_spot").empty());
}

// The last argument of startDecode() and openGate() is the decoder, and the first is the alliance.
// The clock stands at 0, so the times 5000 and 9000 are still ahead. Decoding makes only decoder 2
// wait, and opening the gate ends that wait.
TEST(Sectors, GatesAreLockedForTheDecoderThatWorksOnThem) {
  Sector sector(Value::object({{"name", "3_1_2_2"}}));
  EXPECT_FALSE(sector.isLocked());
  sector.setLock();
  EXPECT_TRUE(sector.isLocked());
  EXPECT_FALSE(sector.isLocked(1));
  EXPECT_FALSE(sector.isWaitingForUnlock());
  sector.startDecode(7, 5000, 1000, 2);  // there is no server, so it is always 0
  EXPECT_TRUE(sector.isWaitingForUnlock(2));
  EXPECT_FALSE(sector.isWaitingForUnlock(1));
  EXPECT_FALSE(sector.isUnlocked());
  sector.openGate(7, 9000, 0, 2);
  EXPECT_TRUE(sector.isUnlocked(2));
  EXPECT_FALSE(sector.isWaitingForUnlock());
  EXPECT_TRUE(sector.isUnlockedByAlliance(7));
  EXPECT_FALSE(sector.isUnlockedByAlliance(8));
}

TEST(Sectors, KeepTheModelOfTheirOutpost) {
  const auto described = [](Value outpost) {
    return Value::object({{"name", "3_1_2_2"}, {"outpost", outpost}});
  };
  Sector sector(described(Value::object({{"outpost_type", 5}})));
  EXPECT_FALSE(sector.hasOutpost());
  EXPECT_FALSE(sector.isBattleStarSector());

  // Without an id there was no outpost; now there is one. Later calls of parse() must update this
  // same model, since others may hold the pointer: held sees the new owner, and data without an
  // outpost doesn't replace it. An outpost_faction wins over claimed_last.
  sector.parse(described(Value::object({{"id", 8}, {"outpost_type", 5}, {"claimed_last", -2}})));
  const auto held = sector.getOutpost();
  EXPECT_TRUE(sector.isBattleStarSector());
  EXPECT_EQ(held->getOwnerFaction(), OutpostModel::kPirates);

  sector.parse(described(Value::object({{"id", 8}, {"outpost_faction", 2}, {"claimed_last", -2}})));
  EXPECT_EQ(held->getOwnerFaction(), 2);
  EXPECT_EQ(held->getSector(), "3_1_2_2");
  sector.parse(described({}));
  EXPECT_EQ(sector.getOutpost(), held);
}
