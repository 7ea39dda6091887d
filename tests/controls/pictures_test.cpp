#include <thread>

#include "controls/image_loader.h"
#include "display/picture_file.h"
#include "platform/window.h"
#include "platform/workers.h"
#include "stage_fixture.h"

namespace quennary {
namespace {

class Pictures : public OnStage {
 protected:
  Pictures() {
    cache = std::make_shared<PictureCache>(
        workers,
        [this](Scope&, const std::string& address, std::function<void(std::string)> done) {
          asked += address + ' ';
          done(address == "nowhere" ? "" : address == "broken" ? "no picture" : png);
        },
        3);
  }
  void finish() {
    while (!workers.idle()) {
      workers.deliver();
      std::this_thread::yield();
    }
  }

  std::unique_ptr<Window> window = Window::open({.width = 10, .height = 10, .headless = true});
  Workers workers;
  const std::string png = encodePng(Picture(8, 4));
  std::string asked;
  std::shared_ptr<PictureCache> cache;
};

TEST_F(Pictures, AreLoadedOnceAndKeptForAWhile) {
  std::vector<std::shared_ptr<ImageLoader>> loaders;
  for (const char* address : {"a", "a", "b", "c", "d", "e"}) {
    loaders.push_back(stage->scene()->add(make<ImageLoader>(cache)));
    loaders.back()->load(address);
  }
  finish();
  EXPECT_EQ(asked, "a b c d e ");
  for (const auto& loader : loaders) EXPECT_TRUE(loader->loaded());
  EXPECT_EQ(cache->released(), 0u);

  // Three are kept without being shown; the one that was given back longest ago goes.
  loaders[0]->load("");
  EXPECT_EQ(cache->released(), 0u) << "another one still shows it";
  loaders[2]->load("");
  loaders[1]->load("");
  loaders[3]->load("");
  loaders[4]->load("");
  EXPECT_EQ(cache->released(), 3u);
  asked.clear();
  loaders[1]->load("a");
  EXPECT_TRUE(loaders[1]->loaded()) << "at once";
  loaders[2]->load("b");
  finish();
  EXPECT_EQ(asked, "b ");
  loaders.clear();
  stage->scene()->clear();
  EXPECT_EQ(cache->size(), 3u);
}

TEST_F(Pictures, ThatCannotBeHadAreTriedAgain) {
  const auto loader = stage->scene()->add(make<ImageLoader>(cache));
  std::string heard;
  for (const char* event : {"loaded", "failed"})
    loader->on(scope, event, [&](Event& event) { heard += std::string(event.type.text()) + ' '; });
  for (const char* address : {"nowhere", "broken", "nowhere", "a"}) {
    loader->load(address);
    finish();
  }
  EXPECT_EQ(heard, "failed failed failed loaded ");
  EXPECT_EQ(asked, "nowhere broken nowhere a ");
  // One that is no longer waited for says nothing, and its loader may be gone.
  loader->load("b");
  loader->load("a");
  loader->removeFromParent();
  finish();
  EXPECT_EQ(heard, "failed failed failed loaded loaded ");
}

}  // namespace
}  // namespace quennary
