#include "game/station/factory/slots/collector.h"

#include <algorithm>

#include "display/engine.h"
#include "game/core/global.h"
#include "game/station/factory/slots/slot_view.h"
#include "game/station/frame/station_ui.h"

namespace quennary {

void Collector::collect(const Load& load) {
  loads_.push_back(load);
  Global::engine->motion.after(scope_, kSeconds + load.kind->shrinkSeconds, [this, load] { send(load); });
}

bool Collector::isCollecting(const SlotKind& kind, int slotId) const {
  return std::ranges::any_of(loads_,
                             [&](const Load& load) { return load.kind == &kind && load.slotId == slotId; });
}

int Collector::amountFor(std::string_view storage) const {
  int amount = 0;
  for (const Load& load : loads_)
    if (load.storage == storage) amount += load.amount;
  return amount;
}

void Collector::send(const Load& load) {
  const auto end = [this, load] {
    std::erase_if(loads_,
                  [&](const Load& one) { return one.kind == load.kind && one.slotId == load.slotId; });
  };
  sendRequest(scope_,
              {.send = [load] { (StationUI::current()->stationController.*load.kind->collect)(load.slotId); },
               .answer = load.kind->collected,
               .about = load.slotId,
               .done = [end](const Value&) { end(); },
               .failed = end});
}

}  // namespace quennary
