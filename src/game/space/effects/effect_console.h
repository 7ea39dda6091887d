#pragma once

namespace quennary {

class Console;

/// The commands `effect`, which plays one effect id, and `all-effects`, which plays and checks the whole
/// table.
void addEffectCommands(Console& console);

}  // namespace quennary
