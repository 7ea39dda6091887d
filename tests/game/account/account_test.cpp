/*
 * Holds the account rules and the building of picture addresses to fixed examples. Each rule is a
 * plain function from a text to yes or no, so one table of functions, texts and verdicts feeds a
 * single loop. The other tests compare pairs of names and whole addresses.
 */
#include <gtest/gtest.h>

#include "game/account/site_calls.h"
#include "rules/accounts.h"

namespace quennary {
namespace {

TEST(Account, TakesWhatTheServiceTakes) {
  struct Case {
    bool (*rule)(std::string_view);
    const char* text;
    bool good;
  };
  // Many rows stand on both sides of a limit: a nick of 20 passes and one of 21 fails, a password
  // of 6 passes and one of 5 fails.
  const Case cases[] = {
      {account_rules::hasNickLength, "ab", false},
      {account_rules::hasNickLength, "Zoë", true},
      {account_rules::hasNickLength, "\xF0\x9F\x9A\x80\xF0\x9F\x9A\x80", true},  // two rockets count for four
      {account_rules::hasNickLength, "12345678901234567890", true},
      {account_rules::hasNickLength, "123456789012345678901", false},
      {account_rules::hasNickCharacters, "Mira of-the_North 7", true},
      {account_rules::hasNickCharacters, "Mira ", true},
      {account_rules::hasNickCharacters, " Mira", false},
      {account_rules::hasNickCharacters, "Mi  ra", false},
      {account_rules::hasNickCharacters, "Zoë", false},
      {account_rules::isOwnNick, "Guest_6", false},
      {account_rules::isOwnNick, "guests", true},
      {account_rules::isEmail, "a.b+c%d@mail.example.com", true},
      {account_rules::isEmail, "A@B-c.DE", true},
      {account_rules::isEmail, "@example.com", false},
      {account_rules::isEmail, "mira@example", false},
      {account_rules::isEmail, "mira@.com", false},
      {account_rules::isEmail, "mira@example.c", false},
      {account_rules::isEmail, "mira@example.travel", false},
      {account_rules::isEmail, "mira@one@example.com", false},
      {account_rules::isReservedNick, "ADM1N", true},
      {account_rules::isReservedNick, "captain Grlnt", true},
      {account_rules::isReservedNick, "Adminton", false},
      {account_rules::isPassword, "abc_-9", true},
      {account_rules::isPassword, "abcde", false},
      {account_rules::isPassword, "abcdefghijklmnopqrstu", false},
      {account_rules::isPassword, "abc def", false},
  };
  for (const auto& [rule, text, good] : cases) EXPECT_EQ(rule(text), good) << text;
}

TEST(Account, TellsWhichNamesLookAlike) {
  // Case is ignored for the R, and I, l and 1 count as one sign, as do O and 0.
  EXPECT_TRUE(account_rules::looksLike("RoseIll O", "rose1lI 0"));
  // A capital L is not taken for a capital I, though a small l is.
  EXPECT_FALSE(account_rules::looksLike("Lia", "Ila")) << "both are names";
  EXPECT_FALSE(account_rules::looksLike("Lia", "Liam"));
}

TEST(Account, LetsNobodysIdChangeAnAddress) {
  EXPECT_EQ(SiteCalls::getFBPictureURL("4711", "type=square"),
            "https://graph.facebook.com/4711/picture?type=square");
  // The slash, question mark and equals sign are escaped, so the whole id remains one step of the
  // path.
  EXPECT_EQ(SiteCalls::getFBPictureURL("../me?x=", "type=square"),
            "https://graph.facebook.com/..%2Fme%3Fx%3D/picture?type=square");
}

}  // namespace
}  // namespace quennary
