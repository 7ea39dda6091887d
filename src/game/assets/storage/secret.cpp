/*
 * Seals texts with ChaCha20 under one random key that is kept in a file, and opens them again. A
 * sealed text is the prefix, then in hex the 12 bytes drawn for it and the encrypted check and
 * word. Constructing a SecretWriter takes the kept key or writes a new one; seal() reads the file
 * again first, while open() uses the key in memory.
 */
#include "game/assets/storage/secret.h"

#include <array>
#include <bit>
#include <cstdint>

#include "base/md5.h"
#include "base/random.h"
#include "base/words.h"
#include "platform/files.h"

namespace quennary {
namespace {

constexpr std::string_view kSealed = "sealed:";
constexpr size_t kOnce = 12, kCheck = 8;
constexpr const char* kKeyFile = "device_key";

std::string fromHex(std::string_view text) {
  const auto digit = [](char letter) { return letter <= '9' ? letter - '0' : (letter | 32) - 'a' + 10; };
  std::string bytes;
  for (size_t i = 0; i + 1 < text.size(); i += 2)
    bytes += char((digit(text[i]) & 15) << 4 | (digit(text[i + 1]) & 15));
  return bytes;
}

// Lowest byte first: 01 02 00 00 gives 0x0201, or 513. Needs four bytes from `at` on.
uint32_t word(std::string_view bytes, size_t at) {
  uint32_t value = 0;
  for (size_t i = 4; i-- > 0;) value = value << 8 | uint8_t(bytes[at + i]);
  return value;
}

}  // namespace

// XORs the text with a stream made from key, `once` and block number, so the same call encrypts
// and decrypts. A block covers 64 bytes: a text of 70 takes two, the second for 6.
std::string chacha20(std::string_view key, std::string_view once, std::string text, uint32_t block) {
  std::array<uint32_t, 16> start{0x61707865, 0x3320646e, 0x79622d32, 0x6b206574};
  for (size_t i = 0; i < 8; ++i) start[4 + i] = word(key, i * 4);
  for (size_t i = 0; i < 3; ++i) start[13 + i] = word(once, i * 4);
  for (size_t at = 0; at < text.size(); at += 64) {
    start[12] = block++;
    std::array<uint32_t, 16> x = start;
    const auto mix = [&x](int a, int b, int c, int d) {
      x[a] += x[b], x[d] = std::rotl(x[d] ^ x[a], 16);
      x[c] += x[d], x[b] = std::rotl(x[b] ^ x[c], 12);
      x[a] += x[b], x[d] = std::rotl(x[d] ^ x[a], 8);
      x[c] += x[d], x[b] = std::rotl(x[b] ^ x[c], 7);
    };
    for (int round = 0; round < 10; ++round) {
      for (int i = 0; i < 4; ++i) mix(i, 4 + i, 8 + i, 12 + i);
      // Diagonals after the columns: i = 1 mixes 1, 6, 11 and 12.
      for (int i = 0; i < 4; ++i) mix(i, 4 + (i + 1) % 4, 8 + (i + 2) % 4, 12 + (i + 3) % 4);
    }
    for (size_t i = 0; i < 64 && at + i < text.size(); ++i)
      text[at + i] = char(text[at + i] ^ char((x[i / 4] + start[i / 4]) >> (i % 4 * 8)));
  }
  return text;
}

SecretWriter::SecretWriter() : key_(secretBytes(32)) {
  readKey();
  storeKey();
}

void SecretWriter::readKey() {
  const auto kept = savedFiles().read(kKeyFile);
  // 32 bytes make 64 digits. At any other length the key in memory stays, and the next storeKey()
  // writes it.
  stored_ = kept && kept->size() == 64;
  if (stored_) key_ = fromHex(*kept);
}

bool SecretWriter::storeKey() {
  if (!stored_) stored_ = savedFiles().write(kKeyFile, toHex(key_));
  return stored_;
}

std::string SecretWriter::seal(std::string_view word) {
  readKey();  // two tabs that are opened at once both make one, and the later one is kept
  const std::string once = secretBytes(kOnce);
  return std::string(kSealed) +
         toHex(once + chacha20(key_, once, md5(word).substr(0, kCheck) + std::string(word)));
}

std::optional<std::string> SecretWriter::open(std::string_view sealed) const {
  if (!sealed.starts_with(kSealed)) return std::string(sealed);
  const std::string bytes = fromHex(sealed.substr(kSealed.size()));
  if (bytes.size() < kOnce + kCheck) return std::nullopt;
  const std::string text = chacha20(key_, bytes.substr(0, kOnce), bytes.substr(kOnce));
  std::string word = text.substr(kCheck);
  // A wrong key or a damaged text gives a check that doesn't match, and so none instead of a
  // garbled word.
  if (md5(word).compare(0, kCheck, text, 0, kCheck) != 0) return std::nullopt;
  return word;
}

}  // namespace quennary
