#include <cstdint>

#include "platform/addresses.h"
#include "platform/files.h"
#include "platform/http.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  using namespace quennary;
  const std::string_view text(reinterpret_cast<const char*>(bytes), size);
  const auto address = WebAddress::read(text);
  if (address && (address->host.empty() || address->host.find_first_of("@\\/?# ") != std::string::npos))
    __builtin_trap();
  if (mayRequest(text) && !address->secure && !isLoopback(address->host)) __builtin_trap();
  if (safeName(text) &&
      (text.front() == '/' || ("/" + std::string(text) + "/").find("/../") != std::string::npos))
    __builtin_trap();
  return 0;
}
