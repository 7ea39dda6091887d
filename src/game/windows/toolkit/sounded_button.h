#pragma once

#include "controls/toggle.h"
#include "game/windows/toolkit/services.h"

namespace quennary {

/// A button that clicks when it is triggered, before anybody else hears of it.
class SoundedButton : public Button {
 public:
  using Button::Button;
  void trigger() override {
    ToolkitServices::get().playClick();
    Button::trigger();
  }
};

/// The same for one that stays selected.
class SoundedToggleButton : public ToggleButton {
 public:
  using ToggleButton::ToggleButton;
  void trigger() override {
    ToolkitServices::get().playClick();
    ToggleButton::trigger();
  }
};

}  // namespace quennary
