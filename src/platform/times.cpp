/*
 * Reads two clocks: a steady one, counted from this program's start, and the system's date.
 */
#include <chrono>

#include "platform/window.h"

namespace quennary {
namespace {

const auto start = std::chrono::steady_clock::now();

}  // namespace

double runningSeconds() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Can jump when the system's date is set.
int64_t wallMilliseconds() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

}  // namespace quennary
