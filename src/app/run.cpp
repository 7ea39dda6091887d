/*
 * Starts a program from its command line and keeps it running frame by frame. The options are
 * applied to files and device first; then a Run builds the engine, the console if there is one,
 * and the program. Words that aren't understood give the exit status 2, an exception gives 1, and
 * otherwise the console decides if it exists.
 */
#include "app/run.h"

#include <cstdio>
#include <exception>
#include <memory>

#include "app/options.h"
#include "display/console.h"
#include "display/engine.h"
#include "platform/device.h"
#include "platform/files.h"
#include "platform/memory.h"
#include "platform/page.h"

namespace quennary {
namespace {

/// Everything that runs, in the order in which it starts; it ends the other way round.
struct Run {
  Run(const Options& options, const MakeProgram& make) : engine(options.window) {
    if (options.window.headless && !options.drawAll) engine.drawRarely();
    if (options.console || Page::present())
      console = std::make_unique<Console>(engine, options.window.headless);
    program = make(engine, console.get(), options);
  }

  Engine engine;
  std::unique_ptr<Console> console;
  std::shared_ptr<void> program;
};

}  // namespace

int runProgram(int count, char** words, const MakeProgram& make) {
  const std::optional<Options> options = Options::read(count, words);
  if (!options) return 2;
  shareFreedMemory();
  try {
    // These come before the Run, because what it builds may read the device while it is being
    // constructed.
    if (!options->files.empty()) keepFilesUnder(options->files);
    if (!options->playAs.empty()) Device::playAs(options->playAs);
    if (options->screenWidth > 0) Device::playOnScreen(options->screenWidth, options->screenHeight);
    // Shared, because the frame function holds it too, and the console is asked for its exit code
    // afterwards.
    const auto run = std::make_shared<Run>(*options, make);
    runFrames([run] { return run->engine.step(); });
    return run->console ? run->console->exitCode() : 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "Quennary can't run: %s\n", error.what());
    return 1;
  }
}

}  // namespace quennary
