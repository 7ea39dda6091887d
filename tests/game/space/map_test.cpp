/*
 * Checks the rules of the world map: whether a sector can be chosen, whether its ground is dimmed,
 * where the focus starts and whose colour a cell has. The large table runs each combination of
 * opening and pilot against the same eight sectors and writes the result as one letter for each,
 * so a position means the same sector in every row.
 */
#include <gtest/gtest.h>

#include "game/space/map/map_rules.h"
#include "game/space/world/sector.h"

using namespace quennary;

namespace {

std::shared_ptr<Sector> mapSector(const char* name, int owner, const char* strategy, const Value& more = {}) {
  Value data = Value::object({{"name", name}, {"owner", owner}, {"strategy", strategy}});
  data.set("pvp_allowed", int(owner == 0));
  data.set("min_size", 1);
  data.set("max_size", owner == 0 ? 2 : 3);
  // These entries come last so that they can replace the defaults above, as the sector for sizes 2
  // to 3 does.
  for (const auto& [key, value] : more.entries()) data.set(key.view(), value);
  return std::make_shared<Sector>(data);
}

Value withOutpost(int type, int faction, int previous = 0) {
  return Value::object(
      {{"outpost",
        Value::object(
            {{"id", 1}, {"outpost_type", type}, {"outpost_faction", faction}, {"claimed_last", previous}})}});
}

}  // namespace

TEST(WorldMap, EveryFilterAndBlockingRule) {
  const std::shared_ptr<Sector> sectors[] = {
      mapSector("1_1_3_3", 1, ""),
      mapSector("1_5_3_3", 1, "", Value::object({{"material", "Moonstone"}})),
      mapSector("1_4_3_3", 1, "pirate#"),
      mapSector("2_7_3_3", 2, "pirate#"),
      mapSector("3_1_3_3", 0, "unicorn#"),
      mapSector("3_2_3_3", 0, "", withOutpost(4, 1)),
      mapSector("3_3_3_3", 0, "", Value::object({{"storm", Value::object()}})),
      mapSector("3_4_3_3", 0, "", Value::object({{"min_size", 2}, {"max_size", 3}})),
  };
  // The alert is set on the sector itself, not through its data. The alert filters open this
  // sector only if the pilot's alertStarted is set as well.
  sectors[5]->hasAlert = true;
  using enum MapFilter;
  using Mission = MapPilot::Mission;
  const auto select = [](MapFilter filter) { return MapOpening{MapOpening::Mode::select, filter}; };
  const MapOpening jump{MapOpening::Mode::jump};
  // One letter for each sector, in the order of MapBlock: open (.), Foreign, tutorial Lock, Tutorial,
  // Mission, Unicorn, Size, Groups and filter (x). A dimmed ground is a d.
  const struct {
    MapOpening opening;
    MapPilot pilot;
    std::string blocks, dims, focus = "here";
  } cases[] = {
      {{}, {}, "...F...S", "...d...."},
      {jump, {{.faction = 2}}, "FFF....S", "ddd....."},
      {jump, {{.level = 15, .shipSize = 2}}, "...F....", "...d...."},
      {jump, {{.level = 16}}, "...FU..S", "...d...."},
      {jump, {{.blueprint = 9, .shipSize = 3}}, "...FUSS.", "...d...."},
      {jump, {.firstPvpFlight = Mission::ahead}, "...FMMMM", "...d...."},
      {jump, {.firstPvpFlight = Mission::active}, "...F.MMM", "...d...."},
      {jump, {.mayMine = false}, ".L.FLLLL", "...d...."},
      {jump, {.seeksPirates = true}, "...F...S", "...d....", "1_4_3_3"},
      {{MapOpening::Mode::jump, none, "1_5_3_3"}, {}, "T.TFTTTT", "...d....", "1_5_3_3"},
      {select(no_basics), {}, "xx.F.xxS", "...d...."},
      {select(pvp), {}, "xxxF.x.S", "dddd.d..", "3_3_3_3"},
      {select(pvp_kill), {}, "xxxF...S", "dddd.d..", "3_3_3_3"},
      {select(pvp_killalert), {}, "xxxFxxxS", "...d....", "3_3_3_3"},
      {select(pvp_killalert), {.alertStarted = true}, "xxxFx.xS", "...d....", "3_3_3_3"},
      {select(pvpdeathmatch), {}, "xxxF..xS", "...d....", "3_3_3_3"},
      {select(pvpstorm), {}, "xxxFxx.S", "dddddd.d", "3_3_3_3"},
      {select(pvpfactionalert), {}, "xxxFxxxS", "...d....", "3_3_3_3"},
      {select(pvpfactionalert), {.alertStarted = true}, "xxxFx.xS", "ddddd.dd", "3_3_3_3"},
      {select(pirate), {}, "xx.FxxxS", "dd.ddddd"},
  };
  for (const auto& row : cases) {
    SCOPED_TRACE(&row - cases);
    std::string blocks, dims;
    for (const auto& sector : sectors) {
      // The value of MapBlock is the index into the letters, so a new value needs its letter at
      // the same place.
      blocks += ".FLTMUSGx"[size_t(blockOf(*sector, row.opening, row.pilot))];
      dims += isGroundDimmed(*sector, row.opening, row.pilot) ? 'd' : '.';
    }
    EXPECT_EQ(blocks, row.blocks);
    EXPECT_EQ(dims, row.dims);
    // "here" is the fallback; a goal sector, the search for pirates and the pvp filters each move
    // the focus elsewhere.
    EXPECT_EQ(firstFocus("here", row.opening, row.pilot), row.focus);
  }
}

// An outpost held by a faction gives its colour. Without a holder the last claimant counts, but
// only in a sector with an owner: 2 beats owner 1, while a neutral sector stays 0. The outpost
// with faction -2 leaves the owner's colour.
TEST(WorldMap, ACellHasTheColourOfItsHolder) {
  EXPECT_EQ(shownFaction(*mapSector("3_2_3_3", 0, "", withOutpost(4, 2))), 2);
  EXPECT_EQ(shownFaction(*mapSector("3_2_3_3", 0, "", withOutpost(4, 0, 2))), 0);
  EXPECT_EQ(shownFaction(*mapSector("1_9_3_3", 1, "", withOutpost(4, 0, 2))), 2);
  EXPECT_EQ(shownFaction(*mapSector("1_9_3_3", 1, "", withOutpost(3, -2))), 1);
  EXPECT_EQ(shownFaction(*mapSector("2_9_3_3", 2, "")), 2);
}
