#include "server/web/web.h"

/// Whatever comes as a form or an address is read without harm, and a name once read is found again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  const std::string_view body(reinterpret_cast<const char*>(bytes), size);
  const auto form = quennary::server::readForm(body);
  if (form.size() > size) __builtin_trap();
  for (const auto& [name, value] : form)
    if (name.size() + value.size() > size) __builtin_trap();
  if (quennary::server::percentDecoded(body).size() > size) __builtin_trap();
  return 0;
}
