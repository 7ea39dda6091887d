/*
 * Moves an outpost through its life: building, completion, upgrade, fall and return to its first
 * state. Each step fetches the record with outpostOf, writes the new state into it and passes it
 * to publishOutpost, which brings the entity and the sector's claim into line. Only then does it
 * tell the players and announce the event to other features, so that listeners find the sector
 * already changed. Completed constructions also go into a shared list by builder, from which
 * countBuildings credits the player once present.
 */
#include "server/space/outposts/outpost_state.h"
#include "server/space/travel/travel.h"

// The steps in the life of an outpost. Each changes the record, publishes it and tells what has happened.
namespace quennary::server {
namespace {

constexpr double kDrift = 250;  // units that a ship may have drifted on since its menu opened

// The default for fields is made anew at each call, so messages don't share an object. The record
// is cloned because it goes on changing, while the message must keep the state of this moment.
void tellOfOutpost(Game& game, const Sector& sector, ServerMessage message, Value fields = Value::object()) {
  fields.set("sector_id", sector.row["id"]);
  fields.set("outpost", outpostOf(sector).clone());
  game.players.push({message, fields});
}

// Both keys name the owner and must stay equal; 0 means that nobody owns it.
void setOwner(Value outpost, int faction) {
  for (const char* key : {"outpost_faction", "faction"}) outpost.set(key, faction);
}

// Needs "outpost_type" in place already, and writes the level before the shields, because levelOf
// finds the row by both. The shield is filled to the new maximum, whatever damage there was.
void setLevel(const Game& game, Value outpost, int level) {
  outpost.set("outpost_level", level);
  for (const char* key : {"shield", "maxshield"}) outpost.set(key, levelOf(game, outpost)["shield"]);
}

/// Removes rocks or guards for good, those that are waiting to come back too.
void removeAll(Game& game, Sector& sector, bool (*matches)(const Entity&)) {
  stopReturns(game, sector, matches);
  vanishAll(game, sector, matches);
}

/// By the builder's id, the danger of each sector in which a construction ended while the builder was away.
Value& uncountedBuildings(Game& game) { return game.players.shared("outposts_built"); }

bool isGuard(const Entity& entity) { return entity.record["guard"].flag(); }
bool isRock(const Entity& entity) { return entity.record["typ"].view().starts_with("asteroid_"); }

}  // namespace

Value outpostOf(const Sector& sector) { return sector.row["outpost"]; }

Entity* outpostEntity(const Sector& sector) {
  for (const auto& one : sector.entities())
    if (isOutpost(*one)) return one.get();
  return nullptr;
}

// The shield alone doesn't tell, as beginConstruction gives a building site its full shield at
// once.
bool isStanding(const Value& outpost) { return outpost["shield"].integer() > 0 && !isBeingBuilt(outpost); }

const Value& outpostLevel(const Game& game, int type, int level) {
  for (const Value& row : game.rules["outposts"].rows().items())
    if (row["type"].number() == type && row["level"].number() == level) return row;
  return Value::none;
}

void publishOutpost(Game& game, Sector& sector) {
  Value outpost = outpostOf(sector);
  // Every change has to pass through here for the number to grow, for example from 7 to 8; a
  // client can then drop a record with a lower one.
  outpost.set("revision", outpost["revision"].integer() + 1);  // clients may get records out of order
  if (Entity* const entity = outpostEntity(sector)) {
    // Fields are only added or overwritten, so a key that is taken out of the record would stay on
    // the entity. Steps therefore set fields to 0 or "" instead of erasing them.
    for (const auto& [key, value] : outpost.entries()) entity->record.set(key, value);
    entity->record.set("full_maxshield", outpost["maxshield"]);
  }
  const int owner = outpost["outpost_faction"].number();
  // fall() clears the owner but leaves "claimed_last", so an ownerless outpost still counts as the
  // pirates' if they had it last. If a player's faction claimed it last, "claimed_by" becomes 0.
  const bool pirates = owner == 0 && outpost["claimed_last"].number() == outpost_rules::kPirates;
  changeSector(game, sector,
               Value::object({{"outpost", outpost},
                              {"claimed_by", pirates ? outpost_rules::kPirates : owner},
                              {"claimer_name", owner != 0 ? outpost["builder_nick"] : Value("")}}));
}

Sector* besideOutpost(Call& call) {
  // The player's sector is used only once a ship has been found.
  const Entity* const ship = call.game.world.shipOf(call.player);
  const Entity* const outpost = ship ? outpostEntity(*call.player.sector) : nullptr;
  return outpost && distanceBetween(*ship, *outpost) <= outpost_rules::kReach + kDrift ? call.player.sector
                                                                                       : nullptr;
}

std::vector<Player*> defendersOf(const Sector& sector) {
  std::vector<Player*> defenders;
  for (const auto& one : sector.entities())
    if (one->pilot && one->record["faction"].number() == outpostOf(sector)["outpost_faction"].number())
      defenders.push_back(one->pilot);
  return defenders;
}

// Checks and charges nothing; constructOutpost does both before. The type is written before
// setLevel, which needs it to find the row.
void beginConstruction(Game& game, Sector& sector, Player& builder, int type, int level) {
  Value outpost = outpostOf(sector);
  const bool ofAlliance = type == outpost_rules::kBattlestar;
  outpost.set("outpost_type", type);
  setLevel(game, outpost, level);
  setOwner(outpost, builder["faction"].number());
  outpost.set("claimed_last", builder["faction"]);
  outpost.set("builder_id", builder.id);
  outpost.set("builder_nick", builder.nick);
  outpost.set("alliance_id", ofAlliance ? builder["alliance_id"].integer() : 0);
  outpost.set("alliance_name", builder["alliance_name"].text());
  const bool ownFleet = sector.row["original_royal_faction"] == builder["faction"];
  // Length 0 stands for no waves, as in a sector that was the builder's own faction's from the
  // start. The level's "upgrade_time" in seconds then counts: 600 gives 600,000 milliseconds.
  const int64_t waves = ownFleet ? 0 : lengthOfWaves(game, sector);
  const int64_t length = waves > 0 ? waves : levelOf(game, outpost)["upgrade_time"].integer() * 1000;
  outpost.set("under_construction", "1");
  outpost.set("construction_started", game.now());
  outpost.set("construction_finished", game.now() + length);
  outpost.set("speedup_times", 0);
  // From 1 on, continueOutposts leaves the site to continueWaves and doesn't look at
  // "construction_finished"; with 0 that time alone ends the work.
  outpost.set("wave", waves > 0 ? 1 : 0);
  outpost.set("undefended", 0);
  removeAll(game, sector, isGuard);  // those of the last owner have nothing left to guard
  publishOutpost(game, sector);
  tellOfOutpost(game, sector, "onOutpostConstructionStarted");
  game.announce(OutpostBegun{sector, builder});
}

void finishConstruction(Game& game, Sector& sector) {
  Value outpost = outpostOf(sector);
  outpost.set("under_construction", "0");
  outpost.set("construction_finished", game.now());
  outpost.set("wave", 0);
  // Visits aren't noted while waves run, so the time without a visit has to start afresh here.
  // Otherwise isDeserted could judge a new outpost in a pirate sector by an old date.
  outpost.set("visited_at", game.now());
  outpost.set("shield", outpost["maxshield"]);
  publishOutpost(game, sector);
  if (typeOf(outpost) == outpost_rules::kPiratePlayer && sector.populated) game.world.addField(sector);
  tellOfOutpost(game, sector, "onOutpostConstructionFinished");
  // Entered for absent and present builders alike; countBuildings below empties the list at once
  // for one who is here, and continueOutposts does so later for the others.
  uncountedBuildings(game).entry(outpost["builder_id"].text()).push(sector.row["danger_level"]);
  if (Player* const builder = game.players.byId(outpost["builder_id"].integer());
      builder && builder->uid != 0)
    countBuildings(game, *builder);
  game.announce(OutpostBuilt{sector});
}

void countBuildings(Game& game, Player& builder) {
  const std::string id = std::to_string(builder.id);
  const Value dangers = uncountedBuildings(game)[id];
  // Erased before the deeds are counted, so that nothing which counting sets off can find the same
  // constructions again.
  uncountedBuildings(game).erase(id);
  for (const Value& danger : dangers.items())
    count(game, builder, Deed::buildOutpost, 1, Value::object({{"danger", danger}}));
}

// The flag has to go, or continueOutposts would raise the level again a second later. The level
// comes from the record, so 2 becomes 3, and setLevel also repairs the shield.
void finishUpgrade(Game& game, Sector& sector) {
  Value outpost = outpostOf(sector);
  outpost.set("under_upgrading", 0);
  setLevel(game, outpost, outpost["outpost_level"].number() + 1);
  publishOutpost(game, sector);
  tellOfOutpost(game, sector, "onOutpostUpgradeFinished",
                Value::object({{"id", outpost["id"]},
                               {"outpost_id", outpost["id"]},
                               {"level", outpost["outpost_level"]},
                               {"outpost_shield", outpost["shield"]},
                               {"outpost_maxshield", outpost["maxshield"]}}));
  game.announce(OutpostUpgraded{sector});
}

void fall(Game& game, Sector& sector, Player* destroyer) {
  Value outpost = outpostOf(sector);
  // Taken before the first write, since listeners need what is cleared below: loseTransfers reads
  // the builder's id from it. Type, level and "maxshield" stay in the ruins.
  const Value before = outpost.clone();
  setOwner(outpost, 0);
  for (const char* key : {"shield", "under_upgrading", "builder_id", "alliance_id", "wave"})
    outpost.set(key, 0);
  outpost.set("under_construction", "0");
  outpost.set("alliance_name", "");
  // Starts the time after which isDeserted gives the ruins back.
  outpost.set("visited_at", game.now());
  // Guards who are still in the sector stay until a new construction or restoreOutpost removes
  // them; only those waiting to come back are called off.
  stopReturns(game, sector, isGuard);
  publishOutpost(game, sector);
  tellOfOutpost(game, sector, "onOutpostDestroyed",
                Value::object({{"destroyer_nick", destroyer ? destroyer->nick : ""}}));
  game.announce(OutpostLost{sector, before, destroyer});
}

void razeOutpost(Game& game, Sector& sector) {
  // Ruins are passed over, so the same loss isn't announced twice. A building site has a shield
  // and falls like a finished outpost.
  if (outpostOf(sector)["shield"].integer() > 0) fall(game, sector, nullptr);
}

void restoreOutpost(Game& game, Sector& sector) {
  // Comes first so that a standing outpost is announced as lost with its old record, before the
  // rules overwrite it. Keys that the rules don't list keep what fall() has left in them.
  razeOutpost(game, sector);
  endWaves(game, sector);
  Value outpost = outpostOf(sector);
  for (const auto& [key, value] : game.rules["sectors"][sector.row["name"].view()]["outpost"].entries())
    outpost.set(key, value);
  outpost.set("visited_at", 0);
  publishOutpost(game, sector);
  if (sector.populated) {
    if (typeOf(outpost) == outpost_rules::kPirate) removeAll(game, sector, isRock);
    // Must precede addSpawns, or it would take new guards away together with the old.
    removeAll(game, sector, isGuard);
    game.world.addSpawns(sector, "outpost");
  }
  // Clients get the same message as for a finished construction, but nothing is entered in
  // uncountedBuildings, as no player has built this.
  tellOfOutpost(game, sector, "onOutpostConstructionFinished");
  game.announce(OutpostBuilt{sector});
}

}  // namespace quennary::server
