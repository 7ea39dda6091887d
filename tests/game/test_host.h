/*
 * Stands in for the screen in tests: the overrides write calls down as text or in plain fields,
 * and a test compares these with what it expects. TestHost gathers what the player would see in
 * one list, which take() hands out and empties, so a check finds just what came since the last
 * one. Text for the error log is kept apart from that list. SeenStates joins its calls into one
 * string in the order they come, so a single comparison covers both the calls and their order.
 */
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "game/connection/host.h"
#include "game/core/game_startup.h"

namespace quennary {

/// Writes down what the player would see.
class TestHost final : public ConnectionHost {
 public:
  void setStatus(const std::string& text, bool) override { seen.push_back(text); }
  void displayLoadingScreen() override {}
  void displayError(const std::string& title, const std::string& text, const std::string& button,
                    std::function<void()> pressed) override {
    seen.push_back("[" + title + "|" + text + "|" + button + "]");
    // Kept and not run, so that a test can press the button when it wants to. A later error
    // replaces it, while hideWindow() leaves it in place.
    press = std::move(pressed);
    open = true;
  }
  void hideWindow() override { open = false; }
  void displayLoginRefused() override { seen.push_back("login refused"); }
  std::string translated(std::string_view key) const override { return std::string(key); }
  // The division drops the rest: 119999 ms gives "1 min", and less than 60000 gives "0 min".
  std::string timeToCountDown(int64_t left) const override { return std::to_string(left / 60000) + " min"; }
  void callErrorLog(const std::string& error, const std::string& details) override {
    reported += error + " " + details + "\n";
  }
  std::string installProvider() const override { return "shop"; }
  void sessionRefused() override {}
  void setSessionId(int64_t id) override { session = id; }
  void setNews(const Value&) override { seen.push_back("news"); }
  void clearJoinedChannels() override {}
  void connectToSF() override { seen.push_back("connect again"); }

  std::vector<std::string> take() { return std::exchange(seen, {}); }
  std::vector<std::string> seen;
  std::string reported;
  std::function<void()> press;
  bool open = false;  ///< the window with the last error
  int64_t session = 0;
};

/// Writes down how states change on the screen.
struct SeenStates final : GameStartupView {
  void closeSession() override {}
  void dismissLoadingScreen(Duration delay) override {
    all += "uncover " + std::to_string(inMilliseconds(delay)) + ' ';
  }
  void showSpaceUI() override { all += "ui "; }
  void startShow() override { all += "show "; }
  void zoomIn() override { all += "zoom "; }
  void continueJump() override { all += "jump "; }
  void hideDeathStatistics() override { all += "alive "; }
  void checkLoginBonus() override { all += "bonus "; }
  std::string all;
};

}  // namespace quennary
