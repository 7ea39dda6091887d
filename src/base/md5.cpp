/*
 * Computes the MD5 digest of a text of bytes. Whole blocks of 64 bytes are mixed into the state
 * straight from the input; the rest is copied, padded and mixed in last. The four words of the
 * state then give the 16 bytes that are written in hexadecimal.
 */
#include "base/md5.h"

#include <array>
#include <bit>
#include <cmath>
#include <cstdint>

#include "base/words.h"

namespace quennary {
namespace {

using State = std::array<uint32_t, 4>;

// The sine of 1 to 64 in radians, without its sign, scaled by 2 to the power of 32. It stays below
// 1, so the result fits: the first entry is 0xd76aa478.
const std::array<uint32_t, 64>& sines() {
  static const auto table = [] {
    std::array<uint32_t, 64> values;
    for (size_t i = 0; i < 64; ++i)
      values[i] = uint32_t(std::floor(std::abs(std::sin(double(i + 1))) * 4294967296.0));
    return values;
  }();
  return table;
}

void mix(State& state, const uint8_t* block) {
  static constexpr int kTurns[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
  uint32_t words[16];
  // Put together byte by byte, lowest first, so the result doesn't depend on the byte order of the
  // machine.
  for (size_t i = 0; i < 16; ++i)
    words[i] = uint32_t(block[i * 4]) | uint32_t(block[i * 4 + 1]) << 8 | uint32_t(block[i * 4 + 2]) << 16 |
               uint32_t(block[i * 4 + 3]) << 24;
  // These are copies: state keeps its old values, to which the mixed ones are added at the end.
  auto [a, b, c, d] = state;
  for (uint32_t i = 0; i < 64; ++i) {
    uint32_t f, word;
    switch (i / 16) {
      case 0:
        f = (b & c) | (~b & d), word = i;
        break;
      case 1:
        f = (d & b) | (~d & c), word = (5 * i + 1) % 16;
        break;
      case 2:
        f = b ^ c ^ d, word = (3 * i + 5) % 16;
        break;
      default:
        f = c ^ (b | ~d), word = 7 * i % 16;
    }
    const uint32_t turned = std::rotl(a + f + sines()[i] + words[word], kTurns[i / 16][i % 4]);
    a = d, d = c, c = b, b += turned;
  }
  state[0] += a, state[1] += b, state[2] += c, state[3] += d;
}

}  // namespace

std::string md5(std::string_view bytes) {
  // The end mark, zeros up to 56 and 8 bytes of length fill the last block. A rest of 3 bytes
  // gives one block of 64; a rest of 60 has no room left for the length and gives two.
  std::string padded(bytes.substr(bytes.size() / 64 * 64));
  padded += char(0x80);
  while (padded.size() % 64 != 56) padded += char(0);
  // The length counts bits, not bytes, and covers the whole input, with the lowest byte first.
  for (int i = 0; i < 8; ++i) padded += char(uint8_t(uint64_t(bytes.size()) * 8 >> (8 * i)));

  State state{0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
  for (size_t i = 0; i + 64 <= bytes.size(); i += 64)
    mix(state, reinterpret_cast<const uint8_t*>(bytes.data() + i));
  for (size_t i = 0; i < padded.size(); i += 64)
    mix(state, reinterpret_cast<const uint8_t*>(padded.data() + i));

  std::string digest;
  for (const uint32_t word : state)
    for (int shift = 0; shift < 32; shift += 8) digest += char(uint8_t(word >> shift));
  return toHex(digest);
}

}  // namespace quennary
