/*
 * Plans wait in the order they were added, and each answer uses up one turn of the first plan
 * whose text its name contains.
 */
#include "server/game/tricks.h"

#include <utility>

namespace quennary::server {

void Tricks::add(std::string part, Trick trick, int times) {
  planned_.push_back({std::move(part), trick, times});
}

std::optional<Trick> Tricks::find(std::string_view name) {
  for (size_t i = 0; i < planned_.size(); ++i) {
    if (name.find(planned_[i].part) == name.npos) continue;
    const Trick trick = planned_[i].trick;
    // With times at 2, the second match brings it to 0 and removes the plan, which is why the
    // trick was copied first.
    if (--planned_[i].times <= 0) planned_.erase(planned_.begin() + ptrdiff_t(i));
    return trick;
  }
  return {};
}

}  // namespace quennary::server
