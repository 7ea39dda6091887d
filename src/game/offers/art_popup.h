#pragma once

#include "game/windows/popups/popup_base.h"

namespace quennary {

/// A pop-up whose frame and parts come from a recipe instead of controls.
class ArtPopup : public PopupBase {
 protected:
  ArtPopup(const char* scriptName, const char* art) {
    options.name = scriptName;
    options.art = art;
    options.frame = Frame::none;
  }
};

}  // namespace quennary
