#pragma once

#include <string>
#include <string_view>

namespace quennary {

/// What the game is played on. The desktop program is the "web" build of the game; the start option
/// `--as android|iphone|ipad` lets it play as a phone or a tablet, touch controls included.
struct Device {
  enum class Kind { web, android, iphone, ipad };

  Kind kind = Kind::web;
  bool touch = false;                     ///< played with fingers, not with a mouse
  int screenWidth = 0, screenHeight = 0;  ///< of the display, in pixels
  double dotsPerInch = 96;
  std::string language = "en";  ///< two letters, of the system
  std::string system;           ///< "Linux 6.1", "Android 14", ...
  std::string maker, model;
  std::string id;         ///< made at the first start, kept in the saved files
  std::string installer;  ///< the referrer, if the system reports one: the site that linked to the game

  double inches() const;  ///< of the display, from corner to corner

  static const Device& current();
  /// Takes effect before the window opens: "web", "android", "iphone" or "ipad". False for any other word.
  static bool playAs(std::string_view kind);
  /// As if the display had so many pixels: small ones get lighter art. Takes effect before the window opens.
  static void playOnScreen(int width, int height);
};

/// Opens an http or https address in the player's browser, or the draft of a mail or message. False for any
/// other address.
bool openAddress(const std::string& address);
/// Keeps the screen from going dark while there is no input.
void keepAwake(bool awake);

/// In the browser only what the game itself put there; other text comes as typed text when the player pastes.
std::string clipboardText();
void setClipboardText(const std::string& text);

}  // namespace quennary
