#pragma once

namespace quennary {

class Features;

/// Adds "arrows.directions" and "arrows.highlight" to the console's `open`, and the value "arrows".
void addArrowSamples(Features& features);

}  // namespace quennary
