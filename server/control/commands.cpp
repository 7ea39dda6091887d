#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "base/json.h"
#include "base/md5.h"
#include "base/random.h"
#include "rules/accounts.h"
#include "server/account/moderation.h"
#include "server/account/service.h"
#include "server/control/control.h"
#include "server/control/prepared_player.h"
#include "server/game/features.h"
#include "server/players/wallet.h"

namespace quennary::server {
namespace {

Account accountOf(const CommandCall& call, size_t place) {
  const Value& nick = call.word(place);
  const auto account = nick.text() == "me" ? call.game.accounts.byId(call.player(place).id)
                                           : call.game.accounts.byNick(nick.text());
  if (!account) throw std::runtime_error("there is no account " + nick.text());
  return *account;
}

Value listPlayers(CommandCall& call) {
  Value list = Value::list();
  for (const Player* player : call.game.players.present())
    list.push(Value::object({{"nick", player->nick},
                             {"uid", player->uid},
                             {"faction", (*player)["faction"]},
                             {"docked", player->docked()},
                             {"sector", (*player)["room"]}}));
  return list;
}

Value get(CommandCall& call) {
  const Player& player = call.player(1);
  return call.words.size() > 2 ? player[call.words[2].text()] : player.record();
}

/// Parses a word as JSON; one that isn't stays text.
Value meant(const Value& word) {
  if (!word.isText()) return word;
  return parseJson(word.view()).value_or(word);
}

Value set(CommandCall& call) {
  changeRecord(call.player(1), Value::object({{call.word(2).text(), meant(call.word(3))}}));
  return {};
}

Value give(CommandCall& call) {
  Player& player = call.player(1);
  const std::string what = call.word(2).text();
  const int64_t amount = std::clamp<int64_t>(call.word(3).integer(1), INT32_MIN, INT32_MAX);
  if (what == "solar") {
    giveMoney(player, Currency::solar, amount);
  } else if (what == "credits") {
    giveMoney(player, Currency::credits, amount);
  } else if (what == "xp") {
    giveExperience(call.game, player, amount);
  } else if (what == "dp") {
    giveDomination(call.game, player, amount);
  } else {
    const int64_t item =
        call.game.rules["items"].has(what) ? Value(what).integer() : call.game.rules.itemNamed(what);
    if (item == 0) throw std::runtime_error("there is no item " + what);
    giveItems(player, item, amount);
  }
  return {};
}

Value become(CommandCall& call) {
  Player& player = call.player(1);
  const std::string kind = call.word(2).text();
  if (kind != "new" && kind != "rich") throw std::runtime_error("become new or rich");
  call.game.players.begin(player, kind == "rich" ? "test_player" : "new_player", call.game.now());
  return {};
}

Value push(CommandCall& call) {
  const Push news =
      Push::unchecked(call.word(2).text(), call.words.size() > 3 ? meant(call.words[3]) : Value::object());
  if (call.word(1).text() == "all")
    call.game.players.push(news);
  else
    call.player(1).push(call.word(4).text() == "batch" ? Push::batch({news}) : news);
  return {};
}

/// The remote port of the player's connection, which identifies it in the relay; 0 for "all".
int lineOf(const CommandCall& call) {
  if (call.word(1).text() == "all") return 0;
  const int port = call.game.portOf(call.player(1).id);
  if (port == 0) throw std::runtime_error(call.word(1).text() + " has no line");
  return port;
}

Value drop(CommandCall& call) {
  const int line = lineOf(call);
  Control& control = *call.game.part<Control*>();
  control.gameRelay.cut(line);
  control.webRelay.cut(line);
  return {};
}

Value setConditions(CommandCall& call) {
  NetworkConditions conditions;
  for (size_t i = 2; i < call.words.size(); ++i) {
    const std::string what = call.words[i].text();
    const int64_t number = call.word(i + 1).integer(-1);
    if (what == "split") {
      conditions.split = true;
    } else if (what == "stall") {
      conditions.stalled = true;
    } else if (what == "delay" && number >= 0) {
      conditions.delay = std::chrono::milliseconds(number);
      ++i;
    } else if (what == "stalls" && number >= 0 && call.word(i + 2).integer(-1) > number) {
      conditions.stall = std::chrono::milliseconds(number);
      conditions.stallEvery = std::chrono::milliseconds(call.word(i + 2).integer());
      i += 2;
    } else if (what == "bytes" && number > 0) {
      conditions.bytesPerSecond = number;
      ++i;
    } else if (what == "cut" && number >= 0) {
      conditions.cutAfter = number;
      ++i;
    } else if (what != "good") {
      throw std::runtime_error("not a network condition: " + what);
    }
  }
  const int line = lineOf(call);
  Control& control = *call.game.part<Control*>();
  return control.gameRelay.set(line, conditions) + control.webRelay.set(line, conditions);
}

Value answer(CommandCall& call) {
  static constexpr std::pair<const char*, InjectedFault::Kind> kFaults[] = {
      {"slow", InjectedFault::Kind::slow},       {"held", InjectedFault::Kind::held},
      {"silent", InjectedFault::Kind::silent},   {"refuse", InjectedFault::Kind::refuse},
      {"missing", InjectedFault::Kind::missing}, {"cut", InjectedFault::Kind::cut},
      {"trickle", InjectedFault::Kind::trickle}, {"garbage", InjectedFault::Kind::garbage}};
  if (call.word(1).text() == "well") {
    call.game.faults.clear();
    return {};
  }
  // A fault for a request that nobody sends would let a test pass.
  constexpr std::string_view kRequest = "game:";
  const std::string_view what = call.word(1).view();
  if (what.starts_with(kRequest) && !findRequest(what.substr(kRequest.size())))
    throw std::runtime_error(fmt::format("no such request: {}", what.substr(kRequest.size())));
  const std::string how = call.word(2).text();
  for (const auto& [name, fault] : kFaults)
    if (how == name) {
      const bool slow = fault == InjectedFault::Kind::slow;
      call.game.faults.add(call.words[1].text(),
                           {fault, std::chrono::milliseconds(slow ? call.word(3).integer(3000) : 0)},
                           call.word(slow ? 4 : 3).number(1));
      return {};
    }
  throw std::runtime_error("answer slow, held, silent, refuse, missing, cut, trickle or garbage");
}

Value passTime(CommandCall& call) {
  call.game.passTime(call.word(1).integer() * 1000);
  return call.game.now();
}

Value playTime(CommandCall& call) {
  call.game.playTime(std::llround(call.word(1).real() * 1000));
  return call.game.now();
}

Value sleep(CommandCall& call) {
  call.game.sleep(call.word(1).integer() * 1000);
  return {};
}

Value holdTime(CommandCall& call) {
  call.game.holdTime(call.word(1).view() != "off");
  return {};
}

Value makeAccount(CommandCall& call) {
  const std::string nick = call.word(1).text(), password = call.word(2).text();
  if (!account_rules::isNick(nick) || call.game.accounts.byNick(nick))
    throw std::runtime_error("the name is taken or not good");
  Account account;
  account.nick = nick;
  account.provider = "dravix";
  account.faction = call.word(3).integer(1);
  account = call.game.accounts.create(account);
  if (!password.empty())
    call.game.passwords.hash(md5(password), [&game = call.game, id = account.id](const std::string& hash) {
      auto made = game.accounts.byId(id);
      made->password = hash;
      game.accounts.save(*made);
    });
  return account.id;
}

Value makeToken(CommandCall& call) {
  const std::string token = call.word(2).text(secretHex(16));
  call.game.part<LoginState>().tokens[token] = accountOf(call, 1).id;
  return token;
}

Value closeServer(CommandCall& call) {
  auto& closed = call.game.part<LoginState>().closedServers;
  const std::string id = call.word(1).text();
  call.word(2).text() == "open" ? void(closed.erase(id)) : void(closed.insert(id));
  return {};
}

Value punishAccount(CommandCall& call) {
  const Account account = accountOf(call, 2);
  const std::string what = call.word(1).text();
  const int64_t minutes = call.word(3).integer(0);
  if (what == "moderator")
    makeModerator(call.game, account, minutes != 0);
  else if (!punish(call.game, account, what, minutes))
    throw std::runtime_error("ban, mute, nickchange or moderator");
  return {};
}

Value prepare(CommandCall& call) {
  return preparePlayer(call.game, call.word(1).text(), call.word(2).text("new"), call.word(3));
}

Value saveNow(CommandCall& call) {
  call.game.players.save();
  return {};
}

Value help(CommandCall&) {
  Value list = Value::object();
  for (const Feature* feature : features())
    for (const Command& command : feature->commands)
      list.set(fmt::format("{} {}", command.name, command.usage), command.about);
  return list;
}

constexpr Command kCommands[] = {
    {"account", makeAccount, "NICK [PASSWORD] [FACTION]",
     "makes an account; faction 0 waits for its player to choose"},
    {"answer", answer, "PART slow MS|held|silent|refuse|missing|cut|trickle|garbage [TIMES] | well",
     "the next answers whose name contains PART go wrong: game:REQUEST, message:NAME, account:METHOD, "
     "zone:greeting, zone:login, /path/of/file; only requests can be held, until all is well, and they "
     "can't be slow"},
    {"become", become, "PLAYER new|rich", "starts the player's record over, seen at the next login"},
    {"drop", drop, "PLAYER|all", "breaks the connection"},
    {"get", get, "PLAYER [KEY]", "the player's record"},
    {"give", give, "PLAYER solar|credits|xp|dp|ITEM [AMOUNT]", "takes with a negative amount"},
    {"help", help, "", "this list"},
    {"line", setConditions,
     "PLAYER|all good | [delay MS] [bytes EACH_SECOND] [stalls MS EVERY_MS] [split] [stall] [cut "
     "AFTER_BYTES]",
     "the conditions between client and server; all counts for later connections too, which share the bytes"},
    {"players", listPlayers, "", "who is in the game"},
    {"prepare", prepare, "NICK tutorial|new|rich|bare [JSON]",
     "makes a player with these changes to its record, and answers with its password"},
    {"punish", punishAccount, "ban|mute|nickchange|moderator NICK [MINUTES]",
     "what moderators do, and who is one (0 or 1)"},
    {"push", push, "PLAYER|all NAME [JSON] [batch]", "sends any message of the game"},
    {"hold", holdTime, "on|off", "stops the clock, so that only `run` and `time` move it"},
    {"run", playTime, "SECONDS", "plays so much time at once: scripted pilots and NPCs fly and fight"},
    {"save", saveNow, "", "stores everything now"},
    {"server", closeServer, "ID closed|open", "whether players of a game server may come in"},
    {"set", set, "PLAYER KEY JSON", "writes into the record; ship.KEY: into that of the active ship"},
    {"sleep", sleep, "SECONDS",
     "lets the computer sleep so long, from which all games come back as after a lost line"},
    {"time", passTime, "SECONDS", "lets time jump forward"},
    {"token", makeToken, "NICK [WORD]", "a word that lets this account in once"},
};

}  // namespace

const Feature control{.name = "control", .requests = {}, .commands = kCommands};

Value Control::perform(const std::vector<Value>& words) {
  if (words.empty()) return {};
  const std::string name = words[0].text();
  CommandCall call{game, words};
  for (const Feature* feature : features())
    for (const Command& command : feature->commands)
      if (name == command.name) return command.run(call);
  throw std::runtime_error("no such command: " + name + " (try help)");
}

}  // namespace quennary::server
