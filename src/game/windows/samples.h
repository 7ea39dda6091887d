#pragma once

namespace quennary {

class Features;

/// Lets the console's `open` show every kind of alert, the pay dialogs and the frames.
void addWindowSamples(Features& features);

}  // namespace quennary
