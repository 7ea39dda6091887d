#include <gtest/gtest.h>

#include "game/account/inside/input_rules.h"
#include "game/account/site_calls.h"

namespace quennary {
namespace {

TEST(Account, TakesWhatTheServiceTakes) {
  struct Case {
    rules::Rule rule;
    const char* text;
    bool good;
  };
  const Case cases[] = {
      {rules::nickLength, "ab", false},
      {rules::nickLength, "Zoë", true},
      {rules::nickLength, "\xF0\x9F\x9A\x80\xF0\x9F\x9A\x80", true},  // two rockets count for four
      {rules::nickLength, "12345678901234567890", true},
      {rules::nickLength, "123456789012345678901", false},
      {rules::nickCharacters, "Mira of-the_North 7", true},
      {rules::nickCharacters, "Mira ", true},
      {rules::nickCharacters, " Mira", false},
      {rules::nickCharacters, "Mi  ra", false},
      {rules::nickCharacters, "Zoë", false},
      {rules::email, "a.b+c%d@mail.example.com", true},
      {rules::email, "A@B-c.DE", true},
      {rules::email, "@example.com", false},
      {rules::email, "mira@example", false},
      {rules::email, "mira@.com", false},
      {rules::email, "mira@example.c", false},
      {rules::email, "mira@example.travel", false},
      {rules::email, "mira@one@example.com", false},
      {rules::password, "abc_-9", true},
      {rules::password, "abcde", false},
      {rules::password, "abcdefghijklmnopqrstu", false},
      {rules::password, "abc def", false},
  };
  for (const auto& [rule, text, good] : cases) EXPECT_EQ(rule(text), good) << text;
}

TEST(Account, LetsNobodysIdChangeAnAddress) {
  EXPECT_EQ(SiteCalls::getFBPictureURL("4711", "type=square"),
            "https://graph.facebook.com/4711/picture?type=square");
  EXPECT_EQ(SiteCalls::getFBPictureURL("../me?x=", "type=square"),
            "https://graph.facebook.com/..%2Fme%3Fx%3D/picture?type=square");
}

}  // namespace
}  // namespace quennary
