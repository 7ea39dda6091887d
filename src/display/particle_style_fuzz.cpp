/*
 * Feeds arbitrary bytes to ParticleStyle::read and aborts when an accepted style has a limit out
 * of range or a number that isn't finite.
 */
#include <cmath>
#include <cstdint>
#include <cstdlib>

#include "base/log.h"
#include "display/particle_style.h"

/// Whatever was read can be run: a few particles, a lifetime, and numbers everywhere.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  using namespace quennary;
  showLogFrom(Level::error);
  const auto style = ParticleStyle::read({reinterpret_cast<const char*>(data), size}, "fuzz");
  if (!style) return 0;
  // Written as a negation so that a NaN lifespan fails too.
  if (style->most < 1 || style->most > 10000 || !(style->lifespan.value > 0)) std::abort();
  for (const float number : {style->duration, style->speed.value, style->angle.spread, style->gravity.x,
                             style->startColor.red, style->endSize.value, style->circling.value})
    if (!std::isfinite(number)) std::abort();
  return 0;
}
