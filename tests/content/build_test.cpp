/*
 * Runs small builds in a temporary folder and checks what is made, kept, restored and removed. The
 * fixture writes recipes, run turns each name into a job and joins their parts into one table, and
 * served reads what ended up in the store. Store and cache outlive a single run, so a test tells
 * its story by changing recipes or options between runs. Other tests cover the memory limit, the
 * thread pool and the reading of recipes.
 */
#include "content/tool/build.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <atomic>

#include "base/md5.h"
#include "content/tool/cache.h"
#include "content/tool/recipe.h"
#include "content/tool/thread_pool.h"

namespace quennary {
namespace {
namespace fs = std::filesystem;

class BuildTest : public testing::Test {
 protected:
  BuildTest() {
    const auto* test = testing::UnitTest::GetInstance()->current_test_info();
    // Test name and process number keep tests that run at the same time out of each other's
    // folders.
    folder_ =
        fs::path(testing::TempDir()) / (std::string("quennary-") + test->name() + std::to_string(::getpid()));
    fs::remove_all(folder_);
    options_.store = folder_ / "store";
    options_.cache = folder_ / "cache";
    recipe("a", "one");
    recipe("b", "two");
  }
  ~BuildTest() override { fs::remove_all(folder_); }

  void recipe(const std::string& name, const std::string& text) {
    writeFile(folder_ / "recipes" / name, text);
  }
  std::string served(const std::string& path) const {
    return fs::exists(options_.store / path) ? readFile(options_.store / path) : "nothing";
  }

  /// One job for each recipe: it serves the text in capitals.
  BuildResult run() {
    Plan plan(folder_ / "recipes");
    for (const std::string& name : names_) {
      Job job;
      job.name = "copy/" + name;
      job.recipes = {name};
      // The plan is captured by reference and dies with run, which is fine because build has
      // finished with the jobs by then.
      job.make = [&, name](Results& results) {
        const std::string text = plan.read(name);
        if (text == "broken") throw std::runtime_error("cannot draw this");
        // The paths in braces get the same content, so one text is served under both out and web.
        results.file("out/" + name, text, {"web/" + name});
        results.part("list", name + "=" + text);
      };
      plan.add(job);
    }
    plan.table("list", "out/list", [](const std::vector<std::string>& parts) {
      std::string all;
      for (const std::string& part : parts) all += part + ";";
      return all;
    });
    return build(plan, options_);
  }

