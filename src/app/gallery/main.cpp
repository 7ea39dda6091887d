/*
 * Runs the gallery as a program, with an empty string where the options hold no gallery value.
 */
#include "app/gallery/gallery.h"
#include "app/options.h"
#include "app/run.h"

using namespace quennary;

int main(int count, char** words) {
  return runProgram(count, words, [](Engine& engine, Console* console, const Options& options) {
    return std::make_shared<Gallery>(engine, console, options.gallery.value_or(""), options.server);
  });
}
