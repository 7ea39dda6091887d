#pragma once

#include <cstdint>

#include "base/value.h"

namespace quennary::server {

/// A hash of everything in the value, quick enough to ask after every request whether a record has changed.
uint64_t fingerprint(const Value& value);

}  // namespace quennary::server
