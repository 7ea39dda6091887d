#pragma once

#include "controls/layout_group.h"
#include "controls/pressable.h"

namespace quennary {

/// A group that is pressed as one thing, whatever it holds: the packs of a shop, cards, the rows of lists.
/// Buttons that stand in it keep their own taps. Raises "triggered" as a button does.
class Tile : public LayoutGroup {
 public:
  explicit Tile(LayoutPtr layout = anchored());

  /// A background for each state; it takes the tile's size.
  void setSkin(Press state, const DisplayObjectPtr& skin, bool selected = false);
  /// How much of its size it keeps while pressed, about its middle.
  void setPressedScale(float scale) { pressedScale_ = scale; }
  bool selected() const { return selected_; }
  void select(bool selected);
  void onTriggered(Scope& scope, std::function<void()> function) {
    onNotice(scope, "triggered", std::move(function));
  }

  void setEnabled(bool enabled) override;
  DisplayObject* hit(Point local) override;
  bool takesFocus() const override { return enabled(); }
  void focusChanged(bool focused) override;
  bool pressed(const KeyInput& key) override;
  void draw(Renderer& renderer, const Look& parent) override;
  std::string_view kind() const override { return "tile"; }

 protected:
  Press press() const { return enabled() ? press_.state() : Press::disabled; }
  virtual void tapped() { raise("triggered"); }
  /// It is pressed, hovered or selected, or no longer.
  virtual void stateChanged() {}
  Pressable press_;

 private:
  void show();

  ByState<DisplayObjectPtr> skins_;
  DisplayObjectPtr skin_;
  float pressedScale_ = 1;
  bool selected_ = false;
};

}  // namespace quennary
