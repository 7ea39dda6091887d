#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/signal.h"
#include "controls/control.h"
#include "controls/layout_group.h"
#include "display/text.h"

namespace quennary {

/// How something that can be pressed looks at the moment. A selected one may look otherwise in each of the
/// first three.
enum class Press : uint8_t { up, hover, down, disabled };

/// Turns touches on an object into the three states of a button and into taps. A tap is a press and a release
/// inside, without anybody else having taken the touch meanwhile. For buttons, and for anything that should
/// feel like one (rows of lists, cards).
class Pressable {
 public:
  Pressable(DisplayObject& object, std::function<void(Press)> changed, std::function<void()> tapped);
  Press state() const { return state_; }
  void reset();  ///< as if never touched

 private:
  void hear(TouchEvent& event);
  void become(Press state);

  DisplayObject& object_;
  std::function<void(Press)> changed_;
  std::function<void()> tapped_;
  Press state_ = Press::up;
  int touch_ = -1;
  Scope scope_;
};

/// A button: a skin for each state, with a label and an icon side by side in its middle. States without a
/// skin of their own use the nearest they have. Raises "triggered" when it is tapped, or when enter or space
/// is pressed while it has the focus.
class Button : public Control {
 public:
  explicit Button(std::string_view label = {});

  /// The skin takes the button's size, and where none is asked for, gives it.
  void setSkin(Press state, const DisplayObjectPtr& skin, bool selected = false);
  void setLabel(std::string_view label);
  const std::string& label() const { return label_->text(); }
  void setLabelStyle(const TextStyle& style);
  void setLabelColor(Press state, Rgb color, bool selected = false);
  void setIcon(const DisplayObjectPtr& icon, float gap = 8);
  void setPadding(const Edges& padding);
  void setContentAlign(Align align);
  /// How much of its size it keeps while pressed, about its middle.
  void setPressedScale(float scale) { pressedScale_ = scale; }
  /// Takes touches this far around it, so that small buttons are easy to hit.
  void setTouchMargin(float margin) { touchMargin_ = margin; }

  void onTriggered(Scope& scope, std::function<void()> function);
  void trigger();
  Press state() const { return state_; }

  bool selected() const { return selected_; }

  void setEnabled(bool enabled) override;
  bool covers(Point local) const override;
  DisplayObject* hit(Point local) override;
  bool takesFocus() const override { return enabled(); }
  void focusChanged(bool focused) override;
  bool pressed(const KeyInput& key) override;
  void draw(Renderer& renderer, const Look& parent) override;
  std::string_view kind() const override { return "button"; }

 protected:
  Point measure() override;
  void arrange() override;
  virtual void tapped() { trigger(); }
  void select(bool selected);

 private:
  struct State {
    Press press;
    bool selected;
    auto operator<=>(const State&) const = default;
  };
  void show();
  template <class Kind>
  const Kind* nearest(const std::map<State, Kind>& all) const;

  std::map<State, DisplayObjectPtr> skins_;
  std::map<State, Rgb> colors_;
  std::shared_ptr<TextField> label_;
  DisplayObjectPtr skin_, icon_;
  TextStyle style_;
  Edges padding_;
  Align align_ = Align::centre;
  float gap_ = 8, pressedScale_ = 0.97f, touchMargin_ = 0;
  Press state_ = Press::up;
  bool selected_ = false, focused_ = false;
  Pressable press_;
};

class ToggleGroup;

/// A button that stays selected. Alone it turns on and off; in a group one at a time is on. Raises "changed"
/// when its state changes, by the player or by the program.
class ToggleButton : public Button {
 public:
  explicit ToggleButton(std::string_view label = {}) : Button(label) {}
  void setSelected(bool selected);
  std::string_view kind() const override { return "toggle"; }

 protected:
  void tapped() override;

 private:
  friend class ToggleGroup;
  ToggleGroup* group_ = nullptr;
};

/// Keeps exactly one of its buttons selected: the first one added, until another is chosen. The first
/// selection raises no `changed`.
class ToggleGroup {
 public:
  void add(const std::shared_ptr<ToggleButton>& button);
  void select(size_t index);
  size_t selected() const { return selected_; }
  size_t size() const { return buttons_.size(); }
  Signal<size_t> changed;
  ~ToggleGroup();

 private:
  friend class ToggleButton;
  void chose(const ToggleButton& button);
  std::vector<std::shared_ptr<ToggleButton>> buttons_;
  size_t selected_ = 0;
};

}  // namespace quennary
