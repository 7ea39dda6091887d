#pragma once

#include <functional>
#include <memory>

namespace quennary {

class Console;
class Engine;
struct Options;

/// Makes what a program shows; the console is null unless one was asked for.
using MakeProgram =
    std::function<std::shared_ptr<void>(Engine& engine, Console* console, const Options& options)>;

/// The `main` of the game and of the gallery: reads the options, opens the window and runs frames until the
/// end. Returns the exit status.
int runProgram(int count, char** words, const MakeProgram& make);

}  // namespace quennary
