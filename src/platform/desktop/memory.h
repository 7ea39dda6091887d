#pragma once

namespace quennary {

/// Whether hardly any memory is left on this machine: soon everything gets slow, and the system ends
/// programs.
bool memoryIsShort();

}  // namespace quennary
