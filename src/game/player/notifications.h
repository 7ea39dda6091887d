#pragma once

#include <deque>
#include <string>

#include "base/clock.h"
#include "base/value.h"

namespace quennary {

/// Short notices at the top of the screen, one after the other in the order in which they came. Most are made
/// here, from what happens in the client; any feature may add its own. What shows them listens to
/// NotificationEvent, and the next one comes when it lets go of the last, however that was closed.
class NotificationController {
 public:
  explicit NotificationController(Clock& clock) : clock_(clock) { listen(); }

  void show(std::string text, bool blue = false);

 private:
  struct Notification {
    std::string text;
    bool blue;
  };
  void listen();
  void popMessage();
  void nextMessage();

  Clock& clock_;
  std::deque<Notification> queue_;  // the first one is on the screen
  Scope scope_;
};

}  // namespace quennary
