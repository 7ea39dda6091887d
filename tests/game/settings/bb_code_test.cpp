#include "game/settings/help/bb_code.h"

#include <gtest/gtest.h>

using namespace quennary;

TEST(BBCode, OnlyItsOwnTagsBecomeMarkup) {
  const std::pair<const char*, const char*> cases[] = {
      {"[b]open", "<b>open"},
      {"[y1]solar[/y1]", R"(<FONT COLOR="#daf400">solar</FONT>)"},
      {"[B]loud[/B] [x]", "[B]loud[/B] [x]"},
      {"<font size=500> &lt;", "&lt;font size=500&gt; &amp;lt;"},
  };
  for (const auto& [text, markup] : cases) EXPECT_EQ(parseBBCode(text), markup);
}
