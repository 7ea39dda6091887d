#include "server/game/features.h"

#include <stdexcept>
#include <string>
#include <unordered_map>

namespace quennary::server {

std::span<const Feature* const> features() {
  // In this order their parts of the player information are sent.
  static constexpr const Feature* kAll[] = {
      // clang-format off
      &processes,  // first: what has ended meanwhile changes what the others tell
      &profile,
      &moderation,
      &progress,
      &catalogues,
      &station,
      &repairs,
      &hangar,
      &hangarPlaces,
      &slots,
      &space,
      &combat,
      &npcs,
      &drops,
      &dropBoxes,
      &cargo,
      &cargoCans,
      &stories,
      &achievements,
      &domination,
      &packs,
      &pilots,
      &areas,
      &services,
      &travel,
      &robots,
      &outposts,
      &fitting,
      &upgrades,
      &factory,
      &miningBots,
      &shop,
      &storage,
      &offers,
      &dailyBonus,
      &invitations,
      &chat,
      &news,
      &away,
      &groups,
      &raids,
      &alliances,
      &allianceCalls,
      &allianceCompetition,
      &scriptedAlliances,
      &strongholds,
      &pvp,
      &alerts,
      &ranking,
      &tutorial,
      &control,
      // clang-format on
  };
  return kAll;
}

const Request* findRequest(std::string_view name) {
  static const auto table = [] {
    std::unordered_map<std::string_view, const Request*> all;
    for (const Feature* feature : features())
      for (const Request& request : feature->requests)
        if (!all.emplace(request.name, &request).second)
          throw std::logic_error("two features answer " + std::string(request.name));
    return all;
  }();
  const auto found = table.find(name);
  return found == table.end() ? nullptr : found->second;
}

}  // namespace quennary::server
