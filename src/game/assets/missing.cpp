#include "game/assets/missing.h"

#include <set>

#include "base/log.h"

namespace quennary {
namespace {

std::set<std::string, std::less<>>& all() {
  static std::set<std::string, std::less<>> names;
  return names;
}

constexpr size_t kMost = 5000;  // names may come from the server

}  // namespace

void reportMissing(std::string_view kind, std::string_view name, std::string_view why) {
  std::string entry = fmt::format("{} {}", kind, name);
  if (all().size() >= kMost || !all().insert(entry).second) return;
  logWarning("content", "missing: {}{}{}", entry, why.empty() ? "" : ", ", why);
}

std::vector<std::string> missingNames() { return {all().begin(), all().end()}; }

}  // namespace quennary
