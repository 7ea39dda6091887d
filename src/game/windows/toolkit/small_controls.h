#pragma once

#include <functional>
#include <memory>

#include "base/signal.h"
#include "controls/layout_group.h"
#include "controls/progress_bar.h"
#include "display/image.h"
#include "game/windows/toolkit/sounded_button.h"

namespace quennary {

/// A picture that repeats itself and slides by, so many units with each sixtieth of a second. No caller in
/// the game.
class ScrollImage : public Image {
 public:
  explicit ScrollImage(TexturePtr texture);
  void scroll(double x, double y);
  void stop(bool reset = false);  ///< back to where the pattern began

 private:
  double x_ = 0, y_ = 0, speedX_ = 0, speedY_ = 0;
  Scope scope_;
};

/// Ticks and unticks two pictures that a window has placed, with a third for when it is off. A one-of-many
/// choice is made by its listener, who sets what is ticked: that counts. No caller in the game.
class UICheckBox {
 public:
  UICheckBox(DisplayObjectPtr ticked, DisplayObjectPtr unticked, DisplayObjectPtr off = nullptr,
             bool checked = false, bool disabled = false);
  UICheckBox(const UICheckBox&) = delete;
  UICheckBox& operator=(const UICheckBox&) = delete;

  bool checked() const { return checked_; }
  void setChecked(bool checked);
  bool disabled() const { return disabled_; }
  void setDisabled(bool disabled);
  Value data;                 ///< the screen's own
  Signal<bool, bool> select;  ///< ticked, disabled: when it is pressed

 private:
  void press();
  void updateState();

  DisplayObjectPtr ticked_, unticked_, off_;
  bool checked_, disabled_;
  Scope scope_;
};

/// The progress of something that takes its time, with what is left of that. All times are of the server, in
/// milliseconds; "endTime" can be tweened when a player buys a quicker end.
class ProgressBarSmall : public Control {
 public:
  ProgressBarSmall();

  double startTime = 0, baseEndTime = 0;  ///< as it was first meant to take
  double endTime() const { return endTime_; }
  void setEndTime(double time);
  double value() const { return value_; }
  void setValue(double now);

  Property property(std::string_view named) override;
  std::string_view kind() const override { return "progress"; }

 protected:
  Point measure() override;
  void arrange() override;

 private:
  void updateBar();

  std::shared_ptr<ProgressBar> bar_;
  std::shared_ptr<TextField> label_;
  double endTime_ = 0, value_ = 0;
};

/// A progress bar made of named textures, with something shining over it where that is wanted.
class CustomProgressBar : public ProgressBar {
 public:
  CustomProgressBar(int minimum, int maximum, int value, std::string_view background, std::string_view fill,
                    std::string_view top = {});
};

/// A button for what the browser only allows at a click, such as going full screen. A touch and its release
/// reach the game soon enough to count as one. No caller in the game.
class NativeButton : public SoundedButton {
 public:
  explicit NativeButton(std::function<void()> handler = {}) : nativeEvent(std::move(handler)) {}
  std::function<void()> nativeEvent;
  void trigger() override {
    if (nativeEvent) nativeEvent();
    SoundedButton::trigger();
  }
};

}  // namespace quennary
