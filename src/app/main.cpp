#include <cstdio>
#include <exception>
#include <memory>

#include "app/gallery/gallery.h"
#include "app/options.h"
#include "app/program.h"
#include "display/console.h"
#include "display/engine.h"
#include "platform/device.h"
#include "platform/files.h"
#include "platform/page.h"

using namespace quennary;

namespace {

/// Everything that runs, in the order in which it starts; it ends the other way round.
struct Run {
  explicit Run(const Options& options) : engine(options.window) {
    if (options.window.headless && !options.drawAll) engine.drawRarely();
    if (options.console || Page::present())
      console = std::make_unique<Console>(engine, options.window.headless);
    if (options.gallery)
      gallery = std::make_unique<Gallery>(engine, console.get(), *options.gallery, options.server);
    else
      game = std::make_unique<Program>(engine, console.get(), options.server);
  }

  Engine engine;
  std::unique_ptr<Console> console;
  std::unique_ptr<Gallery> gallery;
  std::unique_ptr<Program> game;
};

}  // namespace

int main(int count, char** words) {
  const std::optional<Options> options = Options::read(count, words);
  if (!options) return 2;
  try {
    if (!options->files.empty()) keepFilesUnder(options->files);
    if (!options->playAs.empty()) Device::playAs(options->playAs);
    const auto run = std::make_shared<Run>(*options);
    runFrames([run] { return run->engine.step(); });
    return run->console ? run->console->exitCode() : 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "Quennary can't run: %s\n", error.what());
    return 1;
  }
}
