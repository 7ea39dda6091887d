/*
 * Declares the function that registers the tutorial's screens as samples.
 */
#pragma once

namespace quennary {

class Features;

void addTutorialScreenSamples(Features& features);

}  // namespace quennary
