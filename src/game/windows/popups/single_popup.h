#pragma once

#include "game/windows/popups/popup_manager.h"

namespace quennary {

/// Opens a pop-up unless one of its class is open already.
template <class Kind>
void openOnce() {
  if (!PopupManager::getPopupByClass<Kind>()) PopupManager::open<Kind>();
}

/// The row for such a pop-up.
template <class Kind>
PopupRow singlePopup(PopupsEnum id) {
  return {id, [](const Value&) { openOnce<Kind>(); }};
}

}  // namespace quennary
