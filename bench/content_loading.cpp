#include <fmt/format.h>
#include <time.h>

#include <algorithm>
#include <vector>

#include "display/engine.h"
#include "game/assets/assets.h"

using namespace quennary;

/// Of this thread alone: on a busy machine the clock on the wall tells more of the others.
static double milliseconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) * 1e-6;
}

/// Loads what the game needs from its start, as it does behind its loading screen, and tells how much memory
/// that takes, how long the frames were meanwhile, and how long windows take to open: content-loading
/// http://127.0.0.1:PORT/storage
int main(int count, char** words) {
  if (count < 2) {
    fmt::print("say where the content is\n");
    return 2;
  }
  Engine engine({.width = 320, .height = 200, .headless = true});
  LocalCache cache(engine.workers);
  Assets assets(engine, cache, {words[1], ""});
  Scope scope;
  int left = 0;
  const auto done = [&left] { --left; };
  const auto loaded = [&left](bool good) { left -= good ? 1 : 1000; };
  const auto measure = [&](const char* what) {
    std::vector<double> frames;
    const double began = runningSeconds();
    while (left > 0) {
      const double before = milliseconds();
      engine.step();
      frames.push_back(milliseconds() - before);
    }
    std::sort(frames.begin(), frames.end());
    fmt::print("{:12} {:5.2f} s, longest frame {:5.2f} ms, 99 of 100 below {:5.2f} ms, textures {:6.1f} MB\n",
               what, runningSeconds() - began, frames.back(), frames[frames.size() * 99 / 100],
               double(TexturePage::bytesInUse()) / 1e6);
    return left == 0;
  };
  for (int i = 0; i < 10; ++i) engine.step();

  left = 5;
  assets.localization.load(scope, "en", loaded);
  assets.textures.createTextureMapping(scope, loaded);
  assets.models.init(scope, loaded);
  assets.classloader.init(scope, loaded);
  assets.assets.describe(scope, loaded);
  if (!measure("descriptions")) return 1;
  left = 4;
  assets.classloader.loadDynamicTexture(scope, "library", done);
  assets.assets.loadAssets(
      scope, {"/ui/popups/defaults/defaults.xml", "/ui/game_hud/game_hud.xml", "/ui/tutorials/tutorials.xml"},
      done);
  assets.textures.preload(scope, {}, done);
  assets.models.createModels(scope, {}, done);
  if (!measure("pictures")) return 1;

  // Once its pictures are there, a window opens between two frames.
  double longest = 0;
  std::string slowest;
  for (ModelLibrary* library :
       {static_cast<ModelLibrary*>(&assets.models), static_cast<ModelLibrary*>(&assets.classloader)})
    for (const auto& [name, first] : library->data()->models) {
      library->getDisplay(name);  // cuts the pictures
      const double before = milliseconds();
      library->getDisplay(name);
      if (const double took = milliseconds() - before; took > longest) {
        longest = took;
        slowest = fmt::format("{} with {} parts", name, library->data()->records[first].end - first);
      }
    }
  fmt::print("windows      the slowest opens in {:.2f} ms: {}\n", longest, slowest);
}
