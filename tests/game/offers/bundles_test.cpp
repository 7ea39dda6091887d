#include "game/offers/deals/bundles.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>
#include <map>
#include <sstream>

#include "base/json.h"

using namespace quennary;

TEST(Bundles, ShowWhatTheServerCredits) {
  std::stringstream file;
  file << std::ifstream("server/data/packs.json").rdbuf();
  const Value table = parseJson(file.str()).value();
  for (const Bundle& bundle : kBundles) {
    std::map<int, int> shown, credited;
    for (const auto& [id, amount] : bundle.contents)
      if (id != 0) shown[id] = std::max(amount, 1);
    for (const Value& pack : table["rows"].items()) {
      if (pack["pack_name"].view() != bundle.pack) continue;
      const Value& content = pack["content"];
      if (content.has("solar")) credited[item::kSolar] = content["solar"].number();
      if (content.has("credits")) credited[item::kCredits] = content["credits"].number();
      for (const auto& [id, amount] : content["items"].entries())
        credited[Value(id).number()] = amount.number();
      if (content["rent"].isNumber()) credited[content["rent"].number()] = 1;
      for (const Value& id : content["rent"].items()) credited[id.number()] = 1;
    }
    EXPECT_EQ(shown, credited) << bundle.pack;
  }
}
