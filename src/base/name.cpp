#include "base/name.h"

#include <deque>
#include <mutex>
#include <string>
#include <unordered_map>

namespace quennary {
namespace {

struct Words {
  std::mutex mutex;
  std::deque<std::string> texts{""};  // a deque, since the map and callers point into it
  std::unordered_map<std::string_view, uint32_t> ids{{"", 0}};
};

Words& words() {
  static Words all;
  return all;
}

}  // namespace

Name::Name(std::string_view text) {
  Words& all = words();
  const std::lock_guard lock(all.mutex);
  if (const auto found = all.ids.find(text); found != all.ids.end()) {
    id_ = found->second;
    return;
  }
  id_ = uint32_t(all.texts.size());
  all.texts.emplace_back(text);
  all.ids.emplace(all.texts.back(), id_);
}

Name Name::known(std::string_view text) noexcept {
  Words& all = words();
  const std::lock_guard lock(all.mutex);
  const auto found = all.ids.find(text);
  Name name;
  if (found != all.ids.end()) name.id_ = found->second;
  return name;
}

std::string_view Name::text() const noexcept {
  Words& all = words();
  const std::lock_guard lock(all.mutex);
  return all.texts[id_];
}

}  // namespace quennary
