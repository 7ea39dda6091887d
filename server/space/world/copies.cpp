#include "server/space/world/copies.h"

#include <fmt/format.h>

#include <map>

#include "server/game/game.h"

namespace quennary::server {
namespace {

struct SectorCopies {
  std::map<const Sector*, std::vector<Sector*>> byOriginal;
};

}  // namespace

Sector& reserveSector(Game& game, std::string_view name, const std::function<bool(const Sector&)>& isTaken) {
  const auto isFree = [&](const Sector& sector) { return sector.room.users.empty() && !isTaken(sector); };
  Sector& original = *game.world.find(name);
  if (isFree(original)) return original;
  std::vector<Sector*>& copies = game.part<SectorCopies>().byOriginal[&original];
  for (Sector* copy : copies)
    if (isFree(*copy)) return *copy;
  return *copies.emplace_back(&game.world.copy(original, fmt::format("{}_{}", name, copies.size() + 1)));
}

}  // namespace quennary::server
