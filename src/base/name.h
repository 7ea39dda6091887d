#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

namespace quennary {

/// An interned string (an event, a message, a part's instance name): equal strings have the same number.
/// Names are never freed, so untrusted strings are looked up with known(), which interns nothing.
class Name {
 public:
  constexpr Name() noexcept = default;
  Name(std::string_view text);
  Name(const char* text) : Name(std::string_view(text)) {}

  /// The name of this word if the program has one, else the empty name.
  static Name known(std::string_view text) noexcept;

  std::string_view text() const noexcept;
  constexpr bool empty() const noexcept { return id_ == 0; }
  constexpr uint32_t id() const noexcept { return id_; }
  friend constexpr bool operator==(Name a, Name b) noexcept { return a.id_ == b.id_; }

 private:
  uint32_t id_ = 0;
};

}  // namespace quennary

template <>
struct std::hash<quennary::Name> {
  size_t operator()(quennary::Name name) const noexcept { return name.id() * size_t(0x9E3779B97F4A7C15ull); }
};
