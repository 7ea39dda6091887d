#pragma once

namespace quennary {

class Console;

/// `effect` plays one effect id, `all-effects` plays and checks the whole table, and `mark` marks a place.
void addEffectCommands(Console& console);

}  // namespace quennary
