#pragma once

namespace quennary {

class Console;
class Engine;

/// `monkey SEED SECONDS` plays without sense: it presses, drags, types and turns the wheel on whatever there
/// is. It fails when for a while nothing can be pressed: a screen with no way on.
void addMonkeyCommand(Console& console, Engine& engine);

}  // namespace quennary
