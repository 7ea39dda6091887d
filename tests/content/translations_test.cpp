#include <gtest/gtest.h>

#include <regex>
#include <set>

#include "base/utf8.h"
#include "content/tool/interface/texts.h"
#include "content/tool/interface/type.h"

namespace quennary {
namespace {

/// What the game replaces, splits at or reads as markup. A language may put them in another order.
std::multiset<std::string> placeholders(const std::string& text) {
  static const std::regex kPlaceholder(R"(%count%|%[a-z]+|<[A-Z]+>|\{\d*\}|\[/?[a-z]\d?\]|;;)");
  return {std::sregex_token_iterator(text.begin(), text.end(), kPlaceholder), {}};
}

TEST(Translations, KeepThePlaceholdersOfTheEnglishText) {
  const Texts texts(Plan("content"));
  for (const auto& [language, all] : texts.languages())
    for (const auto& [key, text] : all)
      EXPECT_EQ(placeholders(text), placeholders(texts.text("en", key))) << key << " in " << language;
}

TEST(Translations, UseOnlyLettersThatAFontHolds) {
  const Plan plan("content");
  const Texts texts(plan);
  // The large face comes only with these languages. Headings fall back on the text face, so it decides.
  const std::set<std::string> withLargeFace = {"zh", "ko", "jp"};
  const Type type(plan.folder() / "fonts");
  for (const auto& [language, all] : texts.languages())
    for (const auto& [key, text] : all)
      for (std::string_view rest = text; !rest.empty();) {
        const char32_t letter = nextCharacter(rest);
        EXPECT_TRUE(letter == '\n' || type.holds("body", letter, withLargeFace.contains(language)))
            << "U+" << std::hex << uint32_t(letter) << " of " << key << " in " << language;
      }
}

}  // namespace
}  // namespace quennary
