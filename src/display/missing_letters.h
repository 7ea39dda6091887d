#pragma once

#include "base/signal.h"

namespace quennary {

/// Raised when a text needs a character that no face has; once for each typeface, until the faces change. It
/// comes while a text is being laid out, so listeners must not change the fonts at once.
Signal<char32_t>& letterMissing();

}  // namespace quennary
