#pragma once

#include "base/value.h"

namespace quennary {

class Features;

/// The console's `group` command and the values `group` and `groups`.
void addGroupConsole(Features& features);

/// The record of a believable group, for samples of windows.
Value sampleGroupRecord(bool raid = false);

}  // namespace quennary
