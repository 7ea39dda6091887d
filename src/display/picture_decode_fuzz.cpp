#include <zlib.h>

#include <cstdint>
#include <cstdlib>
#include <cstring>

#include "base/log.h"
#include "display/picture_file.h"

/// Gives every part of a PNG file the check sum it should have, so that broken ones are looked into.
static void mendSums(std::string& file) {
  const auto number = [&](size_t at) {
    uint32_t value = 0;
    for (size_t i = 0; i < 4; ++i) value = value << 8 | uint8_t(file[at + i]);
    return value;
  };
  for (size_t at = 8; at + 12 <= file.size();) {
    const size_t length = number(at);
    if (length > file.size() - at - 12) return;
    const auto sum = uint32_t(crc32(0, reinterpret_cast<const Bytef*>(&file[at + 4]), uInt(length + 4)));
    for (size_t i = 0; i < 4; ++i) file[at + 8 + length + i] = char(sum >> (24 - 8 * i));
    at += length + 12;
  }
}

/// Whatever was read is whole, has no colour brighter than its alpha, and can be written and read again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  using namespace quennary;
  showLogFrom(Level::error);
  std::string file(reinterpret_cast<const char*>(data), size);
  if (file.starts_with("\x89PNG")) mendSums(file);
  const auto picture = decodePicture(file, "fuzz");
  if (!picture) return 0;
  if (picture->pixels.size() != size_t(picture->width) * size_t(picture->height) * 4) std::abort();
  for (size_t i = 0; i < picture->pixels.size(); i += 4)
    for (size_t part = 0; part < 3; ++part)
      if (picture->pixels[i + part] > picture->pixels[i + 3]) std::abort();
  if (picture->pixels.size() > 1 << 16) return 0;
  const auto again = decodePicture(encodePng(*picture), "again");
  if (!again || again->width != picture->width || again->pixels.size() != picture->pixels.size())
    std::abort();
  return 0;
}
