#pragma once

namespace quennary {

class Features;

/// Adds "arrows.directions" and "arrows.highlight" to the console's `open`, and the values "arrows" and
/// "arrows-cover".
void addArrowSamples(Features& features);

}  // namespace quennary
