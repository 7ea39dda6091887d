#pragma once

#include "game/windows/popups/popup_base.h"

namespace quennary {

/// A pop-up without a frame that has the screen to itself: a night sky covers the game, and space is not
/// drawn meanwhile.
class BackdropPopup : public PopupBase {
 protected:
  BackdropPopup();
  virtual DisplayObjectPtr customOverlayFactory() const;
  void opened() override;
  void closed() override;

 private:
  bool hidesWorld_ = false;
};

}  // namespace quennary
