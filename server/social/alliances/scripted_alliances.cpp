// Alliances of scripted pilots, so that a player alone on this server has some to join. Their founders accept
// every request, and fly as long as a real member is in the game. Two begin with a battlestar behind a locked
// gate, so that there is something to decode.
#include <algorithm>

#include "server/game/features.h"
#include "server/game/game.h"
#include "server/pilots/pilots.h"
#include "server/players/wallet.h"
#include "server/social/alliances/alliance.h"

namespace quennary::server {
namespace {

constexpr int64_t kAnswerDelay = 3000, kHour = 3'600'000;

constexpr struct ScriptedAlliance {
  const char* name;
  int faction, type;
  const char* sector;  ///< where its founder flies
  const char* description;
  const char* pilots[4];             ///< the founder, a leader and two members
  const char* stronghold = nullptr;  ///< the sector of its battlestar
} kScriptedAlliances[] = {
    {"Ember Guard",
     1,
     alliance_rules::kOpen,
     "1_5_3_3",
     "New pilots welcome. We mine, we fight, we share.",
     {"Kessa Dorn", "Brannik", "Ilo Varr", "Tamsin Rook"}},
    {"Iron Meridian",
     1,
     alliance_rules::kInvitationOnly,
     "1_3_3_3",
     "We hold the line. Ask, and we answer.",
     {"Orrin Vale", "Sable Kyne", "Dax Morrow", "Petra Quill"},
     "3_11_3_3"},
    {"Tide Wardens",
     2,
     alliance_rules::kOpen,
     "2_5_3_3",
     "New pilots welcome. Nobody flies home alone.",
     {"Nerida Sol", "Calder Wyn", "Lio Marsh", "Yara Fenn"}},
    {"Silent Ring",
     2,
     alliance_rules::kInvitationOnly,
     "2_2_3_3",
     "Patient, precise, and always on time.",
     {"Eshe Lumen", "Torvin Ash", "Mako Reed", "Sunniva"},
     "3_12_3_3"},
};

void foundScripted(Game& game, const ScriptedAlliance& row) {
  Alliance alliance = Alliance::create(game, row.name, row.faction);
  alliance.record.set("description", row.description);
  alliance.record.set("invitation_type", row.type);
  alliance.record.set("scripted", 1);
  int place = 0;
  for (const char* nick : row.pilots) {
    Player& pilot = game.players.createTransient(nick, row.faction);
    game.players.begin(pilot, "test_player", game.now());
    numberPilot(game, pilot);
    for (const char* kind : {"xp", "dp"})
      setPoints(game, pilot, kind, pilot[kind].integer() * (row.type + 1) / (3 + place * place));
    Value summary = summaryOf(game, pilot);
    game.players.forget(pilot);
    summary.set("last_login", game.now() - place * place * 3 * kHour);
    alliance.add(summary, std::max(alliance_rules::kFounder - place, alliance_rules::kMember));
    ++place;
  }
  if (row.stronghold) grantStronghold(game, alliance, *game.world.find(row.stronghold));
}

/// They are founded when the first player docks, which is where they can be found.
void foundScriptedAlliances(Game& game, Player&, Value&) {
  for (const ScriptedAlliance& row : kScriptedAlliances)
    if (!Alliance::byName(game, row.name)) foundScripted(game, row);
}

void steerFounder(Game& game, const Alliance& alliance, const ScriptedAlliance& row) {
  const Value founder = alliance.member(alliance.record["founder_id"].integer());
  const char* const nick = row.pilots[0];
  const bool wanted = std::ranges::any_of(game.players.present(), [&](const Player* one) {
    return isHuman(*one) && alliance.statusOf(*one) > 0;
  });
  if (presentMember(game, founder)) {
    if (!wanted) dismissPilot(game, nick);
  } else if (wanted && !game.players.byNick(nick) && !game.accounts.byNick(nick)) {
    Player& pilot = sendPilot(game, nick, row.faction, row.sector);
    pilot.set("member_id", founder["id"]);
    copyMembership(game, pilot);
  }
}

void runScriptedAlliances(Game& game, int64_t now) {
  for (const ScriptedAlliance& row : kScriptedAlliances) {
    Alliance alliance = Alliance::byName(game, row.name);
    if (!alliance.record["scripted"].flag()) continue;
    alliance.record["requests"].clone().each([&](const Value& asker) {
      if (now - asker["last_login"].integer() >= kAnswerDelay) acceptRequest(alliance, asker["id"].integer());
    });
    steerFounder(game, alliance, row);
  }
}

}  // namespace

const Feature scriptedAlliances{
    .name = "scripted alliances", .dock = foundScriptedAlliances, .second = runScriptedAlliances};

}  // namespace quennary::server
