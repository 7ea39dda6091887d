/*
 * Builds a small project on disk and checks which texts findTextUse reports as missing or unused.
 * Keys appear there in scripts, interface recipes, server data and C++ code, some whole and some
 * put together from pieces, and the test sets matching and orphaned texts side by side.
 */
#include "content/tool/text_use.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include "content/tool/cache.h"

namespace quennary {
namespace {
namespace fs = std::filesystem;

TEST(TextUse, KnowsTextsWhoseKeysArePutTogether) {
  const fs::path folder = fs::path(testing::TempDir()) / ("quennary-texts-" + std::to_string(::getpid()));
  // The pattern tip.{}.text covers tip.12.text but not tip.12.picture. Names from the server data
  // fill other gaps: "Titanium" makes ore.titanium.text used, while nothing yields ore.gone.text,
  // and "Pirate scout" becomes pirate_scout.
  writeFile(folder / "content/texts/en/shop.txt",
            "alert.title = Alert\ntip.12.text = Tip\ntip.12.picture = None\ntitanium.name = Titanium\n"
            "gone.name = Gone\nore.titanium.text = Titanium\nore.gone.text = Gone\n"
            "pilot.pirate_scout = Pirate scout\ndeep_ore.name = Deep ore\nstep.7.head = Step\n"
            "shop.buy = Buy\nshop.old.a = Old\nshop.old.b = Old\npage.lost = Lost\n");
  writeFile(folder / "web/page.js", "failed('page.lost');");
  writeFile(folder / "content/interface/hud/alert.txt",
            "window ALERT\n  text _ @alert.title 20\n  text _ @step.${step}.head\n");
  writeFile(folder / "server/data/items.json",
            R"([{"id": "Titanium", "nick": "Pirate scout", "type": "deep_ore:%"}])");
  writeFile(folder / "src/game/shop.cpp",
            R"(show(Global::_ln("shop.buy"), Global::_lnR("shop.sell", "%n", count));
               screen.setStatus("Logging in"); screen.setStatus("");
               tip(fmt::format("tip.{}.text", day)); name(Global::_ln(item.name + ".name"));
               ore(Global::_ln("ore." + item.name + ".text")); name(Global::_ln("pilot." + nick));)");
  const TextUse use = findTextUse(Plan(folder / "content"));
  // A status is looked up in small letters, and the empty one is passed over.
  EXPECT_EQ(use.missing, (std::vector<std::string>{"logging in", "shop.sell"}));
  EXPECT_EQ(use.unused, (std::vector<std::string>{"gone.name", "ore.gone.text", "shop.old.a", "shop.old.b",
                                                  "tip.12.picture"}));
  // Unused texts that share their first word are folded into one entry with their count; a single
  // one keeps its full key.
  EXPECT_EQ(use.unusedGroups(),
            (std::vector<std::string>{"gone.name", "ore.gone.text", "2 texts shop...", "tip.12.picture"}));
  fs::remove_all(folder);
}

}  // namespace
}  // namespace quennary
