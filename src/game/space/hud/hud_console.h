#pragma once

namespace quennary {

class Features;

/// The console's value `hud`, and the commands `towers` and `pull`.
void addHudConsole(Features& features);

}  // namespace quennary
