#include "platform/memory.h"

#include <malloc.h>

namespace quennary {

void shareFreedMemory() {
  mallopt(M_ARENA_MAX, 1);
  // Pictures go back to the system at once. By itself this limit would rise with each that is freed, until
  // all textures of software rendering lay in the heap and left holes there.
  mallopt(M_MMAP_THRESHOLD, 256 << 10);
}

void releaseFreedMemory() { malloc_trim(0); }

}  // namespace quennary
