#include "game/core/features.h"
#include "game/core/global.h"
#include "game/space/map/world_map.h"

namespace quennary {

void installMap(Features& features) {
  features.add(ConsoleValue{"map", [] {
                              return Value::object({{"open", Global::map && Global::map->isOpeningState()}});
                            }});
  features.add(Sample{"map.view", [] { Global::map->showFullMap(); }});
  features.add(Sample{"map.choice", [] { Global::map->showSelectMap([](const Sector&) {}); }});
}

}  // namespace quennary
