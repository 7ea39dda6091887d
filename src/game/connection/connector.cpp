#include "game/connection/connector.h"

#include "game/connection/requests.h"

namespace quennary {
namespace {

constexpr Duration kLongestLogin = 20s;

}  // namespace

Connector::Connector(Clock& clock, SmartfoxManager& server, SFSExtensionSender& sender, ConnectionHost& host)
    : clock_(clock), server_(server), sender_(sender), host_(host) {
  server.getSFS().connection.connect(
      scope_, [this](bool success, const std::string& error) { onConnection(success, error); });
  server.getSFS().connectionLost.connect(scope_,
                                         [this](const std::string& reason) { onConnectionLost(reason); });
  server.addExtensionListener(scope_, "onLogin", [this](const Value& reply) { onLogin(reply); });
  server.addExtensionListener(scope_, "onServiceAction", [this](const Value& action) {
    if (action["type"].view() == "ban") banned(action["amount"].real() * 60'000);
  });
}

void Connector::connect(const Value& account) {
  if (!account["smartfox_host"].isNone()) account_ = account;
  loginTimeout_.reset();
  const ByteStream::Address address{account_["smartfox_host"].text(), account_["smartfox_port"].number(),
                                    account_["web_port"].number(), account_["smartfox_secure"].flag()};
  server_.connect(address, account_["gamenick"].text(), account_["hash"].text());
  host_.setStatus("Connecting to server");
}

void Connector::onConnection(bool success, const std::string& error) {
  if (!success) {
    isDisconnected_ = true;
    return failed(error);
  }
  isDisconnected_ = false;
  host_.setStatus("Authentication");
  server_.login();
  host_.hideWindow();
  loginTimeout_.reset();
  clock_.after(loginTimeout_, kLongestLogin, [this] {
    disconnect();
    host_.setStatus("Login server not responding, please wait");
    askToRetry();
  });
}

void Connector::onConnectionLost(const std::string& reason) {
  isDisconnected_ = true;
  const bool playing = loginTimeout_.empty();
  loginTimeout_.reset();
  if (reason == "unknown" && playing) return;  // UIConnectionLost shows its own dialog
  host_.clearJoinedChannels();
  failed(reason);
}

void Connector::onLogin(const Value& reply) {
  loginTimeout_.reset();
  if (reply["success"].flag()) {
    host_.hideWindow();
    server_.setServertime(reply["time"].real());
    host_.setSessionId(reply["session_id"].integer());
    if (reply["newspaper"]["size"].integer() > 0) host_.setNews(reply["newspaper"]);
    sender_.getDeltaId();
    server_.setUid(reply["uid"].number());
    status({ConnectionStatusEvent::LOGIN_OK, reply});
  } else if (reply["error"].view() == "banned") {
    banned(reply["banned"].real() - reply["time"].real());
  } else {
    disconnect();  // its end would interrupt the player, who logs in anew meanwhile
    host_.setStatus("Authentication failed ", true);
    report("Player could not login", "error");
    host_.displayLoginRefused();
  }
}

void Connector::banned(double milliseconds) {
  disconnect();
  isDisconnected_ = true;
  host_.sessionRefused();
  host_.displayError(host_.translated("youarebanned.text"),
                     host_.translated("timeleft.text") + " " + host_.timeToCountDown(int64_t(milliseconds)),
                     host_.translated("retry_button.text"), reportFailure());
}

void Connector::report(const std::string& error, const std::string& details) {
  host_.callErrorLog(
      error, details + " data: " + account_["smartfox_host"].text() + "//" + account_["gamenick"].text());
}

void Connector::failed(const std::string& details) {
  host_.setStatus("Could not connect to server", true);
  report("Could not connect to server", details);
  host_.displayLoadingScreen();
  askToRetry();
}

void Connector::askToRetry() { host_.displayMessage("connect_error", "retry_button.text", reportFailure()); }

std::function<void()> Connector::reportFailure() {
  return [this] { status({ConnectionStatusEvent::CONNECT_FAILED, Value::object()}); };
}

}  // namespace quennary
