#pragma once

namespace quennary {

class Console;

/// Adds `follow` and `follow-fire`, with which a script flies as a newcomer does: wherever the arrow around
/// the ship points, by the keys or by the wheel.
void addFollowCommands(Console& console);

}  // namespace quennary
