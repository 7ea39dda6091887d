#pragma once

namespace quennary {

class Features;

/// What scripts ask of the HUD and do with it.
void addHudConsole(Features& features);

}  // namespace quennary
