/*
 * Hands runProgram a callback that builds the Program from the engine, the console and the server
 * option, and that throws when the gallery is asked for.
 */
#include <stdexcept>

#include "app/options.h"
#include "app/program.h"
#include "app/run.h"
#include "display/texture.h"

using namespace quennary;

int main(int count, char** words) {
  return runProgram(count, words, [](Engine& engine, Console* console, const Options& options) {
    if (options.gallery) throw std::runtime_error("the gallery is the program quennary-gallery");
    showPlaceholders(options.console);  // they are signs for those who make the game
    return std::make_shared<Program>(engine, console, options.server);
  });
}
