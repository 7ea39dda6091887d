#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "base/clock.h"
#include "base/signal.h"
#include "game/connection/game_client.h"
#include "game/connection/host.h"
#include "protocol/server_messages.h"
#include "protocol/signature.h"

namespace quennary {

class Dispatcher;

/// A message of the game server. Handlers may as well take its parameters alone, as a `const Value&`.
struct SFSExtensionEvent {
  ServerMessage type;
  Value params;
  operator const Value&() const noexcept { return params; }
};

/// Whether the answer to a request grants it.
inline bool succeeded(const Value& reply) { return reply["successful"].integer() == 1; }
/// Whether a message says that something was refused. Most say nothing where all went well.
inline bool refuses(const Value& message) { return message["successful"].integer(1) != 1; }

/// What client and server have to agree on.
struct ConnectionSettings {
  std::string zone;
  SigningWords signing;
};

/// The game's side of the connection: it signs requests, turns what arrives into named events, keeps the
/// server's time and answers its pings. One lives for the whole run; reconnects use it again.
///
/// Plain messages are told at once, from poll(). The server also sends batches, which wait for
/// processQueue(): it belongs at the beginning of the frame's work on the world, so that the world changes
/// only there. Batches and their messages come in the order in which they were sent.
class SmartfoxManager {
 public:
  SmartfoxManager(Clock& clock, Dispatcher& dispatcher, ConnectionHost& host, ConnectionSettings settings,
                  OpenLine open = GameClient::overNetwork());

  ConnectionSettings settings;
  void connect(const ByteStream::Address& address, std::string login, std::string password);
  /// To the zone, with the data of connect().
  void login();
  /// Nothing that has already arrived is told any more.
  void disconnect();
  /// To the extension of that room, or of the zone without one.
  void send(std::string_view command, const Value& parameters, int room = -1);
  /// The values as texts under "0", "1" and so on, with time and digest unless it is for one of the few
  /// requests that go unsigned.
  Value arrayToSFSObject(std::initializer_list<Value> values, bool sign = true);
  /// The time that the last request was signed with. An answer may name its request by it, as "sendtime".
  int64_t lastSent() const { return lastSent_; }

  /// In milliseconds.
  double getServerTime() const { return double(inMilliseconds(steadyTime())) + timeOffset_; }
  /// What server time and silence are measured with. The game sets the real time here, because its own clock
  /// drops most of a long frame.
  std::function<Duration()> steadyTime = [this] { return clock_.now(); };
  void setServertime(double time);

  bool isConnected() const { return client_.connected(); }
  bool isLoggedIn() const { return uid_ >= 0; }
  /// The own id among the server's users; -1 until the first login.
  int uid() const { return uid_; }
  void setUid(int id) { uid_ = id; }
  /// Rooms, users and chat.
  GameClient& getSFS() { return client_; }

  void addExtensionListener(Scope& scope, ServerMessage message,
                            std::function<void(const SFSExtensionEvent&)> handler);
  /// Who carries out the actions of combat; there is one.
  void setActionCallback(Scope& scope, std::function<void(const Value& action)> callback);
  /// An action of the client's own making.
  void injectAction(const Value& action) const;

  void poll() { client_.poll(); }
  void processQueue();
  void clearPingTimeout();

  /// Writes every message to the log but those that come all the time.
  void logMessages(bool on) { client_.logging = on; }

 private:
  void onExtensionResponse(std::string_view command, const Value& parameters);
  void raise(std::string_view name, const Value& parameters);
  void onPing(const Value& ping);
  void awaitPing(Duration wait);
  void pingsStopped();

  Clock& clock_;
  ConnectionHost& host_;
  GameClient client_;
  std::string login_, password_;
  double timeOffset_ = 0;
  int64_t lastSent_ = 0;
  int uid_ = -1;
  std::vector<Signal<const SFSExtensionEvent&>> listeners_;  // by the message's place in its table
  CallbackPtr<const Value&> action_;
  std::vector<Value> queue_, processed_;
  Duration lastPing_{0};
  bool answersPings_ = false;
  bool tellsSilence_ = false;  ///< in a window, until the next ping
  Scope pingTimeout_;
  Scope scope_;
};

}  // namespace quennary
