#pragma once

#include "game/windows/toolkit/sounded_button.h"

namespace quennary {

/// The large button in the top left corner. Its label says what it does, the line below where that leads.
/// Its art is always loaded, so windows outside the station can use it too.
class StationBackButton : public SoundedButton {
 public:
  /// With the texts of the main screen.
  StationBackButton();

  /// Screens that have no texts of their own keep those of the screen before.
  void setStateForScreen(Name screen);
  /// By language keys; without the first it says "back".
  void setTextWithOutScreenID(std::string_view lText, std::string_view subLText);

 private:
  Name stateScreen_;
  std::shared_ptr<TextField> subLabel_;
};

}  // namespace quennary
