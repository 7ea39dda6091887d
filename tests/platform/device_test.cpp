/*
 * Tests how addresses are handed to the system's opener and how functions are exchanged with a web
 * page. Both use a replacement for the other side: a small script found through PATH, and a
 * function that answers as the page would.
 */
#include "platform/device.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#include "platform/page.h"

namespace quennary {
namespace {

TEST(Device, OpensOnlyWebAddressesAndWithoutAShell) {
  // mkdtemp writes the real name over the six X in place, so this has to be a string that can be
  // changed.
  std::string folder = testing::TempDir() + "quennary-opens-XXXXXX";
  ASSERT_TRUE(mkdtemp(folder.data()));
  const std::string program = folder + "/xdg-open", told = folder + "/told";
  // Writes the number of arguments and then each of them, all followed by a bar. The file gets its
  // final name only when complete, so the wait below cannot read half of it.
  std::ofstream(program) << "#!/bin/sh\nprintf '%s|' $# \"$@\" >" << told << ".new && mv " << told << ".new "
                         << told;
  chmod(program.c_str(), 0700);
  const std::string path = std::getenv("PATH");
  // Put in front, so this script is found before an installed xdg-open.
  setenv("PATH", (folder + ":" + path).c_str(), 1);

  for (const char* refused : {"file:///etc/passwd", "--help", "", "javascript:1", "https://a b"})
    EXPECT_FALSE(openAddress(refused)) << refused;
  const std::string address = "https://example.com/?a=$(id)&b=';id;'";
  EXPECT_TRUE(openAddress(address));
  // The script runs in a process of its own, so this looks for its file for about two seconds at
  // most.
  for (int i = 0; i < 2000 && !std::filesystem::exists(told); ++i)
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  std::string line;
  std::getline(std::ifstream(told), line);
  // One argument, with $(id) and the quotes as they were: no shell has read the address.
  EXPECT_EQ(line, "1|" + address + "|");
  setenv("PATH", path.c_str(), 1);
  std::filesystem::remove_all(folder);
}

TEST(Page, OffersAndAnswersByName) {
  Scope scope;
  EXPECT_FALSE(Page::present());
  EXPECT_TRUE(Page::call("share", {}).isNone());
  Page::offer(scope, "sum", [](const Value& numbers) -> Value {
    int64_t sum = 0;
    numbers.each([&](const Value& number) { sum += number.integer(); });
    return sum;
  });
  Page::standIn([](std::string_view function, const Value& arguments) -> Value {
    if (function == "parameter") return "value of " + arguments.text();
    // The page calls back into the program here: 21 is sent twice to "sum", which gives 42. Once
    // the scope has ended, "sum" is gone and the same call gives none.
    return function == "twice" ? Page::receive("sum", Value::list({arguments, arguments})) : Value();
  });
  EXPECT_EQ(Page::parameter("ref"), "value of ref");
  EXPECT_EQ(Page::call("twice", 21).number(), 42);
  scope.reset();
  EXPECT_TRUE(Page::call("twice", 21).isNone());
  // Takes the replacement away, so that it does not answer in later tests.
  Page::standIn(nullptr);
}

}  // namespace
}  // namespace quennary
