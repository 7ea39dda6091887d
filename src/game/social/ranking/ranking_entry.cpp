#include "game/social/ranking/ranking_entry.h"

namespace quennary {
namespace {

// In the order of RankingEntry::Kind.
constexpr RankingEntry::Columns kRankingColumns[] = {
    {"rankinglist.columntitle.rank",
     "nick",
     "rankinglist.columntitle.player",
     {{{"dp", "rankinglist.columntitle.dp"},
       {"faction_outposts_destroyed", "rankinglist.columntitle.fop"},
       {"pirate_outposts_destroyed", "rankinglist.columntitle.pop"},
       {"pvp_kills", "rankinglist.columntitle.playerkills"},
       {"npc_kills", "rankinglist.columntitle.npckills"},
       {"deaths", "rankinglist.columntitle.deaths"}}}},
    {"rankinglist_pvp.columntitle.rank",
     "nick",
     "rankinglist_pvp.columntitle.player",
     {{{"pvp_lp", "rankinglist_pvp.columntitle.leaguepoints"},
       {"pvp_kills", "rankinglist_pvp.columntitle.playerkills"},
       {"pvp_deaths", "rankinglist_pvp.columntitle.deaths"}}}},
    {"rankinglist.columntitle.rank",
     "name",
     "ranking.alliancename.text",
     {{{"dp", "ranking.dppoints.text"},
       {"first_places", "ranking.first_places.text"},
       {"second_places", "ranking.second_places.text"},
       {"third_places", "ranking.third_places.text"},
       {"", ""},
       {"last_week_rank", "ranking.last_week_place_sub.text"}}}},
};

}  // namespace

const RankingEntry::Columns& RankingEntry::columnsOf(Kind kind) { return kRankingColumns[size_t(kind)]; }

RankingEntry::RankingEntry(const Value& record, Kind kind)
    : kind(kind),
      rank(record["rank"].number()),
      faction(record["faction"].number()),
      name(record[columnsOf(kind).nameKey].text()),
      picture(PictureSource::of(record)) {
  for (size_t i = 0; i < kCells; ++i)
    if (const std::string_view key = columnsOf(kind).cells[i].key; !key.empty())
      cells[i] = record[key].integer();
}

}  // namespace quennary
