#include "platform/memory.h"

namespace quennary {

// A page's memory can't shrink.
void releaseFreedMemory() {}

}  // namespace quennary
