#pragma once

namespace quennary {

class Console;

/// Adds `follow`, `follow-fire`, `defend` and `hunt`, with which a script flies as a newcomer does, by the
/// keys or by the wheel.
void addFollowCommands(Console& console);

}  // namespace quennary
