/*
 * Keeps pending calls in a heap and runs those that fall due while advance() moves the time on.
 * Time goes from one due moment to the next, so a call can ask for another that still falls within
 * the same advance.
 */
#include "base/clock.h"

#include <algorithm>

namespace quennary {

// The standard heap keeps the greatest in front, so comparing by "later" puts the earliest there.
// Calls due at the same moment keep the order in which they were asked for.
bool Clock::later(const Call& a, const Call& b) noexcept {
  return a.due != b.due ? a.due > b.due : a.order > b.order;
}

void Clock::add(Call call) {
  calls_.push_back(std::move(call));
  std::push_heap(calls_.begin(), calls_.end(), later);
}

void Clock::after(Scope& scope, Duration delay, std::function<void()> function) {
  add({now_ + std::max(delay, Duration(0)), ++order_, Duration(0),
       std::make_shared<Callback<>>(scope, std::move(function))});
}

void Clock::every(Scope& scope, Duration period, std::function<void()> function) {
  // A period of zero is the mark of a call that comes once, so a repeated one needs at least a
  // millisecond.
  period = std::max(period, Duration(1000));
  add({now_ + period, ++order_, period, std::make_shared<Callback<>>(scope, std::move(function))});
}

void Clock::advance(Duration passed) {
  const Duration end = now_ + passed;
  const uint64_t newest = order_;  // what these calls ask for with no delay waits for the next time
  std::vector<Call> postponed;
  while (!calls_.empty() && calls_.front().due <= end) {
    std::pop_heap(calls_.begin(), calls_.end(), later);
    Call call = std::move(calls_.back());
    calls_.pop_back();
    if (!call.callback->live()) continue;
    // Advancing by 16 ms from 0, a call at 5 ms that asks for another after 10 ms gets it at 15
    // ms, still in this loop. One asked for with no delay is held back, or it could renew itself
    // here without end.
    if (call.order > newest && call.due <= now_) {
      postponed.push_back(std::move(call));
      continue;
    }
    now_ = std::max(now_, call.due);
    if (call.period == Duration(0)) {
      call.callback->last();
      continue;
    }
    const CallbackPtr<> callback = call.callback;
    // Counted from the due moment: with a period of 10 ms, an advance of 35 ms from 0 calls at 10,
    // 20 and 30.
    call.due += call.period;
    add(std::move(call));
    (*callback)();
  }
  for (Call& call : postponed) add(std::move(call));
  now_ = end;
}

}  // namespace quennary
