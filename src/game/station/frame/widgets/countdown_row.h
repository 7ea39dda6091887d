#pragma once

#include "base/signal.h"
#include "controls/layout_group.h"
#include "game/player/processes.h"

namespace quennary {

class Button;
class ProgressBar;

/// The time of a process as it is seen: when a speed-up has moved the end, it glides there.
struct GlidingTime {
  double end = 0;
  int64_t secondsLeft = -1;

  /// Is as good as there after one second. True if there is a new text().
  bool advance(const TimedProcess& process, double seconds);
  std::string text() const;
};

/// A timed process at work: a title, the time left, a bar, and the button "speedup" with its price. It
/// follows the process's record by itself and glides ahead when a speed-up has moved the end. A process
/// without a price has no button.
class CountdownRow : public LayoutGroup {
 public:
  /// `stacked` puts the button below the bar, for narrow tiles; else it stands at the right.
  explicit CountdownRow(float width, bool stacked = false);

  void show(const TimedProcess& process, std::string_view title = {});
  /// How long it takes to glide to a new end; one second unless told otherwise.
  void setGlideSeconds(double seconds) { glideSeconds_ = seconds; }
  /// For the owner to confirm and send the speed-up, and to keep the button off meanwhile.
  const std::shared_ptr<Button>& speedUpButton() const { return button_; }
  Signal<> finished;  ///< the time of a process that was shown running is up

  /// The key for what the next speed-up brings: "50_", "75_" or "100_" and the stem. Empty after the last.
  static std::string speedUpKey(const TimedProcess& process,
                                std::string_view stem = "speedup_time_reduction.name");

 private:
  void update(double seconds);

  TimedProcess process_;
  GlidingTime shown_;
  double glideSeconds_ = 1;
  bool running_ = false;
  std::shared_ptr<TextField> title_, time_;
  std::shared_ptr<ProgressBar> bar_;
  std::shared_ptr<Button> button_;
  Scope scope_;
};

}  // namespace quennary
