#include "base/random.h"

#include <random>

#include "base/words.h"

namespace quennary {

std::string secretBytes(size_t count) {
  std::random_device source;
  std::string bytes;
  while (bytes.size() < count) bytes += char(uint8_t(source()));
  return bytes;
}

std::string secretHex(size_t count) { return toHex(secretBytes(count)); }

}  // namespace quennary
