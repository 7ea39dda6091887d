/*
 * Turns a caught exception into a line in the log and a call of the hook. It throws the exception
 * in flight once more to learn its message, and passes the message on only if it differs from the
 * last one.
 */
#include "base/failure.h"

#include <exception>

#include "base/log.h"

namespace quennary {
namespace {

std::function<void(const std::string&)>& hook() {
  static std::function<void(const std::string&)> function;
  return function;
}

std::string messageInFlight() {
  try {
    throw;
  } catch (const std::exception& error) {
    return error.what();
  } catch (...) {
    return "unknown error";
  }
}

}  // namespace

void setFailureHook(std::function<void(const std::string&)> function) { hook() = std::move(function); }

void reportFailure(std::string_view where) noexcept {
  static std::string last;
  static bool reporting = false;
  // A hook that runs into a failure of its own may end up here again; without this it would be
  // called from within itself.
  if (reporting) return;
  reporting = true;
  try {
    std::string message = std::string(where) + ": " + messageInFlight();
    if (message != last) {
      last = message;
      logError("failure", "{}", message);
      if (hook()) hook()(message);
    }
  } catch (...) {
    // Reporting is the last resort; there is nobody left to tell.
  }
  reporting = false;
}

}  // namespace quennary
