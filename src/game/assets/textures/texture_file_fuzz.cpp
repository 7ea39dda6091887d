/*
 * Feeds any bytes to TextureFile::read() and, when they pass as a texture, decodes each of its
 * strips.
 */
#include "game/assets/textures/texture_file.h"

using namespace quennary;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  const auto bytes = std::make_shared<const std::string>(reinterpret_cast<const char*>(data), size);
  if (const auto file = TextureFile::read(bytes))
    for (size_t i = 0; i < file->strips(); ++i) file->decode(i);
  return 0;
}
