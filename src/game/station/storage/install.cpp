/*
 * Registers the storage and lock-box screens under their ids, each with a sample.
 */
#include "game/core/features.h"
#include "game/station/storage/lock_box_screen.h"
#include "game/station/storage/storage_screen.h"

namespace quennary {

void installStorage(Features& features) {
  features.add(stationScreen<StorageScreenUI>(ScreenId::STORAGE));
  features.add(stationScreen<LockBoxOverViewUI>(ScreenId::LOCK_BOX));
  features.add(stationSample("storage.items", ScreenId::STORAGE));
  // shopData is emptied so that no box chosen earlier decides where the sample begins.
  features.add(stationSample("storage.lock-box", ScreenId::LOCK_BOX,
                             [](ScreenOptions& options, StationData&) { options.shopData = {}; }));
}

}  // namespace quennary
