#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "base/value.h"

namespace quennary {

/// What the connection shows, and what it needs to know of the game around it.
class ConnectionHost {
 public:
  virtual ~ConnectionHost() = default;

  /// The line of the loading screen that tells what is going on.
  virtual void setStatus(const std::string& text, bool error = false) = 0;
  /// The loading screen, without its bar.
  virtual void displayLoadingScreen() = 0;
  /// The account's window with a message; it takes the place of any other. The texts are ready to be read.
  virtual void displayError(const std::string& title, const std::string& text, const std::string& button,
                            std::function<void()> pressed) = 0;
  virtual void hideWindow() = 0;
  /// Says that the game server has refused the account, and how its player can go on.
  virtual void displayLoginRefused() = 0;
  virtual std::string translated(std::string_view key) const = 0;
  virtual std::string timeToCountDown(int64_t milliseconds) const = 0;
  /// Reports to the error log. Never with a password or its digest.
  virtual void callErrorLog(const std::string& error, const std::string& details) = 0;

  virtual std::string installProvider() const = 0;
  /// The server has banned the account: the session is over.
  virtual void sessionRefused() = 0;
  virtual void setSessionId(int64_t id) = 0;
  virtual void setNews(const Value& news) = 0;
  virtual void clearJoinedChannels() = 0;
  /// Starts the whole way to the game server again.
  virtual void connectToSF() = 0;

  /// displayError() with the texts of a message whose keys begin alike.
  void displayMessage(const std::string& stem, std::string_view button, std::function<void()> pressed) {
    displayError(translated(stem + ".title"), translated(stem + ".text"), translated(button),
                 std::move(pressed));
  }
};

}  // namespace quennary
