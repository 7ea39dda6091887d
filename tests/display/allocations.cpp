/*
 * Replaces the global new and delete so that requests can be counted: allocationsIn zeroes a
 * counter, switches counting on around the call and returns the count. Both variables are per
 * thread.
 */
#include "tests/display/allocations.h"

#include <cstdlib>
#include <new>

namespace {

// The graphics system's own threads are none of our business.
thread_local bool counting = false;
thread_local size_t asked = 0;

}  // namespace

void* operator new(size_t size, const std::nothrow_t&) noexcept {
  if (counting) ++asked;
  // malloc(0) may return null, which would look like a failure.
  return std::malloc(size ? size : 1);
}
void* operator new(size_t size) {
  if (void* place = operator new(size, std::nothrow)) return place;
  throw std::bad_alloc();
}
void operator delete(void* place) noexcept { std::free(place); }
void operator delete(void* place, size_t) noexcept { std::free(place); }

namespace quennary {

size_t allocationsIn(void (*function)(void*), void* state) {
  asked = 0;
  counting = true;
  function(state);
  counting = false;
  return asked;
}

}  // namespace quennary
