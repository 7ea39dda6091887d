#pragma once

#include <functional>
#include <string>

namespace quennary {

/// What the features may ask of the screen that covers the game while it starts or reconnects.
class LoadingScreen {
 public:
  virtual ~LoadingScreen() = default;

  /// Covers everything.
  virtual void display() = 0;
  /// Whether it still covers the game.
  virtual bool shown() const = 0;
  /// The line at the bottom. Dots behind it show that the game is alive; errors are red and stand still.
  /// The English text is also its key, so that it can be shown before the words have come.
  virtual void setStatus(const std::string& text, bool error = false) = 0;
  virtual void hideBar() = 0;
  /// A message with one button, in the place of any other message. Its English texts are their keys too.
  virtual void displayError(const std::string& title, const std::string& text, const std::string& button,
                            std::function<void()> pressed) = 0;
  virtual void hideError() = 0;
};

}  // namespace quennary
