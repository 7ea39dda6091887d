#include "server/game/session.h"

#include <algorithm>

#include "base/failure.h"
#include "base/log.h"
#include "base/md5.h"
#include "base/random.h"
#include "protocol/actions.h"
#include "server/game/game.h"

namespace quennary::server {
namespace {

// What a client may ask for: a flying ship sends about ten messages a second.
constexpr double kEachSecond = 60, kAtOnce = 300;
constexpr double kLoginShare = 20;  // it takes as long as that many other requests
constexpr WireLimits kFromClients{64 << 10, 8, 2000};

// Seconds of silence. After a refusal the player reads the message and tries again.
constexpr int kToLogIn = 30, kAfterRefusal = 600, kInTheGame = 90;
constexpr int kMostAttempts = 10;

}  // namespace

Session::Session(Game& game, std::shared_ptr<Line> line)
    : game_(game),
      line_(std::move(line)),
      reader_(kFromClients),
      share_(kAtOnce),
      mostSilent_(kToLogIn),
      pause_(game.io) {
  line_->listen(this);
}

Session::~Session() { line_->finish(); }

void Session::start() { line_->more(); }

void Session::end(const std::string& why) {
  if (std::exchange(ended_, true)) return;
  logInfo("session", "{} from {}: {}", player_ ? player_->nick : "somebody", line_->address(), why);
  pause_.cancel();
  if (Player* player = std::exchange(player_, nullptr)) game_.leave(*player);
  line_->finish();
  game_.disconnect(*this);
}

void Session::lost(const std::string& why) { end(why); }

void Session::second() {
  share_ = std::min(share_ + kEachSecond, kAtOnce);
  if (++silent_ > mostSilent_) end("silent for too long");
}

void Session::received(std::string_view bytes) {
  silent_ = 0;
  reader_.feed(bytes);
  work();
}

void Session::work() {
  const auto keep = shared_from_this();
  while (share_ >= 1) {
    const auto message = reader_.next();
    if (!message) {
      if (!reader_.broken().empty()) return end("nonsense: " + reader_.broken());
      return line_->more();
    }
    --share_;
    guarded("request", [&] { handle(*message); });
    if (ended_) return;
  }
  // Its share is used up: nothing more is read until there is a new one.
  pause_.expires_after(std::chrono::milliseconds(200));
  pause_.async_wait([keep](boost::system::error_code error) {
    if (!error) keep->work();
  });
}

void Session::answer(int action, const Value& fields) { line_->send(Push::system(action, fields).bytes()); }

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
      return game_.leave(*std::exchange(player_, nullptr));
    case kJoinRoom:
      return game_.join(*player_, fields);
    case kCreateRoom:
      return game_.rooms.askToOpen(*player_, fields);
    case kTalk:
      return game_.rooms.say(*player_, fields, game_.now());
    case kLeaveRoom:
      if (Room* room = game_.rooms.find(fields["r"].number()); room && !room->game)
        game_.rooms.leave(*player_, *room);
      return;
    default:
      logDebug("session", "{} asks for action {}", player_->nick, message.action);
  }
}

void Session::greet(const Value&) {
  if (game_.tricks.next("zone:greeting")) return;
  token_ = secretHex(16);
  answer(kHandshake, Value::object({{"tk", token_}, {"ct", kPackFrom}, {"ms", kFromClients.mostBytes}}));
}

void Session::refuse(const Value& reasons) {
  mostSilent_ = kAfterRefusal;
  Value answer = reasons;
  answer.set("success", false);
  answer.set("time", game_.now());
  answer.set("cmd", "onLogin");
  this->answer(kLogin, Value::object({{"ec", 3}, {"ep", Value::list()}}));
  line_->send(Push("onLogin", answer).bytes());
}

void Session::logIn(const Value& login) {
  share_ -= kLoginShare;
  if (player_ || token_.empty() || ++attempts_ > kMostAttempts) return end("logs in at the wrong time");
  if (const auto trick = game_.tricks.next("zone:login")) {
    if (trick->how == Trick::How::silent) return;
    return refuse(Value::object({{"error", "out of order"}}));
  }
  const std::string name = login["un"].text();
  const auto account = game_.accounts.byNick(name);
  // The token makes each login different, so one that was overheard is worth nothing.
  const bool right = account && login["zn"] == Value(game_.settings.zone) && account->faction > 0 &&
                     sameSecret(md5(token_ + account->gameHash), login["pw"].view());
  if (!right) {
    logInfo("session", "refused a login as {}", name);
    return refuse(Value::object({{"error", "wrong login data"}}));
  }
  if (account->bannedUntil > game_.now())
    return refuse(Value::object({{"error", "banned"}, {"banned", account->bannedUntil}}));
  welcome(*account);
}

void Session::welcome(const Account& account) {
  // One ship, one pilot: whoever comes last flies it.
  if (const Player* there = game_.players.byId(account.id); there && there->dismiss) {
    const auto dismiss = there->dismiss;  // it goes while it runs
    dismiss();
  }
  Player* found = nullptr;
  if (!guarded("session", [&] { found = &game_.players.of(account, game_.now()); }))
    return refuse(Value::object({{"error", "broken record"}}));
  Player& player = *found;
  player_ = found;
  mostSilent_ = kInTheGame;
  attempts_ = 0;
  player.hear = [this](const Push& push) { line_->send(push.bytes()); };
  player.dismiss = [this] {
    answer(kDisconnection, Value::object({{"dr", 1}}));
    end("was dismissed");
  };
  game_.players.enter(player);
  answer(kLogin, Value::object({{"id", player.uid},
                                {"un", account.nick},
                                {"pi", account.moderator ? 2 : 0},
                                {"rs", 0},
                                {"zn", game_.settings.zone},
                                {"rl", game_.rooms.described()}}));
  logInfo("session", "{} has come from {}", account.nick, line_->address());
  game_.enter(player);
}

void Session::call(const Value& request) {
  if (!player_) return;
  const std::string name = request["c"].text();
  const Value& values = request["p"];
  const bool isSigned = values.has("messagehash");
  if (isSigned)
    if (const char* doubt = game_.signatures.doubt(player_->id, name, values, game_.now())) {
      logWarning("session", "{} by {} is dropped: {}", name, player_->nick, doubt);
      return;
    }
  if (const auto trick = game_.tricks.next("game:" + name)) {
    if (trick->how == Trick::How::silent) return;
    if (trick->how == Trick::How::slow) {
      auto wait = std::make_shared<boost::asio::steady_timer>(game_.io, trick->delay);
      wait->async_wait([self = shared_from_this(), wait, name, values, isSigned](boost::system::error_code) {
        if (self->player_) self->game_.perform(*self->player_, name, values, isSigned);
      });
      return;
    }
    const Request* row = findRequest(name);
    if (row && !row->answer.empty()) player_->push({row->answer, Value::object({{"successful", 0}})});
    return;
  }
  game_.perform(*player_, name, values, isSigned);
}

}  // namespace quennary::server
