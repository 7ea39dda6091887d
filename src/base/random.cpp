#include "base/random.h"

#include <random>

namespace quennary {

std::string secretBytes(size_t count) {
  std::random_device source;
  std::string bytes;
  while (bytes.size() < count) bytes += char(uint8_t(source()));
  return bytes;
}

std::string secretHex(size_t count) {
  std::string digits;
  for (const char byte : secretBytes(count)) {
    digits += "0123456789abcdef"[uint8_t(byte) >> 4];
    digits += "0123456789abcdef"[uint8_t(byte) & 15];
  }
  return digits;
}

}  // namespace quennary
