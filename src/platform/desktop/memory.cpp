#include "platform/memory.h"

#include <malloc.h>

namespace quennary {

void releaseFreedMemory() { malloc_trim(0); }

}  // namespace quennary
