#include "server/account/moderation.h"

#include <map>
#include <set>

#include "base/log.h"
#include "protocol/actions.h"
#include "rules/accounts.h"
#include "server/game/features.h"
#include "server/game/game.h"

namespace quennary::server {
namespace {

constexpr int64_t kTimeToLeave = 5000;                // a banned client tells its player and leaves by itself
constexpr const char* kRefusedNick = "refused_nick";  // in the player's record

/// Players who are banned while they play, and when they have to be gone.
struct Banned {
  std::map<int64_t, int64_t> until;
};
/// The logins, by uid, that know they need another name.
struct AskedForNick {
  std::set<int> uids;
};

void throwOut(Game& game, int64_t now) {
  std::erase_if(game.part<Banned>().until, [&](const auto& one) {
    if (now < one.second) return false;
    const Player* const player = game.players.byId(one.first);
    const auto account = game.accounts.byId(one.first);
    if (player && player->disconnect && account && account->bannedUntil > now) {
      const auto disconnect = player->disconnect;  // a copy, because running it clears the original
      disconnect();
    }
    return true;
  });
}

/// Also after another login, but not before the client has loaded the game.
void askForNicks(Game& game) {
  for (Player* const player : game.players.present()) {
    if ((*player)[kRefusedNick] != Value(player->nick)) continue;
    const Entity* const ship = game.world.shipOf(*player);
    const bool plays = player->docked() || (ship && ship->isReady());
    if (plays && game.part<AskedForNick>().uids.insert(player->uid).second)
      player->push({"onServiceAction", Value::object({{"type", "nickchange"}, {"amount", 0}})});
  }
}

void watchPunished(Game& game, int64_t now) {
  throwOut(game, now);
  askForNicks(game);
}

/// The command, its player's name, which may hold spaces, and its number.
bool carryOut(Game& game, std::string_view text) {
  text = text.substr(0, text.find_last_not_of(' ') + 1);  // soft keyboards write a blank behind each word
  const size_t space = text.find(' ');
  if (space == text.npos) return false;
  const std::string_view command = text.substr(0, space);
  std::string_view nick = text.substr(space + 1);
  int64_t minutes = 0;
  if (command != "/rename") {
    const size_t last = nick.rfind(' ');
    if (last == nick.npos) return false;
    minutes = Value(nick.substr(last + 1)).integer(-1);
    nick = nick.substr(0, last);
  }
  const auto account = game.accounts.byNick(nick);
  if (!account || account->moderator || minutes < 0) return false;
  return punish(game, *account, command == "/rename" ? "nickchange" : command.substr(1), minutes);
}

}  // namespace

bool punish(Game& game, Account account, std::string_view what, int64_t minutes) {
  const int64_t until = game.now() + minutes * 60'000;
  if (what == "ban") {
    account.bannedUntil = until;
    game.part<Banned>().until[account.id] = game.now() + kTimeToLeave;
  } else if (what == "mute") {
    account.mutedUntil = until;
  } else if (what == "nickchange") {
    Player& player = game.players.of(account, game.now());
    player.set(kRefusedNick, account.nick);
    game.part<AskedForNick>().uids.erase(player.uid);
    return true;
  } else {
    return false;
  }
  game.accounts.save(account);
  if (Player* const player = game.players.byId(account.id)) {
    player->mutedUntil = account.mutedUntil;
    // A client leaves at any ban, so it isn't told of one that is taken back.
    if (what == "mute" || minutes > 0)
      player->push({"onServiceAction", Value::object({{"type", what}, {"amount", minutes}})});
  }
  return true;
}

void makeModerator(Game& game, Account account, bool moderator) {
  account.moderator = moderator;
  game.accounts.save(account);
  if (Player* const player = game.players.byId(account.id)) player->moderator = moderator;
}

bool isRefusedNick(const Player& player, std::string_view nick) {
  return account_rules::looksLike(player[kRefusedNick].view(), nick);
}

bool moderate(Game& game, Player& player, std::string_view text) {
  if (!player.moderator || !text.starts_with('/')) return false;
  const bool done = carryOut(game, text);
  logInfo("moderation", "{}: {} {}", player.nick, text, done ? "is done" : "can't be done");
  player.push(Push::system(kTalk, Value::object({{"t", int(kPrivateTalk)},
                                                 {"r", -1},
                                                 {"u", player.uid},
                                                 {"m", std::string(text) + (done ? " - OK" : " - ?")},
                                                 {"sd", describedUser(player)}})));
  return true;
}

const Feature moderation{.name = "moderation", .second = watchPunished};

}  // namespace quennary::server
