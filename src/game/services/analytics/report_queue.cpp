#include "game/services/analytics/report_queue.h"

#include "display/engine.h"
#include "game/core/global.h"

namespace quennary {

void ReportQueue::send(HttpRequest request) {
  if (!Global::engine || waiting_.size() >= kMostWaiting) return;
  request.timeout = 30s;  // nobody waits for it, and a report that is given up on is lost
  request.mostBytes = 64 << 10;
  waiting_.push_back(std::move(request));
  sendNext();
}

void ReportQueue::sendNext() {
  if (open_ || waiting_.empty()) return;
  open_ = true;
  HttpRequest request = std::move(waiting_.front());
  waiting_.pop_front();
  Global::engine->http.send(scope_, std::move(request), [this](const HttpReply&) {
    open_ = false;
    sendNext();
  });
}

void ReportQueue::clear() {
  scope_.reset();
  waiting_.clear();
  open_ = false;
}

}  // namespace quennary
