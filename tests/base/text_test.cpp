#include <gtest/gtest.h>

#include "base/md5.h"
#include "base/utf8.h"

namespace quennary {
namespace {

TEST(Md5, MatchesKnownDigests) {
  EXPECT_EQ(md5(""), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(md5("message digest"), "f96b697d7cb7938d525a2f31aaf161d0");
  EXPECT_EQ(md5("12345678901234567890123456789012345678901234567890123456789012345678901234567890"),
            "57edf4a22be3c955ac49da2e2107b67a");
}

TEST(Utf8, ReplacesBrokenBytes) {
  const struct {
    const char* from;
    const char* to;
  } cases[] = {
      {"Größe 守望者 🚀", "Größe 守望者 🚀"},
      {"a\xFF"
       "b",
       "a\uFFFD"
       "b"},
      {"\xE5\xAE", "\uFFFD\uFFFD"},            // cut off
      {"\xC0\x80", "\uFFFD\uFFFD"},            // overlong
      {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"},  // half of a pair
  };
  for (const auto& [from, to] : cases) EXPECT_EQ(validUtf8(from), to);
  EXPECT_EQ(countCharacters("守望者"), 3u);
  EXPECT_EQ(characterOffset("守望者", 2), 6u);
}

}  // namespace
}  // namespace quennary
