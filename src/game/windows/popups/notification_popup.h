#pragma once

#include "display/motion.h"
#include "game/core/events.h"
#include "game/windows/popups/popup_base.h"

namespace quennary {

/// The short notice that slides down from the top edge, over whatever is open, and back after five seconds.
/// It waits only for the loading screen, and takes no touches. The player's NotificationController sends the
/// next one when this one is gone.
class NotificationPopup final : public PopupBase {
 public:
  explicit NotificationPopup(NotificationEvent notice);

 private:
  void initPopup() override;
  void closed() override;
  float wantedScale() const override;
  Tween slide(double place, double seconds);
  void come();
  void leave(double seconds);

  NotificationEvent notice_;
  Scope waiting_, watching_, moving_;
};

}  // namespace quennary
