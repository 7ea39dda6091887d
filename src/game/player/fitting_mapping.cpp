#include "game/player/fitting_mapping.h"

#include <algorithm>
#include <numeric>

#include "rules/fitting.h"

namespace quennary {
namespace {

constexpr size_t kStarterKinds = 2;

}  // namespace

int FittingMapping::getAbsoluteCargoLevelBonus(int level) {
  const auto* from = std::begin(CARGO_LEVEL_UPGRADE);
  return std::accumulate(from, from + std::clamp(level + 1, 0, int(std::size(CARGO_LEVEL_UPGRADE))), 0);
}

std::vector<int> FittingMapping::getSlotList(std::string_view kind) {
  std::vector<int> slots;
  for (int slot = 1; slot < kSlots; ++slot)
    if (MAPPING[slot] == kind) slots.push_back(slot);
  return slots;
}

std::span<const std::string_view> FittingMapping::getSlotTypesForSize(int size) {
  if (size < -1 || size > 3) return {};
  return std::span(kLockedSlotKinds).first(size <= 0 ? kStarterKinds : std::size(kLockedSlotKinds));
}

int FittingMapping::getLockLevel(int size, std::string_view kind) {
  if (kind == "weapon") return 0;
  if (size < 0 || size > 3) return 1;
  const auto kinds = getSlotTypesForSize(size);
  const auto found = std::find(kinds.begin(), kinds.end(), kind);
  return found == kinds.end() ? -1 : int(found - kinds.begin()) + 1;
}

int FittingMapping::getIndexLockLevel(std::string_view kind, int index) {
  return slotUnlockLevel(kind, index);
}

}  // namespace quennary
