#pragma once

#include "display/motion.h"
#include "game/core/events.h"
#include "game/windows/popups/popup_base.h"

namespace quennary {

/// The short notice that slides down from the top edge, stays for five seconds and slides back, or
/// leaves at once when a window needs its place. It takes no touches. The player's NotificationController
/// sends the next one when this one is gone.
class NotificationPopup final : public PopupBase {
 public:
  explicit NotificationPopup(NotificationEvent notice);

 private:
  void initPopup() override;
  void closed() override;
  float wantedScale() const override;
  Tween slide(double place, double seconds);
  void leave(double seconds);

  NotificationEvent notice_;
  bool leaving_ = false;
  Scope moving_;
};

}  // namespace quennary
