#include "server/game/session.h"

#include <algorithm>

#include "base/failure.h"
#include "base/log.h"
#include "base/md5.h"
#include "base/random.h"
#include "protocol/actions.h"
#include "server/account/moderation.h"
#include "server/game/game.h"
#include "server/social/chat/chat.h"

namespace quennary::server {
namespace {

// The rate limit, in messages. A flying ship sends about ten messages a second.
constexpr double kEachSecond = 60, kAtOnce = 300;
constexpr double kLoginCost = 20;  // it takes as long as that many other requests
constexpr WireLimits kFromClients{64 << 10, 8, 2000};

// Idle time-outs in seconds. After a refused login the player needs time to read and retry.
constexpr int kToLogIn = 30, kAfterRefusal = 600, kInTheGame = 90;
constexpr int kMostAttempts = 10;

}  // namespace

Session::Session(Game& game, std::shared_ptr<Connection> connection)
    : game_(game),
      connection_(std::move(connection)),
      reader_(kFromClients),
      budget_(kAtOnce),
      mostSilent_(kToLogIn),
      pause_(game.io) {
  connection_->listen(this);
}

Session::~Session() { connection_->finish(); }

void Session::start() { connection_->more(); }

void Session::end(const std::string& why) {
  if (std::exchange(ended_, true)) return;
  logInfo("session", "{} from {}: {}", player_ ? player_->nick : "somebody", connection_->address(), why);
  pause_.cancel();
  logOut();
  sendOutput();
  connection_->finish();
  game_.disconnect(*this);
}

void Session::logOut() {
  Player* const player = std::exchange(player_, nullptr);
  if (!player) return;
  game_.leave(*player);
  if (!guarded("players", [&] { game_.players.store({&player, 1}); })) output_.clear();
}

void Session::send(const Push& push) {
  if (game_.faults.next("message:" + push.name())) return;
  output_ += push.bytes();
  game_.flushSoon();
}

void Session::sendOutput() { connection_->send(std::exchange(output_, {})); }

void Session::lost(const std::string& why) { end(why); }

void Session::second() {
  budget_ = std::min(budget_ + kEachSecond, kAtOnce);
  if (++silent_ > mostSilent_) end("silent for too long");
}

void Session::received(std::string_view bytes) {
  silent_ = 0;
  reader_.feed(bytes);
  work();
}

void Session::work() {
  const auto keep = shared_from_this();
  while (budget_ >= 1) {
    const auto message = reader_.next();
    if (!message) {
      if (!reader_.broken().empty()) return end("nonsense: " + reader_.broken());
      return connection_->more();
    }
    --budget_;
    guarded("request", [&] { handle(*message); });
    if (ended_) return;
  }
  // The budget is used up: nothing more is read until it is refilled.
  pause_.expires_after(std::chrono::milliseconds(200));
  pause_.async_wait([keep](boost::system::error_code error) {
    if (!error) keep->work();
  });
}

void Session::answer(int action, const Value& fields) { send(Push::system(action, fields)); }

void Session::handle(const Message& message) {
  const Value& fields = message.parameters;
  if (message.controller == kExtension) return call(fields);
  if (message.controller != kSystem) return;
  if (message.action == kHandshake) return greet(fields);
  if (message.action == kLogin) return logIn(fields);
  if (message.action == kDisconnect) return end("said goodbye");
  if (message.action == kLinePing) return answer(kLinePing, Value::object());
  if (!player_) return;
  switch (message.action) {
    case kLogout:
      answer(kLogout, Value::object({{"zn", game_.settings.zone}}));
      return logOut();
    case kJoinRoom:
      return game_.join(*player_, fields);
    case kCreateRoom:
      return game_.rooms.askToOpen(*player_, fields, game_.now());
    case kTalk:
      if (moderate(game_, *player_, fields["m"].view())) return;
      if (Player* const other = game_.rooms.say(*player_, fields, game_.now()))
        game_.announce(PrivateMessageSent{*player_, *other, fields["m"].view()});
      return;
    case kLeaveRoom:
      if (Room* room = game_.rooms.find(fields["r"].number()); room && !room->game)
        game_.rooms.leave(*player_, *room);
      return;
    default:
      logDebug("session", "{} asks for action {}", player_->nick, message.action);
  }
}

void Session::greet(const Value&) {
  if (game_.faults.next("zone:greeting")) return;
  token_ = secretHex(16);
  answer(kHandshake, Value::object({{"tk", token_}, {"ct", kPackFrom}, {"ms", kFromClients.mostBytes}}));
}

void Session::refuse(const Value& reasons) {
  mostSilent_ = kAfterRefusal;
  Value answer = reasons.clone();
  answer.set("success", false);
  answer.set("time", game_.now());
  answer.set("cmd", "onLogin");
  this->answer(kLogin, Value::object({{"ec", 3}, {"ep", Value::list()}}));
  send({"onLogin", answer});
}

void Session::logIn(const Value& login) {
  budget_ -= kLoginCost;
  if (player_ || token_.empty() || ++attempts_ > kMostAttempts) return end("logs in at the wrong time");
  if (const auto fault = game_.faults.next("zone:login")) {
    if (fault->kind == InjectedFault::Kind::silent) return;
    return refuse(Value::object({{"error", "out of order"}}));
  }
  const std::string name = login["un"].text();
  const auto account = game_.accounts.byNick(name);
  // The session's token is part of the digest, so an overheard login can't be replayed.
  const bool right = account && login["zn"] == Value(game_.settings.zone) && account->faction > 0 &&
                     sameSecret(md5(token_ + account->gameHash), login["pw"].view());
  if (!right) {
    logInfo("session", "refused a login as {}", name);
    return refuse(Value::object({{"error", "wrong login data"}}));
  }
  if (account->bannedUntil > game_.now())
    return refuse(Value::object({{"error", "banned"}, {"banned", account->bannedUntil}}));
  if (!game_.limits.admit(limits::kReturns, account->id, game_.now()) ||
      !game_.admitAddress(limits::kGameLogins, connection_->address()))
    return end("logs in too often");
  welcome(*account);
}

void Session::welcome(const Account& account) {
  // A second login to the same account replaces the first.
  if (const Player* there = game_.players.byId(account.id); there && there->disconnect) {
    const auto disconnect = there->disconnect;  // a copy, because running it clears the original
    disconnect();
  }
  Player* found = nullptr;
  if (!guarded("session", [&] { found = &game_.players.of(account, game_.now()); }))
    return refuse(Value::object({{"error", "broken record"}}));
  Player& player = *found;
  player_ = found;
  mostSilent_ = kInTheGame;
  attempts_ = 0;
  player.deliver = [this](const Push& push) { send(push); };
  player.disconnect = [this] {
    answer(kDisconnection, Value::object({{"dr", 1}}));
    end("was dismissed");
  };
  const std::string& address = connection_->address();
  player.origin = address == kThisMachine ? std::to_string(player.id) : address;
  game_.players.enter(player);
  answer(kLogin, Value::object({{"id", player.uid},
                                {"un", account.nick},
                                {"pi", account.moderator ? 2 : 0},
                                {"rs", 0},
                                {"zn", game_.settings.zone},
                                {"rl", game_.rooms.described(player)}}));
  logInfo("session", "{} has come from {}", account.nick, connection_->address());
  game_.enter(player);
}

void Session::call(const Value& request) {
  if (!player_) return;
  const std::string name = request["c"].text();
  const Value& values = request["p"];
  const bool isSigned = values.has("messagehash");
  if (isSigned)
    if (const char* problem = game_.signatures.verify(player_->id, name, values, game_.now())) {
      logWarning("session", "{} by {} is dropped: {}", name, player_->nick, problem);
      return;
    }
  if (const auto fault = game_.faults.next("game:" + name)) {
    if (fault->kind == InjectedFault::Kind::silent) return;
    if (fault->kind == InjectedFault::Kind::held)
      return game_.faults.hold([self = shared_from_this(), name, values, isSigned] {
        if (self->player_) self->game_.perform(*self->player_, name, values, isSigned);
      });
    if (const Request* const row = findRequest(name))
      Call{game_, *player_, values, row->answer}.replyRefusal();
    return;
  }
  game_.perform(*player_, name, values, isSigned);
}

}  // namespace quennary::server
