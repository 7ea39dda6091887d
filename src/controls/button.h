#pragma once

#include <memory>
#include <optional>
#include <string>

#include "controls/layout_group.h"
#include "controls/pressable.h"
#include "display/text.h"

namespace quennary {

/// A button: a skin for each state, with an icon and a label side by side in its middle, and below them what
/// else it has to say (a price). States without a skin of their own use the nearest they have. Raises
/// "triggered" when it is tapped, or when enter or space is pressed and let go while it has the focus.
class Button : public Control {
 public:
  explicit Button(std::string_view label = {});

  /// The skin takes the button's size, and where none is asked for, gives it.
  void setSkin(Press state, const DisplayObjectPtr& skin, bool selected = false);
  void setLabel(std::string_view label);
  const std::string& label() const { return label_->text(); }
  void setLabelStyle(const TextStyle& style);
  const TextStyle& labelStyle() const { return style_; }
  void setLabelColor(Press state, Rgb color, bool selected = false);
  void setIcon(const DisplayObjectPtr& icon, float gap = 8) { setIcon(Press::up, icon, gap); }
  void setIcon(Press state, const DisplayObjectPtr& icon, float gap = 8, bool selected = false);
  /// Puts the icon there instead of beside the label; below 0 it counts from the right edge.
  void setIconPlace(std::optional<Point> place) { measureBy(iconPlace_, place); }
  void setDetail(const DisplayObjectPtr& detail) { replacePart(detail_, detail); }
  void setPadding(const Edges& padding) { measureBy(padding_, padding); }
  void setContentAlign(Align align) { measureBy(align_, align); }
  /// How much of its size it keeps while pressed, about its middle.
  void setPressedScale(float scale) { pressedScale_ = scale; }
  /// Takes touches this far around it. On touch devices it is never smaller than a finger needs.
  void setTouchMargin(float margin) { touchMargin_ = margin; }

  void onTriggered(Scope& scope, std::function<void()> function) {
    onNotice(scope, "triggered", std::move(function));
  }
  virtual void trigger();
  Press state() const { return state_; }
  bool selected() const { return selected_; }

  void setEnabled(bool enabled) override;
  Point touchMargin() const override;
  DisplayObject* hit(Point local) override { return hitAnywhere(local); }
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
  void become(Press state);
  void show();
  void fitLabel(float room);

  Skins skins_;
  ByState<Rgb> colors_;
  ByState<DisplayObjectPtr> icons_;
  std::shared_ptr<TextField> label_;
  DisplayObjectPtr icon_, detail_;
  TextStyle style_;
  Edges padding_;
  Align align_ = Align::centre;
  std::optional<Point> iconPlace_;
  float gap_ = 8, pressedScale_ = 0.97f, touchMargin_ = 0;
  Press state_ = Press::up;
  bool selected_ = false;
  Pressable press_;
};

}  // namespace quennary
