#include <cstdlib>
#include <stdexcept>

#include "protocol/wire.h"

using namespace quennary;

/// What was read is written, read and written again, and must then be the same bytes.
static void checkReturn(const Value& value) {
  std::string once, twice;
  try {
    appendObject(once, value);
  } catch (const std::length_error&) {
    return;  // lists may be read longer than they may be written
  }
  const auto again = decodeObject(once);
  if (!again) std::abort();
  appendObject(twice, *again);
  if (once != twice) std::abort();
}

/// The first byte says how the rest arrives: as one object, or as a stream in pieces of that size.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  if (size == 0) return 0;
  const std::string_view bytes(reinterpret_cast<const char*>(data) + 1, size - 1);
  const WireLimits limits{.mostBytes = 1 << 20, .mostValues = 20000};
  if (data[0] == 0) {
    if (const auto value = decodeObject(bytes, limits)) checkReturn(*value);
    return 0;
  }
  MessageReader reader(limits);
  for (size_t at = 0; at < bytes.size(); at += data[0]) {
    reader.feed(bytes.substr(at, data[0]));
    while (const auto message = reader.next()) checkReturn(message->parameters);
  }
  return 0;
}
