#pragma once

#include <deque>

#include "platform/http.h"

namespace quennary {

/// The reports on their way to one service. Each is a request of its own, and only one is open at a time:
/// they arrive in order, and a silent service never holds more than one of the game's connections. No answer
/// is read, nothing is tried twice, and what doesn't fit into the queue is dropped.
class ReportQueue {
 public:
  static constexpr size_t kMostWaiting = 200;

  void send(HttpRequest request);
  /// Forgets all that is open or waits.
  void clear();
  size_t size() const { return waiting_.size() + open_; }

 private:
  void sendNext();

  std::deque<HttpRequest> waiting_;
  bool open_ = false;
  Scope scope_;
};

/// The queues of the three services that are reached by plain HTTP.
struct Reports {
  static inline ReportQueue collector, eventApi, webAnalytics;
};

}  // namespace quennary
