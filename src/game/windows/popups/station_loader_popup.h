#pragma once

#include "game/windows/popups/popup_base.h"

namespace quennary {

/// Covers the screen while the ship enters or leaves a station. On leaving it closes itself after three
/// seconds, or once the sector can be seen. On entering its opener hides it once the station is built; that
/// must not wait for this pop-up, which the end of the login may have closed.
class StationLoaderPopup final : public PopupBase {
 public:
  explicit StationLoaderPopup(bool enter);

 private:
  void initPopup() override;
  void hideInSpace();

  const bool enter_;
};

}  // namespace quennary
