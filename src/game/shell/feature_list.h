#pragma once

namespace quennary {

class Features;

/// Lets every feature of the game add its rows.
void installFeatures(Features& features);

}  // namespace quennary
