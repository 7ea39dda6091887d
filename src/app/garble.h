#pragma once

namespace quennary {

class Console;

/// Commands that check that no message of the server can end the game. `record-messages` keeps the first
/// message of each name from then on. `garble-messages` hands the game every message about rooms and of the
/// catalogue: empty, as it was recorded, and with fields that are missing or of the wrong types.
void addGarbleCommands(Console& console);

}  // namespace quennary
