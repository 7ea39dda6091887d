#include <gtest/gtest.h>

#include <chrono>

#include "base/utf8.h"
#include "display/text.h"
#include "game/social/chat/chat_controller.h"
#include "game/social/chat/message_list.h"

namespace quennary {
namespace {

using namespace std::chrono_literals;

constexpr float kWidth = 304;

TEST(ChatLine, IsCutOffBetweenLettersAndFillsItsWidth) {
  for (const std::string word : {"some words ", "Привет ", "漢字と", "🚀"}) {
    std::string text;
    for (int i = 0; i < 400; ++i) text += word;
    const UIChatMessageClassic line({.sender = "Mira", .text = text}, kWidth, 20, false);
    const auto& shown = dynamic_cast<const TextField&>(*line.children().back());
    ASSERT_TRUE(shown.text().ends_with("..."));
    const std::string kept = shown.text().substr(0, shown.text().size() - 3);
    EXPECT_TRUE(text.starts_with(kept) && validUtf8(kept) == kept) << kept;
    EXPECT_LE(shown.x + shown.textWidth(), kWidth);
    const std::string longer = text.substr(0, characterOffset(text, countCharacters(kept) + 1)) + "...";
    EXPECT_GT(shown.x + measureText(longer, shown.style()).x, kWidth) << kept;
  }
}

TEST(ChatLine, OfAnyLengthIsCutAtOnce) {
  const auto begin = std::chrono::steady_clock::now();
  const UIChatMessageClassic line({.sender = "Mira", .text = std::string(30'000, 'x')}, kWidth, 20, false);
  EXPECT_LT(std::chrono::steady_clock::now() - begin, 1s);
}

TEST(ChatLine, IsWholeWhereItFits) {
  const UIChatMessageClassic line({.sender = "Mira", .text = "Here I am"}, kWidth, 20, false);
  EXPECT_EQ(dynamic_cast<const TextField&>(*line.children().back()).text(), "Here I am");
}

}  // namespace
}  // namespace quennary
