#include "game/connection/smartfox_manager.h"

#include <algorithm>
#include <iterator>

#include "base/json.h"
#include "base/log.h"
#include "game/core/events.h"
#include "protocol/actions.h"

namespace quennary {
namespace {

constexpr double kLatestTime = 1e15;  // in milliseconds; far beyond any clock

/// The text of a value as requests carry it; the elements of a list are joined by commas.
std::string wireText(const Value& value) {
  if (!value.isList()) return value.text();
  std::string text;
  for (const Value& item : value.items()) {
    if (&item != &value.items().front()) text += ',';
    text += item.text();
  }
  return text;
}

bool comesAllTheTime(ServerMessage message) {
  constexpr ServerMessage kFrequent[] = {"onMoveShip",        "onChangeAngle", "onPing",
                                         "onSetTargetMissed", "onUnsetTarget", "onSetTarget"};
  return std::find(std::begin(kFrequent), std::end(kFrequent), message) != std::end(kFrequent);
}

}  // namespace

SmartfoxManager::SmartfoxManager(Clock& clock, Dispatcher& dispatcher, ConnectionHost& host,
                                 ConnectionSettings settings, OpenLine open)
    : settings(std::move(settings)),
      clock_(clock),
      host_(host),
      client_(clock, std::move(open)),
      listeners_(std::size(kServerMessages)) {
  client_.extensionResponse.connect(scope_, [this](std::string_view command, const Value& parameters) {
    onExtensionResponse(command, parameters);
  });
  // Pings are only answered once there is a player.
  dispatcher.addEventListener(scope_, BasePlayerEvent::REINIT, [this] {
    lastPing_ = steadyTime();
    awaitPing(kLongestSilence);
    if (!std::exchange(answersPings_, true))
      addExtensionListener(scope_, "onPing", [this](const Value& ping) { onPing(ping); });
  });
}

void SmartfoxManager::connect(const ByteStream::Address& address, std::string login, std::string password) {
  disconnect();
  login_ = std::move(login);
  password_ = std::move(password);
  if (!guarded("connection", [&] { client_.connect(address); }))
    host_.callErrorLog(
        fmt::format("error while connecting to > {}:{}={}", address.host, address.port, login_), "");
}

void SmartfoxManager::disconnect() {
  client_.disconnect();
  queue_.clear();  // the next login brings everything anew
  processed_.clear();
  lastSent_ = 0;  // another server may have another time
  clearPingTimeout();
}

void SmartfoxManager::login() {
  client_.login(login_, password_, settings.zone, Value::object({{"PartnerID", host_.installProvider()}}));
}

void SmartfoxManager::send(std::string_view command, const Value& parameters, int room) {
  client_.call(command, parameters, room);
}

Value SmartfoxManager::arrayToSFSObject(std::initializer_list<Value> values, bool sign) {
  Value parameters = Value::object();
  for (const Value& value : values) parameters.add(std::to_string(parameters.size()), wireText(value));
  if (sign) {
    // The server takes the same request of the same moment for a copy.
    lastSent_ = std::max(int64_t(getServerTime()), lastSent_ + 1);
    const std::string time = std::to_string(lastSent_);
    const std::string digest = signatureOf(settings.signing, time, parameters);
    parameters.add("sendtime", time);
    parameters.add("messagehash", digest);
  }
  return parameters;
}

void SmartfoxManager::setServertime(double time) {
  if (!(time >= 0 && time < kLatestTime)) return;  // no answer can be signed with it
  timeOffset_ = time - double(inMilliseconds(steadyTime()));
}

void SmartfoxManager::addExtensionListener(Scope& scope, ServerMessage message,
                                           std::function<void(const SFSExtensionEvent&)> handler) {
  listeners_[message.place()].connect(scope, std::move(handler));
}

void SmartfoxManager::setActionCallback(Scope& scope, std::function<void(const Value&)> callback) {
  action_ = std::make_shared<Callback<const Value&>>(scope, std::move(callback));
}

void SmartfoxManager::injectAction(const Value& action) const {
  if (const auto callback = action_) (*callback)(action);
}

void SmartfoxManager::onExtensionResponse(std::string_view command, const Value& parameters) {
  if (command == "onNewCombinedMessage") {
    for (const auto& [key, message] : parameters.entries())
      if (key != "cmd") queue_.push_back(message);
    return;
  }
  // A message may name itself, which overrides the command that it came under.
  const std::string_view own = parameters["cmd"].view();
  if (own.empty() && command == "onDoAction") return injectAction(parameters);
  raise(own.empty() ? command : own, parameters);
}

void SmartfoxManager::processQueue() {
  if (queue_.empty()) return;
  processed_.swap(queue_);  // keeps the memory of both
  // Listeners may leave the server, which ends the list.
  for (size_t i = 0; i < processed_.size(); ++i) {
    const Value message = processed_[i];
    const Value& content = message["message_content"];
    const bool named = message["message_type"] == Value("xml");
    const std::string_view name = content[named ? "cmd" : "0"].view();
    if (named && name == "onDoAction")
      injectAction(content);
    else
      raise(name, content);
  }
  processed_.clear();
}

void SmartfoxManager::raise(std::string_view name, const Value& parameters) {
  const auto message = ServerMessage::known(name);
  if (!message) return logDebug("connection", "the server sends {}, which nobody knows", name);
  if (client_.logging && !comesAllTheTime(*message))
    logInfo("SmartFoxReceiver", "ExtensionEvent::{}\n{}", name, writeJson(parameters, true));
  listeners_[message->place()]({*message, parameters});
}

void SmartfoxManager::onPing(const Value& ping) {
  if (std::exchange(tellsSilence_, false)) host_.hideWindow();
  lastPing_ = steadyTime();
  awaitPing(kLongestSilence);
  setServertime(ping["time"].real());
  send("pong", arrayToSFSObject({1}));
}

void SmartfoxManager::clearPingTimeout() {
  pingTimeout_.reset();
  tellsSilence_ = false;
}

void SmartfoxManager::awaitPing(Duration wait) {
  pingTimeout_.reset();
  clock_.after(pingTimeout_, wait, [this] {
    const Duration left = kLongestSilence - (steadyTime() - lastPing_);
    if (left > 0ms) return awaitPing(left);
    pingsStopped();
  });
}

void SmartfoxManager::pingsStopped() {
  if (!isConnected() || !isLoggedIn()) return;
  tellsSilence_ = true;
  host_.displayMessage("ping_timeout", "continue_button.text", [this] {
    tellsSilence_ = false;
    host_.hideWindow();
    host_.connectToSF();
  });
  host_.callErrorLog("ping timeout disconnect", "");
}

}  // namespace quennary
