#include "platform/memory.h"

#include <malloc.h>

namespace quennary {

void shareFreedMemory() {
  mallopt(M_ARENA_MAX, 1);
  // Pictures go back to the system at once. By itself this limit would rise with each that is freed, until
  // all textures of software rendering lay in the heap and left holes there.
  mallopt(M_MMAP_THRESHOLD, 256 << 10);
  // Software rendering takes and frees megabytes of smaller blocks in every frame; those stay in the heap.
  mallopt(M_TRIM_THRESHOLD, 32 << 20);
  mallopt(M_TOP_PAD, 1 << 20);
}

void releaseFreedMemory() { malloc_trim(0); }

}  // namespace quennary
