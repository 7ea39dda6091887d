#include "platform/files.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "base/log.h"

namespace quennary {
namespace {

class Files : public testing::Test {
 protected:
  void SetUp() override {
    std::string place = testing::TempDir() + "quennary-files-XXXXXX";
    ASSERT_TRUE(mkdtemp(place.data()));
    place_ = place;
    keepFilesUnder(place_);
  }
  void TearDown() override { std::filesystem::remove_all(place_); }
  void overwrite(const std::string& name, std::string_view bytes) const {
    std::ofstream(savedFiles().path() + "/" + name, std::ios::trunc) << bytes;
  }
  std::string place_;
};

TEST_F(Files, RefusesNamesThatLeadOut) {
  for (const char* name :
       {"", "/etc/passwd", "..", "../x", "a/../../x", "a//b", "a/", "./a", "a\\b", "a\nb"}) {
    EXPECT_FALSE(safeName(name)) << name;
    EXPECT_FALSE(savedFiles().write(name, "x")) << name;
    EXPECT_FALSE(savedFiles().read(name)) << name;
  }
  for (const char* name : {"a", "a/b.c", "..a", "Ümlaut 1.png"}) EXPECT_TRUE(safeName(name)) << name;
}

TEST_F(Files, KeepsFilesForTheirOwnerOnly) {
  ASSERT_TRUE(savedFiles().write("logins/first", std::string("a\0b", 3)));
  ASSERT_TRUE(savedFiles().write("logins/first", "shorter"));
  EXPECT_EQ(savedFiles().read("logins/first"), "shorter");
  EXPECT_FALSE(savedFiles().read("logins/first", 3)) << "longer than asked for";
  const std::filesystem::directory_iterator written(savedFiles().path() + "/logins");
  EXPECT_EQ(std::distance(begin(written), end(written)), 1) << "nothing is left beside it";
  struct stat facts;
  ASSERT_EQ(stat((savedFiles().path() + "/logins/first").c_str(), &facts), 0);
  EXPECT_EQ(facts.st_mode & 0777, 0600u);
  ASSERT_EQ(stat((savedFiles().path() + "/logins").c_str(), &facts), 0);
  EXPECT_EQ(facts.st_mode & 0777, 0700u);
  savedFiles().clear();
  EXPECT_FALSE(savedFiles().has("logins/first"));
}

TEST_F(Files, AStoreFallsBackToTheCopyBefore) {
  for (int i = 1; i <= 3; ++i) ASSERT_TRUE(saveStore("settings", Value::object({{"save", i}})));
  overwrite("settings.json", "{\"save\": ");
  EXPECT_EQ(loadStore("settings")["save"].number(), 2);
  EXPECT_TRUE(logged(Level::warning, "settings is incomplete"));
  ASSERT_TRUE(saveStore("settings", Value::object({{"save", 4}})));
  overwrite("settings.json", "");
  EXPECT_EQ(loadStore("settings")["save"].number(), 2) << "the damaged copy must not have replaced it";
}

TEST_F(Files, AStoreSurvivesBeingKilledWhileSaving) {
  const std::string filling(20000, 'x');
  int saved = 0;
  for (int round = 0; round < 10; ++round) {
    int done[2];
    ASSERT_EQ(pipe(done), 0);
    const pid_t child = fork();
    if (child == 0)
      for (int i = saved + 1;; ++i)
        if (saveStore("game", Value::object({{"save", i}, {"filling", filling}})))
          if (write(done[1], &i, sizeof i) < 0) _exit(1);
    ::close(done[1]);
    ASSERT_EQ(read(done[0], &saved, sizeof saved), ssize_t(sizeof saved));
    usleep(useconds_t(round * 333));
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    while (read(done[0], &saved, sizeof saved) > 0) {
    }
    ::close(done[0]);
    const Value found = loadStore("game");
    EXPECT_EQ(found["filling"].text().size(), filling.size());
    EXPECT_GE(found["save"].number(), saved);
    saved = found["save"].number();
  }
}

}  // namespace
}  // namespace quennary
