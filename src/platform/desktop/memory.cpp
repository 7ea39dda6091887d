#include "platform/memory.h"

#include <malloc.h>

namespace quennary {

void shareFreedMemory() { mallopt(M_ARENA_MAX, 1); }

void releaseFreedMemory() { malloc_trim(0); }

}  // namespace quennary
