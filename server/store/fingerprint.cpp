#include "server/store/fingerprint.h"

#include <bit>
#include <functional>

namespace quennary::server {
namespace {

/// Every bit of the word reaches every bit of the hash, so that two changes can't cancel each other.
void mix(uint64_t& hash, uint64_t word) {
  hash = (hash ^ word) + 0x9e3779b97f4a7c15;
  hash = (hash ^ hash >> 30) * 0xbf58476d1ce4e5b9;
  hash = (hash ^ hash >> 27) * 0x94d049bb133111eb;
  hash ^= hash >> 31;
}

void mixValue(uint64_t& hash, const Value& value) {
  const std::hash<std::string_view> hashText;
  mix(hash, uint64_t(value.type()) | uint64_t(value.size()) << 8);
  switch (value.type()) {
    case Value::Type::text:
      return mix(hash, hashText(value.view()));
    case Value::Type::real:
      return mix(hash, std::bit_cast<uint64_t>(value.real()));
    case Value::Type::list:
      for (const Value& item : value.items()) mixValue(hash, item);
      return;
    case Value::Type::object:
      for (const auto& [key, entry] : value.entries()) {
        mix(hash, hashText(key.view()));
        mixValue(hash, entry);
      }
      return;
    default:
      return mix(hash, uint64_t(value.integer()));
  }
}

}  // namespace

uint64_t fingerprint(const Value& value) {
  uint64_t hash = 0;
  mixValue(hash, value);
  return hash;
}

}  // namespace quennary::server
