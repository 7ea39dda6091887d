#include "game/assets/textures/static_texture_atlas.h"

using namespace quennary;

/// The table of all atlases (JSON) and the description of one (XML).
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  const std::string_view text(reinterpret_cast<const char*>(data), size);
  if (const auto table = StaticTextureAtlas::read(text))
    for (const auto& atlas : table->atlases())
      for (const auto& [name, records] : atlas.pictures)
        for (const uint32_t record : records) (void)atlas.records.at(record);
  readTextureList(text);
  return 0;
}
