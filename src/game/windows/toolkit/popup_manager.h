#pragma once

#include "controls/popup_layer.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/windows/layout/resizer.h"

namespace quennary {

/// The pop-up layer as the game's windows ask for it.
class PopUpManagerFactory {
 public:
  explicit PopUpManagerFactory(PopupLayer& layer) : layer_(layer) {}

  void centerPopUp(DisplayObject& popup) { layer_.centre(popup); }
  /// It stays open where it is, also when the screen changes its size.
  void removeFromCenter(const DisplayObject& popup) { layer_.uncentre(popup); }
  void readjustLayout() {
    layer_.stretchOverlays();
    layer_.centreAll();
  }
  DisplayObjectPtr getCurrentPopup() const { return layer_.top(); }
  void centerCenteredPopups() { layer_.centreAll(); }
  void centerOverlays() { layer_.stretchOverlays(); }
  template <class Kind>
  std::shared_ptr<Kind> getPopupByClass() const {
    return layer_.find<Kind>();
  }

 private:
  PopupLayer& layer_;
};

/// How large the list of a picker opens: in space as the rest of the display there, elsewhere unscaled.
struct DropDownPopUpContentManagerScaled {
  float defaultScale = 1;
  float operator()() const {
    const bool inSpace = Global::gamestate && Global::gamestate->isInState(GAMESTATE_SPACE);
    return inSpace ? Global::resizer->globalScale() * defaultScale : 1;
  }
};

}  // namespace quennary
