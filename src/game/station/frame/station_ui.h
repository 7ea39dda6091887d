#pragma once

#include <memory>
#include <vector>

#include "controls/navigator.h"

namespace quennary {

class SoundedButton;
class StationBg;
class StationHUD;

/// All that a docked player sees, over the whole screen: one of the station's screens, the bar above it, and
/// the button that leads back from screen to screen and at last into space. That button is there at once, the
/// rest as soon as its pictures have come; they go with the station.
///
/// Screens ask for others by the notice "screen_event": `screen` names the next one, `back` leaves this one.
class StationUI : public LayoutGroup {
 public:
  StationUI();
  ~StationUI() override;

 private:
  void addWayOut();
  void nameWayOut();
  void open();
  void go(Name screen, const ScreenTransition& transition);
  void back();
  void fit();

  std::shared_ptr<Navigator> navigator_ = make<Navigator>();
  std::shared_ptr<StationBg> wall_;
  std::shared_ptr<StationHUD> hud_;
  std::shared_ptr<SoundedButton> wayOut_;
  std::vector<Name> history_;  ///< the screens to go back to
  Scope scope_;
};

}  // namespace quennary
