#pragma once

#include "controls/toggle.h"
#include "game/assets/sound/click.h"

namespace quennary {

/// A button that clicks when it is triggered, before anybody else hears of it.
class SoundedButton : public Button {
 public:
  using Button::Button;
  void trigger() override {
    playClick();
    Button::trigger();
  }
};

/// The same for one that stays selected.
class SoundedToggleButton : public ToggleButton {
 public:
  using ToggleButton::ToggleButton;
  void trigger() override {
    playClick();
    ToggleButton::trigger();
  }
};

}  // namespace quennary
