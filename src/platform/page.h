#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "base/scope.h"
#include "base/value.h"

namespace quennary {

/// The web page around the browser build: its functions that the game calls, and the game's that it calls.
/// Only names and values are exchanged, never code. On the desktop there is no page, but a substitute can be
/// set that answers in its place.
class Page {
 public:
  using Function = std::function<Value(const Value& arguments)>;

  static bool present();
  /// What the page (`quennary.parameters`) or the query of its address gives the game; empty when missing.
  static std::string parameter(std::string_view name);
  static std::string address();
  /// Calls a function of `quennary.functions` in the page; none when it has no such function.
  static Value call(std::string_view function, const Value& arguments);
  static bool has(std::string_view function);
  /// Lets the page call this name: `quennary.call(name, arguments)`. The latest offer of a name counts.
  static void offer(Scope& scope, std::string_view name, Function function);
  /// What a call from the page does; none when nobody offers that name.
  static Value receive(std::string_view name, const Value& arguments);

  /// Answers call(), and for parameter(), address() and has() the functions "parameter", "address" and "has".
  static void standIn(std::function<Value(std::string_view function, const Value& arguments)> page);
};

}  // namespace quennary
