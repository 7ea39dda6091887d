#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "base/value.h"
#include "protocol/actions.h"

namespace quennary::server {

/// A message to one player or to many: it becomes bytes once, however many hear it.
class Push {
 public:
  /// A message of the game by its name.
  Push(std::string_view name, Value fields = Value::object()) : name_(name), fields_(std::move(fields)) {}
  /// One of the protocol itself, by the number of its action.
  static Push system(int action, Value fields);
  /// Several messages of the game in one, which clients handle together on their next frame, in this order.
  static Push batch(std::initializer_list<Push> parts);

  const std::string& name() const { return name_; }  ///< empty for those of the protocol
  const Value& fields() const { return fields_; }
  const std::string& bytes() const;

 private:
  std::string name_;
  int action_ = kCall;
  Value fields_;
  mutable std::string bytes_;
};

/// From this length on, messages to clients are packed.
constexpr size_t kPackFrom = 1024;

}  // namespace quennary::server
