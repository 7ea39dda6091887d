#include <cstdint>
#include <cstdlib>

#include "base/log.h"
#include "display/picture_file.h"

/// Whatever was read is whole, has no colour brighter than its alpha, and can be written and read again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  using namespace quennary;
  showLogFrom(Level::error);
  const auto picture = decodePicture({reinterpret_cast<const char*>(data), size}, "fuzz");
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
