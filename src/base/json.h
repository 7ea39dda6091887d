#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/value.h"

namespace quennary {

/// Reads a JSON document. Nothing when it is broken or nested too deeply; why is put into `error` if given.
std::optional<Value> parseJson(std::string_view json, std::string* error = nullptr);

/// Writes a value as JSON, in one line or indented for people.
std::string writeJson(const Value& value, bool indented = false);

}  // namespace quennary
