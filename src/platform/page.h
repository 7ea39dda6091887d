#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "base/scope.h"
#include "base/value.h"

namespace quennary {

/// The page around the browser build: functions that it offers by name, and those that it may call. Only
/// named functions with values cross the line, never program text. On the desktop there is no page, and a
/// stand-in can be set that answers in its place.
class Page {
 public:
  static bool present();
  /// A parameter the page or its address gives the game; empty when missing.
  static std::string parameter(std::string_view name);
  static std::string address();
  /// Calls a function of the page; none when it has no such function.
  static Value call(std::string_view function, const Value& arguments);
  /// Lets the page call this name: `quennary.call(name, arguments)`.
  static void offer(Scope& scope, std::string_view name,
                    std::function<Value(const Value& arguments)> function);

  static void standIn(std::function<Value(std::string_view function, const Value& arguments)> page);
};

}  // namespace quennary
