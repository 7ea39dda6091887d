#pragma once

#include <cstdint>
#include <string>

namespace quennary {

/// A small, fast random number generator that gives the same sequence for the same seed on every machine. Not
/// for secrets.
class Random {
 public:
  explicit Random(uint64_t seed = 1) noexcept : state_(seed * 2 + 1) { next(); }

  uint32_t next() noexcept {
    const uint64_t old = state_;
    state_ = old * 6364136223846793005ull + 1442695040888963407ull;
    const uint32_t mixed = uint32_t(((old >> 18) ^ old) >> 27), turn = uint32_t(old >> 59);
    return mixed >> turn | mixed << ((32 - turn) & 31);
  }
  /// At least 0 and below 1.
  double real() noexcept { return next() * (1 / 4294967296.0); }
  double real(double from, double to) noexcept { return from + (to - from) * real(); }
  /// Both ends included.
  int whole(int from, int to) noexcept {
    return to <= from ? from : from + int(uint64_t(next()) * uint64_t(int64_t(to) - from + 1) >> 32);
  }

 private:
  uint64_t state_;
};

/// Bytes from the system's source for keys and tokens.
std::string secretBytes(size_t count);
/// The same as lower-case hexadecimal digits, two for each byte.
std::string secretHex(size_t count);

}  // namespace quennary
