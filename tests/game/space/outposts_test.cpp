/*
 * Checks the outpost rules that turn plain data into what is shown or offered: art and marker for
 * a model, menu rows for a viewer, and the division of a transferred cargo. Nothing is drawn or
 * sent.
 */
#include <gtest/gtest.h>

#include "game/space/outposts/outpost_levels.h"
#include "game/space/outposts/outpost_looks.h"
#include "game/space/outposts/outpost_menu_rules.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/outposts/transfers/transfer_orders.h"

namespace quennary {
namespace {

// With a maximum of 100 the shield is also the percentage: 50 is still intact, 49 burns and 0 is
// broken. Art without an owner takes the colour of claimed_last, here always 1, whereas the marker
// doesn't. A level of 9 is drawn with the art of level 3.
TEST(OutpostLooks, FollowTypeOwnerAndCondition) {
  const struct {
    int type, owner, level, shield, site;
    const char *art, *marker;
  } cases[] = {{3, 0, 1, 50, 0, "pirateoutpost_ok", "pirate_outpost"},
               {3, 0, 1, 49, 0, "pirateoutpost_burning", "pirate_outpost"},
               {7, 0, 1, 0, 0, "refinery_broken", "pirate_outpost"},
               {2, 1, 1, 0, 1, "outpost_construction_red", "red_outpost"},
               {4, 2, 1, 0, 1, "factionoutpost_broken_green", "green_outpost"},
               {4, 0, 1, 0, 0, "factionoutpost_broken_red", "outpost_blue"},
               {6, 2, 9, 10, 0, "factionoutpost_level3_green", "green_outpost"},
               {5, 1, 3, 100, 0, "B_Star03_R", "red_battlestar"}};
  for (const auto& one : cases) {
    const OutpostModel outpost(Value::object({{"outpost_type", one.type},
                                              {"outpost_faction", one.owner},
                                              {"claimed_last", 1},
                                              {"shield", one.shield},
                                              {"maxshield", 100},
                                              {"under_construction", one.site}}));
    EXPECT_EQ(outpostArt(outpost, one.level, 2), one.art);
    EXPECT_EQ(outpostMarker(outpost), one.marker) << one.art;
  }
}

TEST(OutpostMenu, OffersWhatTheViewerMayDo) {
  const OutpostViewer friendly{.ownFaction = true}, member{.ownFaction = true, .sameAlliance = true};
  const OutpostViewer builder{.ownFaction = true, .builder = true};
  const OutpostViewer officer{.ownFaction = true, .sameAlliance = true, .officer = true};
  // The rows are joined in the order in which outpostOptions() lists them, so the order is checked
  // too. Upgrading type 5 takes an officer, while type 2 or 4 is tried with its builder.
  const struct {
    int type, level;
    bool upgrading;
    OutpostViewer viewer;
    const char* rows;
  } cases[] = {{2, 1, false, builder, "upgrade collect transfer "},
               {2, 2, false, builder, "collect transfer "},
               {4, 2, true, builder, "upgrade_progress collect transfer "},
               {4, 2, true, friendly, "transfer "},
               {4, 1, false, {}, ""},
               {6, 1, false, builder, "collect transfer "},
               {5, 3, false, officer, "upgrade transfer "},
               {5, 4, false, officer, "transfer "},
               {5, 3, false, member, "transfer "},
               {5, 3, false, friendly, ""},
               {3, 1, false, friendly, ""}};
  for (const auto& one : cases) {
    std::string rows;
    // The panel decides first whether this viewer gets a menu at all; the options are asked only
    // after that.
    if (outpostMenuChoice(one.type, OutpostCondition::standing, one.viewer).panel != OutpostPanelKind::none)
      for (const auto& [part, shown] : outpostOptions(one.type, one.level, one.upgrading, one.viewer))
        if (shown) rows += std::string(part) + " ";
    EXPECT_EQ(rows, one.rows) << "type " << one.type << ", level " << one.level;
  }
}

TEST(TransferOffers, TakeTheLastMaterialAndRoundTheFeeDown) {
  // Material 99 has nothing left, so 98 is the last one that can go. Of its 400 units 150 fit;
  // five percent of them is 7.5, so the builder gets 7 and the remaining 143 are transferred.
  // Passing true drops the fee and all 150 go.
  const OutpostUpgradeLevel level(Value::object({{"transfer_volume", 150}, {"builder_cut", 5}}));
  const std::vector<CargoItem> cargo = {{97, "", 20}, {98, "", 400}, {99, "", 0}};
  const auto offer = transferOffer(cargo, level, false);
  ASSERT_TRUE(offer);
  EXPECT_EQ(offer->material.id, 98);
  EXPECT_EQ(offer->transferCut, 143);
  EXPECT_EQ(offer->builderCut, 7);
  EXPECT_EQ(transferOffer(cargo, level, true)->transferCut, 150);
  EXPECT_FALSE(transferOffer(cargo, OutpostUpgradeLevel(), false)) << "the level is unknown";
}

}  // namespace
}  // namespace quennary
