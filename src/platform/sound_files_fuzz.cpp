/*
 * Traps when a sound decoded from arbitrary bytes has samples that don't divide evenly among its
 * channels.
 */
#include <cstdint>

#include "base/log.h"
#include "platform/sound.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  using namespace quennary;
  showLogFrom(Level::error);
  if (const SoundPtr sound = decodeSound({reinterpret_cast<const char*>(bytes), size}, "fuzz"))
    if (sound->samples.size() % size_t(sound->channels)) __builtin_trap();
  return 0;
}
