#include "server/players/players.h"

#include <algorithm>
#include <stdexcept>

#include "base/failure.h"
#include "base/json.h"
#include "server/store/database.h"

namespace quennary::server {

// Clients make up numbers for things of their own; these lie beyond all of them.
constexpr int kFirstUid = 10'000'000;

Players::Players(Database& database, const Rules& rules)
    : database_(database), rules_(rules), lastUid_(kFirstUid) {
  database_.query(
      "CREATE TABLE IF NOT EXISTS players (id INTEGER PRIMARY KEY REFERENCES accounts(id), record TEXT NOT "
      "NULL)");
}

Players::~Players() {
  guarded("players", [&] { save(); });
}

Player& Players::of(const Account& account, int64_t now) {
  auto& player = all_[account.id];
  if (!player) {
    const auto rows = database_.query("SELECT record FROM players WHERE id = ?", account.id);
    if (rows.empty()) {
      player = std::make_unique<Player>(account.id, Value::object({{"faction", account.faction}}));
      begin(*player, beginAs, now);
    } else {
      // Never start over because a record can't be read: that would overwrite what can still be mended.
      auto record = parseJson(text(rows[0][0]));
      if (!record) {
        all_.erase(account.id);
        throw std::runtime_error("the record of player " + std::to_string(account.id) + " is broken");
      }
      player = std::make_unique<Player>(account.id, std::move(*record));
    }
  }
  player->nick = account.nick;
  player->moderator = account.moderator;
  player->mutedUntil = account.mutedUntil;
  return *player;
}

void Players::begin(Player& player, std::string_view as, int64_t now) const {
  Value record = rules_[as][player["faction"].integer(1)].clone();
  // What runs already is described from now on.
  for (const auto& [kind, processes] : record["running"].entries()) {
    for (Value process : processes.items())
      for (const char* time : {"start_time", "end_time"})
        process.set(time, now + process[time].integer() * 1000);
    record.set(kind, processes);
  }
  record.erase("running");
  record.erase("nick");
  player.change() = record;
}

Player& Players::stranger(std::string_view nick, int faction) {
  const int64_t id = --lastStranger_;
  auto& player = all_[id] = std::make_unique<Player>(id, Value::object({{"faction", faction}}));
  player->nick = nick;
  return *player;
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
  player.hear = nullptr;
  player.dismiss = nullptr;
}

void Players::save() {
  std::vector<Player*> changed;
  for (const auto& [id, player] : all_)
    if (player->changed_ && id > 0) changed.push_back(player.get());
  if (!changed.empty()) {
    database_.together([&] {
      for (const Player* player : changed)
        database_.query(
            "INSERT INTO players VALUES (?, ?) ON CONFLICT (id) DO UPDATE SET record = excluded.record",
            player->id, writeJson(player->record()));
    });
    for (Player* player : changed) player->changed_ = false;
  }
  std::erase_if(all_, [](const auto& entry) { return entry.first > 0 && entry.second->uid == 0; });
}

}  // namespace quennary::server