  fs::path folder_;
  BuildOptions options_;
  std::vector<std::string> names_{"a", "b"};
};

TEST_F(BuildTest, MakesOnlyWhatChanged) {
  EXPECT_EQ(run().made, 2);
  EXPECT_EQ(served("out/a"), "one");
  EXPECT_EQ(served("web/a"), "one");
  EXPECT_EQ(served("out/list"), "a=one;b=two;");
  EXPECT_EQ(run().made, 0);

  recipe("b", "three");
  EXPECT_EQ(run().made, 1);
  EXPECT_EQ(served("web/b"), "three");
  EXPECT_NE(served("files.txt").find(md5("three") + " web/b\n"), std::string::npos) << "clients look there";
  EXPECT_EQ(served("out/list"), "a=one;b=three;");

  // The result for this text was kept from the first run, so it comes back without counting as
  // made.
  recipe("b", "two");  // still in the cache
  EXPECT_EQ(run().made, 0);
  EXPECT_EQ(served("out/b"), "two");

  fs::remove(options_.store / "out/a");  // lost files come back
  EXPECT_EQ(run().made, 0);
  EXPECT_EQ(served("out/a"), "one");
}

TEST_F(BuildTest, AFailureLeavesTheRestAndWhatWasThere) {
  run();
  recipe("a", "broken");
  recipe("b", "new");
  const BuildResult result = run();
  EXPECT_EQ(result.failed, 1);
  EXPECT_EQ(served("out/a"), "one");
  EXPECT_EQ(served("out/b"), "new");
  // The failed job still counts in the table with its earlier part, a=one, beside the new part of
  // b.
  EXPECT_EQ(served("out/list"), "a=one;b=new;");
}

TEST_F(BuildTest, RemovesWhatNothingMakesAnyMore) {
  run();
  names_ = {"b"};
  run();
  EXPECT_EQ(served("out/a"), "nothing");
  EXPECT_EQ(served("web/a"), "nothing");
  EXPECT_EQ(served("out/b"), "two");
}

TEST_F(BuildTest, OneJobAloneKeepsTheTablesWhole) {
  run();
  recipe("a", "new");
  options_.only = "copy/a";
  // The new cache knows nothing of copy/b, and only copy/a is asked for, yet the part of b must
  // not drop out of the table.
  options_.cache = folder_ / "another cache";
  run();
  EXPECT_EQ(served("out/list"), "a=new;b=two;");
}

TEST_F(BuildTest, WaitsForMemory) {
  Plan plan(folder_ / "recipes");
  std::atomic<int> running = 0, most = 0;
  for (int i = 0; i < 12; ++i) {
    Job job;
    job.name = std::to_string(i);
    job.megabytes = i == 3 ? 9000 : 40;  // one is larger than all there is
    // The large job weighs 3, so alone it reaches the limit checked below, and with a single small
    // job beside it the sum is 4. It can never fit into 100 megabytes, so it has to be let in when
    // nothing else runs.
    job.make = [&, weight = i == 3 ? 3 : 1](Results&) {
      const int now = running += weight;
      // Raises most to now unless another thread has set it as high already. A failed exchange
      // loads the current value into seen, and the loop looks again.
      for (int seen = most; seen < now && !most.compare_exchange_weak(seen, now);) {
      }
      inParallel(20, [](int) { std::this_thread::yield(); });
      running -= weight;
    };
    plan.add(job);
  }
  options_.megabytes = 100;
  EXPECT_EQ(build(plan, options_).made, 12);
  EXPECT_LE(most, 3);
}

TEST(ThreadPool, WhoWaitsBeginsNoOtherJob) {
  ThreadPool pool(2);
  // Each thread has its own flag, set only while it sits in until. If the waiting thread took up
  // another job, that job would find the flag set. Job 0 doesn't count itself, so done ends at 19,
  // and changed makes the waiter test its condition again.
  static thread_local bool waiting = false;
  std::atomic<int> done = 0;
  pool.each(20, [&](int i) {
    if (i == 0) {
      waiting = true;
      pool.until([&] { return done == 19; });
      waiting = false;
      return;
    }
    EXPECT_FALSE(waiting);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    ++done;
    pool.changed();
  });
}

TEST_F(BuildTest, RecipesUseOthersAndNameTheLineOfAMistake) {
  recipe("base", "mat hull 8A7F75 panel=15\n");
  recipe("ship", "# remark\nuse base\nplate hull single z=9 50,3 47,-8.5  # more\n");
  const Plan plan(folder_ / "recipes");
  // The use line is replaced by the one line of base and the remark vanishes, which leaves two
  // lines.
  const std::vector<RecipeLine> lines = readRecipe(plan, "ship");
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_EQ(lines[0].number("panel"), 15);
  EXPECT_TRUE(lines[1].has("single"));
  EXPECT_EQ(lines[1].points.at(1).y, -8.5f);
  EXPECT_EQ(recipeFiles(plan, "ship"), (std::vector<std::string>{"ship", "base"}));
  try {
    recipe("ship", "plate hull z=9\nplate hull 5,x\n");
    readRecipe(plan, "ship");
    ADD_FAILURE() << "nobody noticed";
  } catch (const std::exception& failure) {
    EXPECT_NE(std::string(failure.what()).find("ship:2"), std::string::npos) << failure.what();
  }
  // A recipe that uses itself must be refused, not followed without end.
  recipe("ship", "use ship\n");
  EXPECT_THROW(readRecipe(plan, "ship"), std::runtime_error);
}

}  // namespace
}  // namespace quennary
