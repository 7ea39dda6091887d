#include "server/game/injected_faults.h"

#include <utility>

namespace quennary::server {

void InjectedFaults::add(std::string part, InjectedFault fault, int times) {
  planned_.push_back({std::move(part), fault, times});
}

std::optional<InjectedFault> InjectedFaults::find(std::string_view name) {
  for (size_t i = 0; i < planned_.size(); ++i) {
    if (name.find(planned_[i].part) == name.npos) continue;
    const InjectedFault fault = planned_[i].fault;
    if (--planned_[i].times <= 0) planned_.erase(planned_.begin() + ptrdiff_t(i));
    return fault;
  }
  return {};
}

}  // namespace quennary::server
