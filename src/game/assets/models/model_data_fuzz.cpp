/*
 * Feeds arbitrary bytes to ModelData::read() and, when a document comes out, walks its models by
 * the same indices that the builder uses, aborting where they don't hold.
 */
#include <cstdlib>

#include "game/assets/models/model_data.h"

using namespace quennary;

/// Whatever was read can be walked through as the builder does.
static uint32_t walk(const ModelData& data, uint32_t at) {
  const ModelData::Record& record = data.records.at(at);
  // Without progress past `at`, the loop below might never finish.
  if (record.end <= at || record.end > data.records.size()) std::abort();
  // at() throws on a bad index and nothing here catches it, so that ends the run too.
  if (record.kind == ModelData::Kind::image || record.kind == ModelData::Kind::clip)
    (void)data.pictures.at(record.detail);
  if (record.kind == ModelData::Kind::text || record.kind == ModelData::Kind::input)
    (void)data.texts.at(record.detail);
  uint32_t children = 0;
  for (uint32_t child = at + 1; child < record.end; ++children) child = walk(data, child);
  if (record.kind == ModelData::Kind::button && children != 3) std::abort();
  return record.end;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  if (const auto data = ModelData::read({reinterpret_cast<const char*>(bytes), size}))
    for (const auto& [name, first] : data->models) walk(*data, first);
  return 0;
}
