#include "platform/memory.h"

namespace quennary {

void shareFreedMemory() {}

// A page's memory can't shrink.
void releaseFreedMemory() {}

}  // namespace quennary
