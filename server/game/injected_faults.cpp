#include "server/game/injected_faults.h"

#include <utility>

namespace quennary::server {
namespace {

bool contains(std::string_view name, std::string_view part) {
  const size_t star = part.find('*');
  const size_t found = name.find(part.substr(0, star));
  if (found == name.npos || star == part.npos) return found != name.npos;
  return contains(name.substr(found + star), part.substr(star + 1));
}

}  // namespace

void InjectedFaults::add(std::string part, InjectedFault fault, int times) {
  planned_.push_back({std::move(part), fault, times});
}

void InjectedFaults::clear() {
  planned_.clear();
  for (const auto& request : std::exchange(held_, {})) request();
}

std::optional<InjectedFault> InjectedFaults::find(std::string_view name) {
  for (size_t i = 0; i < planned_.size(); ++i) {
    if (!contains(name, planned_[i].part)) continue;
    const InjectedFault fault = planned_[i].fault;
    if (--planned_[i].times <= 0) planned_.erase(planned_.begin() + ptrdiff_t(i));
    return fault;
  }
  return {};
}

}  // namespace quennary::server
