#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "base/signal.h"
#include "base/value.h"

namespace quennary {

/// A key or address of an outside service, from the settings; empty when there is none. Never log one.
std::string serviceSetting(std::string_view name);

/// The way to the software of an outside service: a store, push messages, attribution. The game links none of
/// them. The page around it brings a kit as one function, `quennary.functions.NAME({operation, ...})`, which
/// answers true to the operation "supported", and tells outcomes with `quennary.call(NAME, {event, ...})`. A
/// stand-in can take the page's place. With neither, the kit is absent and every call does nothing.
///
/// Each user of a kit lists its operations and events in its own header.
class ServiceKit {
 public:
  using StandIn = std::function<Value(std::string_view operation, const Value& arguments)>;

  explicit ServiceKit(std::string name) : name_(std::move(name)) {}

  bool supported() const { return call("supported").flag(); }
  bool present() const;  ///< without asking it anything
  Value call(std::string_view operation, Value arguments = Value::object()) const;
  /// One handler hears all events of the kit; a later one replaces it.
  void listen(Scope& scope, std::function<void(std::string_view event, const Value& data)> handler) const;

  /// An empty function removes the stand-in.
  static void standIn(const std::string& kit, StandIn answer);
  /// The kits that the setting "scripted_kits" lists say yes to everything. This has, by kit, what they were
  /// asked: `operation{key:value};...`. It is a setting because kits are started before a script can speak.
  static const Value& scriptedCalls();
  /// How a stand-in tells an outcome.
  static void raise(std::string_view kit, std::string_view event, Value data = Value::object());

 private:
  std::string name_;
};

}  // namespace quennary
