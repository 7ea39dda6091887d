#include "server/players/players.h"

#include <algorithm>
#include <stdexcept>

#include "base/failure.h"
#include "base/json.h"
#include "rules/achievements.h"
#include "server/game/calendar.h"
#include "server/store/database.h"
#include "server/store/fingerprint.h"

namespace quennary::server {

// Clients make up numbers for things of their own; these lie beyond all of them.
constexpr int kFirstUid = 10'000'000;
constexpr const char* kStoreEntry =
    "INSERT INTO shared_entries VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET value = excluded.value";
constexpr int64_t kAboveOutposts = 10'000;  // clients find a ship and an outpost by the same key "id"

Players::Players(Database& database, const Rules& rules)
    : database_(database), rules_(rules), lastUid_(kFirstUid) {
  database_.query(
      "CREATE TABLE IF NOT EXISTS players (id INTEGER PRIMARY KEY REFERENCES accounts(id), record TEXT NOT "
      "NULL)");
  database_.query(
      "CREATE TABLE IF NOT EXISTS shared_entries (name TEXT, key TEXT, value TEXT NOT NULL, PRIMARY KEY "
      "(name, key))");
}

Players::~Players() {
  guarded("players", [&] { save(); });
}

Player& Players::of(const Account& account, int64_t now) {
  auto found = all_.find(account.id);
  // Only a player who could be read or begun is kept.
  if (found == all_.end()) found = all_.emplace(account.id, load(account, now)).first;
  Player& player = *found->second;
  player.nick = account.nick;
  player.moderator = account.moderator;
  player.mutedUntil = account.mutedUntil;
  return player;
}

bool Players::hasBegun(int64_t account) const {
  return all_.contains(account) || !database_.query("SELECT 1 FROM players WHERE id = ?", account).empty();
}

std::unique_ptr<Player> Players::load(const Account& account, int64_t now) {
  const auto rows = database_.query("SELECT record FROM players WHERE id = ?", account.id);
  if (rows.empty()) {
    auto player = std::make_unique<Player>(account.id, Value::object({{"faction", account.faction}}));
    begin(*player, beginAs, now);
    if (!beginWithTutorial) skipTutorial(*player);
    return player;
  }
  // Never start over because a record can't be read: that would overwrite what can still be mended.
  auto record = parseJson(text(rows[0][0]));
  if (!record) throw std::runtime_error("the record of player " + std::to_string(account.id) + " is broken");
  auto player = std::make_unique<Player>(account.id, std::move(*record));
  player->stored_ = fingerprint(player->record_);
  return player;
}

void Players::begin(Player& player, std::string_view as, int64_t now) {
  Value record = rules_[as][player["faction"].integer(1)].clone();
  // The start records give times from now: those of running processes in seconds, of rented packs in days.
  for (const auto& [pack, days] : record["rented_items"].entries())
    record.entry("rented_items").set(pack, now + days.integer() * kDay);
  for (const auto& [kind, processes] : record["running"].entries()) {
    for (Value process : processes.items())
      for (const char* time : {"start_time", "end_time"})
        process.set(time, now + process[time].integer() * 1000);
    record.set(kind, processes);
  }
  record.erase("running");
  record.erase("nick");
  renumber(record);
  player.record_ = record;
}

void Players::skipTutorial(Player& player) {
  if (player["tutorial_active"].integer() != 1) return;
  const Value& veteran = rules_["test_player"][player["faction"].integer(1)];
  for (const char* key : {"tutorial_active", "in_tutorial", "current_achievement_1", "room"})
    player.set(key, veteran[key].clone());
  Value lessons = Value::list();
  for (const Value& name : veteran["achievements_done"].items())
    if (isTutorialGoal(name.view())) lessons.push(name);
  player.set("achievements_done", lessons);
  player.set("client_settings", "general_showmaphelp=false");
}

/// Gives unique ids to what the start records number from 1.
void Players::renumber(Value& record) {
  std::map<int64_t, int64_t> ships;
  for (const auto& [key, list] : record.entries()) {
    if (key != "ships" && key != "robots" && !key.view().ends_with("_processes")) continue;
    for (Value thing : list.items()) {
      if (!thing.has("id")) continue;
      const int64_t id = newId();
      if (key == "ships") ships[thing["id"].integer()] = id;
      thing.set("id", id);
    }
  }
  for (const auto& [key, list] : record.entries())
    for (Value thing : list.items())
      if (const auto ship = ships.find(thing["ship_id"].integer()); ship != ships.end())
        thing.set("ship_id", ship->second);
}

Value& Players::shared(std::string_view name) {
  if (const auto found = shared_.find(name); found != shared_.end()) return found->second.record;
  SharedRecord read{Value::object()};
  for (const auto& row :
       database_.query("SELECT key, value FROM shared_entries WHERE name = ? ORDER BY rowid", name)) {
    const auto entry = parseJson(text(row[1]));
    if (!entry) throw std::runtime_error("the shared record " + std::string(name) + " is broken");
    read.record.set(text(row[0]), *entry);
    read.stored[text(row[0])] = fingerprint(*entry);
  }
  return shared_.emplace(name, std::move(read)).first->second.record;
}

Value& Players::sharedUntilSaved(std::string_view name) {
  Value& record = shared(name);
  shared_.find(name)->second.waits = true;
  return record;
}

int64_t Players::newId() {
  Value& ids = shared("ids");
  const int64_t id = ids["next"].integer(kAboveOutposts);
  ids.set("next", id + 1);
  return id;
}

Player& Players::createTransient(std::string_view nick, int faction) {
  const int64_t id = --lastTransient_;
  auto& player = all_[id] = std::make_unique<Player>(id, Value::object({{"faction", faction}}));
  player->nick = nick;
  return *player;
}

void Players::push(const Push& push) const {
  for (const Player* player : present_) player->push(push);
}

void Players::forget(Player& player) {
  leave(player);
  all_.erase(player.id);
}

Player* Players::byId(int64_t id) const {
  const auto found = all_.find(id);
  return found == all_.end() ? nullptr : found->second.get();
}

Player* Players::byUid(int uid) const {
  for (Player* player : present_)
    if (player->uid == uid) return player;
  return nullptr;
}

Player* Players::byNick(std::string_view nick) const {
  for (Player* player : present_)
    if (player->nick == nick) return player;
  return nullptr;
}

void Players::enter(Player& player) {
  player.uid = ++lastUid_;
  present_.push_back(&player);
}

void Players::leave(Player& player) {
  std::erase(present_, &player);
  player.uid = 0;
  player.disconnect = nullptr;
}

void Players::store(std::span<Player* const> players, bool everything) {
  std::vector<Player*> changed;
  for (Player* player : players)
    if (isHuman(*player) && fingerprint(player->record_) != player->stored_) changed.push_back(player);
  struct Entry {
    std::string_view name;
    std::string key;
    const Value* value;  ///< none when it is gone
    SharedRecord* record;
  };
  std::vector<Entry> entries;
  for (auto& [name, one] : shared_) {
    if (one.waits && !everything) continue;
    for (const auto& [key, value] : one.record.entries()) {
      const auto stored = one.stored.find(key.view());
      if (stored == one.stored.end() || stored->second != fingerprint(value))
        entries.push_back({name, std::string(key.view()), &value, &one});
    }
    for (const auto& [key, print] : one.stored)
      if (!one.record.has(key)) entries.push_back({name, key, nullptr, &one});
  }
  if (changed.empty() && entries.empty()) return;

  database_.transaction([&] {
    for (const Player* player : changed)
      database_.query("INSERT OR REPLACE INTO players VALUES (?, ?)", player->id, writeJson(player->record_));
    for (const Entry& entry : entries)
      if (entry.value)
        database_.query(kStoreEntry, entry.name, entry.key, writeJson(*entry.value));
      else
        database_.query("DELETE FROM shared_entries WHERE name = ? AND key = ?", entry.name, entry.key);
  });
  for (Player* player : changed) player->stored_ = fingerprint(player->record_);
  for (const Entry& entry : entries)
    if (entry.value)
      entry.record->stored[entry.key] = fingerprint(*entry.value);
    else
      entry.record->stored.erase(entry.key);
}

void Players::save() {
  std::vector<Player*> all;
  for (const auto& [id, player] : all_) all.push_back(player.get());
  store(all, true);
  std::erase_if(all_, [](const auto& entry) { return entry.first > 0 && entry.second->uid == 0; });
}

}  // namespace quennary::server
