#pragma once

#include "base/clock.h"
#include "display/motion.h"
#include "game/core/events.h"
#include "game/windows/popups/popup_base.h"

namespace quennary {

/// The short notice that slides down from the top edge, stays for five seconds and slides back. While
/// anything that the player has opened needs its place, or the loading screen covers the game, it waits above
/// the edge, and then it shows for its whole time, unless it has been read before. It takes no touches. The
/// player's NotificationController sends the next one when this one is gone.
class NotificationPopup final : public PopupBase {
 public:
  explicit NotificationPopup(NotificationEvent notice);

 private:
  void initPopup() override;
  void closed() override;
  float wantedScale() const override;
  Tween slide(double place, double seconds);
  bool hasRoom() const;
  void comeOrGiveWay();
  void leave(double seconds);

  NotificationEvent notice_;
  bool shows_ = false;
  Duration shownSince_{0};
  Duration seen_{0};  ///< in all, before something covered it
  Scope watching_, staying_, moving_;
};

}  // namespace quennary
