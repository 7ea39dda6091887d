#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "base/clock.h"
#include "base/value.h"
#include "display/display_object.h"

namespace quennary {

class Engine;

/// The loading screen: the first thing a player sees, and what covers the game while it starts, reconnects or
/// goes into a station. It shows a picture, a line that tells what is going on, a bar with a tip of the day
/// and, where a mouse is used, a switch for the sound. It is there for the whole run; windows that explain
/// what went wrong stand on it.
class Transition : public Container {
 public:
  explicit Transition(Engine& engine);
  ~Transition() override;

  /// The line at the bottom. Errors are red.
  void setStatus(const std::string& text, bool error = false);
  void setDownloadStatus(const std::string& name, size_t loaded, size_t total);
  void updateDownloadStatus(size_t loaded, size_t total);

  // The bar. It goes on by whole steps, or by parts of the next one.
  void setBarSteps(double steps);
  void nextBarProgress(double steps = 1);
  void displayBar(const std::string& tip = {});
  void hideBar();

  void display();
  /// As display(), with the music of the loading screen.
  void reveal();
  /// Uncovers the game after this time.
  void dispose(Duration delay = 500ms);
  bool shown() const;

  /// A message with a button, in the place of any other one.
  void displayError(const std::string& title, const std::string& text, const std::string& button,
                    std::function<void()> pressed);
  void hideError();

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace quennary
