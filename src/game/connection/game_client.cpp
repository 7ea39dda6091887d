#include "game/connection/game_client.h"

#include <limits>

#include "base/json.h"
#include "base/log.h"
#include "base/md5.h"
#include "protocol/actions.h"

namespace quennary {
namespace {

constexpr Duration kLongestGreeting = 15s;

class NetworkLine final : public ServerLine {
 public:
  NetworkLine(const ByteStream::Address& address, ByteStream::Handlers handlers)
      : stream_(address, std::move(handlers)) {}
  bool send(std::string_view bytes) override { return stream_.send(bytes); }
  void poll() override { stream_.poll(); }

 private:
  ByteStream stream_;
};

std::string lossReason(int code) {
  constexpr const char* kReasons[] = {"idle", "kick", "ban"};
  return code >= 0 && code < 3 ? kReasons[code] : "unknown";
}

}  // namespace

OpenLine GameClient::overNetwork() {
  return [](const ByteStream::Address& address, ByteStream::Handlers handlers) {
    return std::make_unique<NetworkLine>(address, std::move(handlers));
  };
}

GameClient::GameClient(Clock& clock, OpenLine open) : clock_(clock), open_(std::move(open)) {}

void GameClient::close() {
  ++attempt_;
  connected_ = false;
  userId_ = -1;
  rooms_.clear();
  waiting_.reset();
  reader_ = MessageReader();
  line_ = nullptr;
}

void GameClient::connect(const ByteStream::Address& address) {
  disconnect();
  compressFrom_ = std::numeric_limits<size_t>::max();
  clock_.after(waiting_, kLongestGreeting, [this] { lost("unknown", "the server doesn't answer"); });
  line_ = open_(address,
                {.opened =
                     [this] {
                       ask(kHandshake, Value::object({{"api", "1.0.0"}, {"cl", "Quennary"}, {"bin", true}}));
                     },
                 .received = [this](std::string_view bytes) { received(bytes); },
                 .closed = [this](const std::string& why) { lost("unknown", why); }});
}

void GameClient::disconnect() {
  if (connected_) ask(kDisconnect, Value::object());
  close();
}

void GameClient::poll() {
  if (line_) line_->poll();
}

void GameClient::ask(int action, const Value& parameters) {
  const int controller = action == kCall ? kExtension : kSystem;
  if (!line_ || !line_->send(encodeMessage({controller, action, parameters}, compressFrom_)))
    logDebug("connection", "nobody to tell {}", action);
}

void GameClient::received(std::string_view bytes) {
  const uint32_t attempt = attempt_;
  reader_.feed(bytes);
  while (auto message = reader_.next()) {
    handle(*message);
    if (attempt != attempt_) return;  // a listener has left this server
  }
  if (!reader_.broken().empty()) lost("unknown", "the server sends nonsense: " + reader_.broken());
}

void GameClient::lost(const std::string& why, const std::string& detail) {
  const bool was = connected_;
  close();
  logWarning("connection", "{}: {}", was ? "lost" : "failed", detail);
  if (was)
    connectionLost(why);
  else
    connection(false, detail);
}

void GameClient::handle(const Message& message) {
  const Value& fields = message.parameters;
  if (message.controller == kExtension) return extensionResponse(fields["c"].view(), fields["p"]);
  // The greeting holds the nonce that the password is hashed with.
  if (logging && message.action != kHandshake)
    logInfo("SmartFoxReceiver", "Event::{} {}", message.action, writeJson(fields));
  switch (message.action) {
    case kHandshake:
      return welcomed(fields);
    case kLogin:
      return loggedIn(fields);
    case kJoinRoom:
      return joined(fields);
    case kCreateRoom:
      if (fields.has("ec")) return roomCreationError(fields["ep"].at(0).text());
      return roomAdd(remember(fields["r"]));
    case kTalk:
      return talked(fields);
    case kUserEntersRoom:
      if (const auto room = known(fields["r"].number())) {
        const UserPtr user = met(fields["u"]);
        if (!room->user(user->id)) room->users.push_back(user);
        room->userCount = int(room->users.size());
        userEnterRoom(room, *user);
      }
      return;
    case kUserCount:
      if (const auto room = known(fields["r"].number())) room->userCount = fields["uc"].number();
      return;
    case kUserGone:
      for (const auto& room : std::vector(rooms_)) userLeft(room, fields["u"].number(-1));
      return;
    case kUserLeavesRoom:
      if (const auto room = known(fields["r"].number())) userLeft(room, fields["u"].number(-1));
      return;
    case kRoomGone:
      std::erase_if(rooms_, [&](const auto& room) { return room->id == fields["r"].number(-1); });
      return;
    case kDisconnection: {
      const std::string why = lossReason(fields["dr"].number(-1));
      return lost(why, "the server has ended it: " + why);
    }
    default:
      return;
  }
}

void GameClient::welcomed(const Value& reply) {
  if (reply.has("ec")) return lost("unknown", "the server refuses this version");
  waiting_.reset();
  token_ = reply["tk"].text();
  if (const int64_t size = reply["ct"].integer(); size > 0) compressFrom_ = size_t(size);
  connected_ = true;
  connection(true, {});
}

void GameClient::login(const std::string& name, const std::string& password, const std::string& zone,
                       const Value& parameters) {
  ask(kLogin, Value::object({{"zn", zone}, {"un", name}, {"pw", md5(token_ + password)}, {"p", parameters}}));
}

void GameClient::loggedIn(const Value& reply) {
  if (reply.has("ec")) return logInfo("connection", "the zone refuses the login: {}", reply["ec"].text());
  userId_ = reply["id"].number(-1);
  rooms_.clear();
  users_.clear();
  reply["rl"].each([this](const Value& room) { remember(room); });
}

void GameClient::call(std::string_view command, const Value& parameters, int room) {
  ask(kCall, Value::object({{"c", command}, {"r", room}, {"p", parameters}}));
}

void GameClient::joinRoom(const std::string& name) {
  ask(kJoinRoom, Value::object({{"n", name}, {"rl", -1}, {"sp", false}}));
}

void GameClient::createRoom(const std::string& name, int mostUsers) {
  ask(kCreateRoom, Value::object({{"n", name},
                                  {"p", ""},
                                  {"g", "default"},
                                  {"ig", false},
                                  {"mu", mostUsers},
                                  {"ms", 0},
                                  {"aj", false},
                                  {"rl", -1}}));
}

void GameClient::leaveRoom(int room) { ask(kLeaveRoom, Value::object({{"r", room}})); }

void GameClient::sendPublicMessage(const std::string& text, int room) {
  ask(kTalk, Value::object({{"t", int(kPublicTalk)}, {"r", room}, {"u", userId_}, {"m", text}}));
}

void GameClient::sendPrivateMessage(const std::string& text, int user) {
  ask(kTalk, Value::object({{"t", int(kPrivateTalk)}, {"u", userId_}, {"m", text}, {"rc", user}}));
}

void GameClient::joined(const Value& reply) {
  if (reply.has("ec")) return roomJoinError(reply["ep"].at(0).text());
  const auto room = remember(reply["r"]);
  room->joined = true;
  room->users.clear();
  reply["ul"].each([&](const Value& user) { room->users.push_back(met(user)); });
  room->userCount = int(room->users.size());
  roomJoin(room);
}

void GameClient::talked(const Value& talk) {
  const auto room = known(talk["r"].number(-1));
  const int id = talk["u"].number(-1);
  // Whoever shares any room with the sender knows the name.
  const UserPtr known = talk["sd"].size() > 1 ? met(talk["sd"]) : user(id);
  const User sender = known ? *known : User{.id = id};
  const std::string text = talk["m"].text();
  switch (talk["t"].number()) {
    case kPublicTalk:
      return publicMessage(room, sender, text);
    case kPrivateTalk:
      return privateMessage(sender, text);
    case kModeratorTalk:
      return moderatorMessage(sender, text);
    case kAdministratorTalk:
      return adminMessage(sender, text);
    default:
      return;
  }
}

void GameClient::userLeft(const std::shared_ptr<Room>& room, int id) {
  const UserPtr user = room->user(id);
  if (!user) return;
  std::erase(room->users, user);
  room->userCount = int(room->users.size());
  if (id == userId_) {
    room->joined = false;
    room->users.clear();
  }
  userExitRoom(room, *user);
}

UserPtr GameClient::met(const Value& description) {
  const int id = description.at(0).number(-1);
  UserPtr user = this->user(id);
  if (!user) users_[id] = user = std::make_shared<User>();
  *user = {id, description.at(1).text()};
  return user;
}

UserPtr GameClient::user(int id) const {
  const auto found = users_.find(id);
  return found == users_.end() ? nullptr : found->second.lock();
}

std::shared_ptr<Room> GameClient::known(int id) const {
  for (const auto& room : rooms_)
    if (room->id == id) return room;
  return nullptr;
}

std::shared_ptr<Room> GameClient::remember(const Value& description) {
  std::shared_ptr<Room> room = known(description.at(0).number(-1));
  if (!room) room = rooms_.emplace_back(std::make_shared<Room>());
  room->id = description.at(0).number(-1);
  room->name = description.at(1).text();
  room->game = description.at(3).flag();
  room->userCount = description.at(6).number();
  room->mostUsers = description.at(7).number();
  return room;
}

RoomPtr GameClient::room(int id) const { return known(id); }

RoomPtr GameClient::room(std::string_view name) const {
  for (const auto& room : rooms_)
    if (room->name == name) return room;
  return nullptr;
}

}  // namespace quennary
