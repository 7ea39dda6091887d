#pragma once

#include <fmt/format.h>

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

#include "base/value.h"

namespace quennary {

/// Gives names to the fields of an object that the server sent, and writes back into it. Copies share that
/// object. A record without one is false in a condition and reads as 0, false and empty texts, so what isn't
/// known needs no check before it is shown.
class Record {
 public:
  Record() = default;
  explicit Record(Value data) : data_(std::move(data)) {}

  explicit operator bool() const { return !data_.empty(); }
  const Value& getData() const { return data_; }

 protected:
  int whole(std::string_view key) const { return data_[key].number(); }
  std::string text(std::string_view key) const { return data_[key].text(); }
  /// Moments in the server's time, in milliseconds.
  int64_t time(std::string_view key) const { return data_[key].integer(); }
  /// Fields that come in rows: "level_1", "level_2", "level_2_cost".
  const Value& numbered(std::string_view stem, int number, std::string_view tail = {}) const {
    char key[48];
    const auto end = fmt::format_to_n(key, sizeof key, "{}{}{}", stem, number, tail).out;
    return data_[std::string_view(key, size_t(end - key))];
  }

  Value data_;
};

}  // namespace quennary
