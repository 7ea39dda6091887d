#pragma once

namespace quennary {

class Console;

/// Commands that check that no message of the server can end the game. `record-messages` keeps the first
/// message of each name from then on. `garble-messages` hands the game every message of the catalogue: empty,
/// as it was recorded, and with fields of the wrong types.
void addGarbleCommands(Console& console);

}  // namespace quennary
