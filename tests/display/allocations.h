#pragma once

#include <cstddef>

namespace quennary {

/// How often the function asks for memory, on this thread alone.
size_t allocationsIn(void (*function)(void*), void* state);
template <class Function>
size_t allocationsIn(Function&& function) {
  return allocationsIn([](void* state) { (*static_cast<Function*>(state))(); }, &function);
}

}  // namespace quennary
