#include "game/station/factory/slots/collector.h"

#include <algorithm>

#include "display/engine.h"
#include "game/core/global.h"
#include "game/station/factory/slots/slot_view.h"
#include "game/station/frame/station_ui.h"

namespace quennary {

void Collector::collect(const SlotKind& kind, int slotId) {
  waiting_.emplace_back(&kind, slotId);
  Global::engine->motion.after(scope_, kSeconds + kind.shrinkSeconds, [this] {
    if (++due_ == 1) send();
  });
}

bool Collector::isCollecting(const SlotKind& kind, int slotId) const {
  return std::ranges::find(waiting_, std::pair(&kind, slotId)) != waiting_.end();
}

void Collector::send() {
  StationUI* const station = StationUI::current();
  if (!station) return;
  const auto job = waiting_.front();
  // It is free, but a refusal or silence is told like that of any purchase.
  pay(scope_, {.price = Price::solar(0),
               .send = [=] { (station->stationController.*job.first->collect)(job.second); },
               .answer = job.first->collected,
               .done = [this](const Value&) { next(); },
               .failed = [this] { next(); }});
}

void Collector::next() {
  waiting_.pop_front();
  if (--due_ > 0) send();
}

}  // namespace quennary
