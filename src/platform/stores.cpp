#include "base/json.h"
#include "base/log.h"
#include "platform/files.h"

namespace quennary {
namespace {

constexpr size_t kLongest = 16 << 20;

struct Copies {
  explicit Copies(std::string_view name)
      : newest(std::string(name) + ".json"), before(std::string(name) + ".before.json") {}
  std::string newest, before;
};

}  // namespace

Value loadStore(std::string_view name) {
  const Copies copies(name);
  const auto newest = savedFiles().read(copies.newest, kLongest);
  if (newest)
    if (auto value = parseJson(*newest)) return *value;
  const auto before = savedFiles().read(copies.before, kLongest);
  auto value = before ? parseJson(*before) : std::nullopt;
  if (newest || before)
    logWarning("files", "the store {} is incomplete; {}", name,
               value ? "took the copy before" : "it starts anew");
  return value ? *value : Value();
}

bool saveStore(std::string_view name, const Value& value) {
  const Copies copies(name);
  const std::string text = writeJson(value, true);
  const auto newest = savedFiles().read(copies.newest, kLongest);
  if (newest == text) return true;
  // At any moment one of the two is whole, so a damaged copy must not take the place of the one before it.
  if (newest && parseJson(*newest) && !savedFiles().rename(copies.newest, copies.before)) return false;
  return savedFiles().write(copies.newest, text);
}

}  // namespace quennary
