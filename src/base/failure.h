#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>

namespace quennary {

/// Called inside a catch block: logs the exception in flight, the same one only once in a row, and hands it
/// to the failure hook.
void reportFailure(std::string_view where) noexcept;

/// The hook is called for every exception that was caught; the game's error report uses it.
void setFailureHook(std::function<void(const std::string& message)> hook);

/// Runs one step that must not take the frame down with it. False when it threw.
template <class Step>
bool guarded(std::string_view where, Step&& step) noexcept {
  try {
    std::forward<Step>(step)();
    return true;
  } catch (...) {
    reportFailure(where);
    return false;
  }
}

}  // namespace quennary
