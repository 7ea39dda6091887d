#include "game/social/groups/creation/crew.h"

#include <algorithm>
#include <numeric>

namespace quennary {
namespace {

constexpr int kRaidSizes[] = {4, 6, 8};
constexpr size_t kFixedOrder[] = {UnitClass::tank, UnitClass::support, UnitClass::damage};
constexpr size_t kFlexibleOrder[] = {UnitClass::damage, UnitClass::tank, UnitClass::support};

}  // namespace

int GroupCrew::freePlaces() const { return size - std::accumulate(minimums.begin(), minimums.end(), 0); }

GroupCrew::Verdict GroupCrew::verdict() const {
  if (size < recommended) return Verdict::tooSmall;
  return size > recommended + 1 ? Verdict::plenty : Verdict::right;
}

void GroupCrew::resize(int wanted) {
  size = std::max(smallest, std::min(wanted, largest));
  const auto wantedOf = [this](size_t unitClass) { return minimums[unitClass]; };
  while (freePlaces() < 0)
    --minimums[flexible ? *std::ranges::max_element(kFlexibleOrder, {}, wantedOf)
                        : *std::ranges::find_if(kFixedOrder, wantedOf)];
}

void GroupCrew::setRaidDifficulty(int difficulty) {
  smallest = largest = recommended = kRaidSizes[difficulty];
  resize(largest);
}

void GroupCrew::addUnit(int unitClass) {
  int& minimum = minimums.at(size_t(unitClass));
  if (flexible && freePlaces() == 0) resize(size + 1);
  const bool leavesOwnPlace = !flexible || unitClass == ownClass || largest - minimum > 1;
  if (freePlaces() > 0 && leavesOwnPlace) ++minimum;
}

void GroupCrew::removeUnit(int unitClass) {
  int& minimum = minimums.at(size_t(unitClass));
  minimum = std::max(0, minimum - 1);
}

}  // namespace quennary
