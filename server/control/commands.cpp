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
#include "server/players/wallet.h"

namespace quennary::server {
namespace {

using Words = std::vector<Value>;

const Value& at(const Words& words, size_t place) {
  return place < words.size() ? words[place] : Value::none;
}

Player& playerOf(const Control& control, const Value& nick) {
  return CommandCall{control.game, {nick}}.player(0);
}

Account accountOf(const Control& control, const Value& nick) {
  const auto account = nick.text() == "me" ? control.game.accounts.byId(playerOf(control, nick).id)
                                           : control.game.accounts.byNick(nick.text());
  if (!account) throw std::runtime_error("there is no account " + nick.text());
  return *account;
}

Value listPlayers(Control& control, const Words&) {
  Value list = Value::list();
  for (const Player* player : control.game.players.present())
    list.push(Value::object({{"nick", player->nick},
                             {"uid", player->uid},
                             {"faction", (*player)["faction"]},
                             {"docked", player->docked()},
                             {"sector", (*player)["room"]}}));
  return list;
}

Value get(Control& control, const Words& words) {
  const Player& player = playerOf(control, at(words, 1));
  return words.size() > 2 ? player[words[2].text()] : player.record();
}

/// Parses a word as JSON; one that isn't stays text.
Value meant(const Value& word) {
  if (!word.isText()) return word;
  return parseJson(word.view()).value_or(word);
}

Value set(Control& control, const Words& words) {
  changeRecord(playerOf(control, at(words, 1)), Value::object({{at(words, 2).text(), meant(at(words, 3))}}));
  return {};
}

Value give(Control& control, const Words& words) {
  Player& player = playerOf(control, at(words, 1));
  const std::string what = at(words, 2).text();
  const int64_t amount = std::clamp<int64_t>(at(words, 3).integer(1), INT32_MIN, INT32_MAX);
  if (what == "solar") return giveMoney(player, Currency::solar, amount), Value();
  if (what == "credits") return giveMoney(player, Currency::credits, amount), Value();
  if (what == "xp") return giveExperience(control.game, player, amount), Value();
  if (what == "dp") return giveDomination(control.game, player, amount), Value();
  const int64_t item =
      control.game.rules["items"].has(what) ? Value(what).integer() : control.game.rules.itemNamed(what);
  if (item == 0) throw std::runtime_error("there is no item " + what);
  giveItems(player, item, amount);
  return {};
}

Value become(Control& control, const Words& words) {
  Player& player = playerOf(control, at(words, 1));
  const std::string kind = at(words, 2).text();
  if (kind != "new" && kind != "rich") throw std::runtime_error("become new or rich");
  control.game.players.begin(player, kind == "rich" ? "test_player" : "new_player", control.game.now());
  return {};
}

Value push(Control& control, const Words& words) {
  const Push news =
      Push::unchecked(at(words, 2).text(), words.size() > 3 ? meant(words[3]) : Value::object());
  if (at(words, 1).text() == "all")
    for (const Player* player : control.game.players.present()) player->push(news);
  else
    playerOf(control, at(words, 1)).push(at(words, 4).text() == "batch" ? Push::batch({news}) : news);
  return {};
}

/// The remote port of the player's connection, which identifies it in the relay; 0 for "all".
int lineOf(const Control& control, const Value& nick) {
  if (nick.text() == "all") return 0;
  const int port = control.game.portOf(playerOf(control, nick).id);
  if (port == 0) throw std::runtime_error(nick.text() + " has no line");
  return port;
}

Value drop(Control& control, const Words& words) {
  const int line = lineOf(control, at(words, 1));
  control.gameRelay.cut(line);
  control.webRelay.cut(line);
  return {};
}

Value setConditions(Control& control, const Words& words) {
  NetworkConditions conditions;
  for (size_t i = 2; i < words.size(); ++i) {
    const std::string what = words[i].text();
    const int64_t number = at(words, i + 1).integer(-1);
    if (what == "split") {
      conditions.split = true;
    } else if (what == "stall") {
      conditions.stalled = true;
    } else if (what == "delay" && number >= 0) {
      conditions.delay = std::chrono::milliseconds(number);
      ++i;
    } else if (what == "stalls" && number >= 0 && at(words, i + 2).integer(-1) > number) {
      conditions.stall = std::chrono::milliseconds(number);
      conditions.stallEvery = std::chrono::milliseconds(at(words, i + 2).integer());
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
  const int line = lineOf(control, at(words, 1));
  return control.gameRelay.set(line, conditions) + control.webRelay.set(line, conditions);
}

Value answer(Control& control, const Words& words) {
  static constexpr std::pair<const char*, InjectedFault::Kind> kFaults[] = {
      {"slow", InjectedFault::Kind::slow},       {"held", InjectedFault::Kind::held},
      {"silent", InjectedFault::Kind::silent},   {"refuse", InjectedFault::Kind::refuse},
      {"missing", InjectedFault::Kind::missing}, {"cut", InjectedFault::Kind::cut},
      {"trickle", InjectedFault::Kind::trickle}, {"garbage", InjectedFault::Kind::garbage}};
  if (at(words, 1).text() == "well") return control.game.faults.clear(), Value();
  // A fault for a request that nobody sends would let a test pass.
  constexpr std::string_view kRequest = "game:";
  const std::string_view what = at(words, 1).view();
  if (what.starts_with(kRequest) && !findRequest(what.substr(kRequest.size())))
    throw std::runtime_error(fmt::format("no such request: {}", what.substr(kRequest.size())));
  const std::string how = at(words, 2).text();
  for (const auto& [name, fault] : kFaults)
    if (how == name) {
      const bool slow = fault == InjectedFault::Kind::slow;
      control.game.faults.add(words[1].text(),
                              {fault, std::chrono::milliseconds(slow ? at(words, 3).integer(3000) : 0)},
                              at(words, slow ? 4 : 3).number(1));
      return {};
    }
  throw std::runtime_error("answer slow, held, silent, refuse, missing, cut, trickle or garbage");
}

Value passTime(Control& control, const Words& words) {
  control.game.passTime(at(words, 1).integer() * 1000);
  return control.game.now();
}

Value playTime(Control& control, const Words& words) {
  control.game.playTime(std::llround(at(words, 1).real() * 1000));
  return control.game.now();
}

Value holdTime(Control& control, const Words& words) {
  control.game.holdTime(at(words, 1).view() != "off");
  return {};
}

Value makeAccount(Control& control, const Words& words) {
  const std::string nick = at(words, 1).text(), password = at(words, 2).text();
  if (!account_rules::isNick(nick) || control.game.accounts.byNick(nick))
    throw std::runtime_error("the name is taken or not good");
  Account account;
  account.nick = nick;
  account.provider = "dravix";
  account.faction = at(words, 3).integer(1);
  account = control.game.accounts.create(account);
  if (!password.empty())
    control.game.passwords.hash(md5(password), [&control, id = account.id](const std::string& hash) {
      auto made = control.game.accounts.byId(id);
      made->password = hash;
      control.game.accounts.save(*made);
    });
  return account.id;
}

Value makeToken(Control& control, const Words& words) {
  const std::string token = at(words, 2).text(secretHex(16));
  control.game.part<LoginState>().tokens[token] = accountOf(control, at(words, 1)).id;
  return token;
}

Value closeServer(Control& control, const Words& words) {
  auto& closed = control.game.part<LoginState>().closedServers;
  const std::string id = at(words, 1).text();
  at(words, 2).text() == "open" ? void(closed.erase(id)) : void(closed.insert(id));
  return {};
}

Value punishAccount(Control& control, const Words& words) {
  const Account account = accountOf(control, at(words, 2));
  const std::string what = at(words, 1).text();
  const int64_t minutes = at(words, 3).integer(0);
  if (what == "moderator")
    makeModerator(control.game, account, minutes != 0);
  else if (!punish(control.game, account, what, minutes))
    throw std::runtime_error("ban, mute, nickchange or moderator");
  return {};
}

Value prepare(Control& control, const Words& words) {
  return preparePlayer(control.game, at(words, 1).text(), at(words, 2).text("new"), at(words, 3));
}

Value saveNow(Control& control, const Words&) {
  control.game.players.save();
  return {};
}

Value help(Control& control, const Words& words);

/// The commands that belong to no feature.
struct GeneralCommand {
  const char* name;
  Value (*run)(Control& control, const Words& words);
  const char* words;
  const char* about;
};
constexpr GeneralCommand kCommands[] = {
    {"account", makeAccount, "NICK [PASSWORD] [FACTION]",
     "makes an account; faction 0 waits for its player to choose"},
    {"answer", answer, "PART slow MS|held|silent|refuse|missing|cut|trickle|garbage [TIMES] | well",
     "the next answers whose name contains PART go wrong: game:REQUEST, message:NAME, account:METHOD, "
     "zone:greeting, zone:login, ping, /path/of/file; only requests can be held, until all is well, and they "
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
    {"time", passTime, "SECONDS", "lets time jump forward"},
    {"token", makeToken, "NICK [WORD]", "a word that lets this account in once"},
};

Value help(Control&, const Words&) {
  Value list = Value::object();
  for (const GeneralCommand& command : kCommands)
    list.set(std::string(command.name) + " " + command.words, command.about);
  for (const Feature* feature : features())
    for (const Command& command : feature->commands)
      list.set(fmt::format("{} {}", command.name, command.usage), command.about);
  return list;
}

}  // namespace

Value Control::perform(const std::vector<Value>& words) {
  if (words.empty()) return {};
  const std::string name = words[0].text();
  for (const GeneralCommand& command : kCommands)
    if (name == command.name) return command.run(*this, words);
  CommandCall call{game, words};
  for (const Feature* feature : features())
    for (const Command& command : feature->commands)
      if (name == command.name) return command.run(call);
  throw std::runtime_error("no such command: " + name + " (try help)");
}

}  // namespace quennary::server
