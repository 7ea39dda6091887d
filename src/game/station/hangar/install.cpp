#include "game/core/features.h"
#include "game/station/hangar/hangar_screen.h"

namespace quennary {

void installHangar(Features& features) {
  features.add(stationScreen<HangarScreenUI>(ScreenId::HANGAR));
  features.add(stationSample("hangar.ships", ScreenId::HANGAR));
  // TODO(station/hangar): the info pages.
}

}  // namespace quennary
