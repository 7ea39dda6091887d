#pragma once

#include <map>
#include <string>
#include <string_view>

#include "base/value.h"

namespace quennary {

/// The options that the operators can change without a new program: a text of lines "key=value". "on" and
/// "true" are switches that are on, "off" and "false" off, all else is text; "#" begins a remark, a later
/// line wins.
class RemoteOptions {
 public:
  RemoteOptions() = default;
  explicit RemoteOptions(std::string_view file);

  /// Whether this is such a file at all, and not the page of a network that wants a login first.
  static bool plausible(std::string_view file);

  const Value* find(std::string_view key) const;
  /// Whether a switch is on. Any text counts as on, so "=1" does.
  bool on(std::string_view key) const;
  /// A whole number; 0 when missing or unreadable.
  int number(std::string_view key) const;

 private:
  std::map<std::string, Value, std::less<>> all_;
};

}  // namespace quennary
