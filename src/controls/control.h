#pragma once

#include <string_view>
#include <type_traits>

#include "display/display_object.h"

namespace quennary {

/// The base of everything one builds windows from. It has a size of its own, apart from what it holds: what
/// was asked for, or else what its content needs. Whoever changes something calls invalidate(); the control
/// then lays itself out once: before the next frame is drawn, or as soon as its bounds are read. "resized" is
/// raised when its size has changed.
///
/// Derived classes give measure() and arrange(); both may be called often and do nothing but that. Those that
/// hold a value raise "changed" when it changes, by the player or by the program.
class Control : public Container {
 public:
  /// Asks for a size; a part of 0 follows the content.
  void setSize(float width, float height);
  void setWidth(float width) override;
  void setHeight(float height) override;
  /// For the size that follows the content; 0 for no limit.
  void setLimits(Point least, Point most);
  float ownWidth() const { return size_.x; }  ///< as laid out, without the scale
  float ownHeight() const { return size_.y; }
  /// What it would like to be: as asked for, or as its content needs within the limits. `room` is the width
  /// that its layout is going to give it, if that is known: what holds wrapped text gets higher by it.
  Point wantedSize(float room = 0);

  bool enabled() const { return enabled_; }
  virtual void setEnabled(bool enabled);
  void onChanged(Scope& scope, std::function<void()> function) {
    onNotice(scope, "changed", std::move(function));
  }

  void invalidate();
  void validate();
  /// Gives it this size for now; for those who lay it out.
  void stretch(Point size);

  Rect localBounds() const override;
  /// All of its size, and the margin around it.
  bool covers(Point local) const override;
  std::string_view kind() const override { return "control"; }

  bool focused() const { return focused_; }
  void focusChanged(bool focused) override { focused_ = focused; }
  /// With a ring around what has the focus, while the player goes by keys.
  void draw(Renderer& renderer, const Look& parent) override;

 protected:
  virtual Point measure() { return {}; }
  virtual void arrange() {}
  /// For hit(): takes touches wherever it covers, not only where something stands in it.
  DisplayObject* hitAnywhere(Point local);
  /// What the ring goes round.
  virtual Rect focusArea() const { return localBounds(); }
  /// The width that measure() can count on; 0 while nobody has said.
  float knownWidth() const { return asked_.x > 0 ? asked_.x : room_; }
  /// Lays itself out again, for changes that do not touch its size: its surroundings stay as they are.
  void rearrange();
  /// For changes that may or may not touch its size: finds out, so that only those are told.
  void reconsider();
  /// For the short forms of on(): whoever listens needs no more than that it has happened.
  void onNotice(Scope& scope, Name notice, std::function<void()> function);
  // For setters: store a value that measure() or only arrange() depends on, and lay out if it has changed.
  template <class Kind>
  void measureBy(Kind& member, const std::type_identity_t<Kind>& value) {
    if (member == value) return;
    member = value;
    invalidate();
  }
  template <class Kind>
  void arrangeBy(Kind& member, const std::type_identity_t<Kind>& value) {
    if (member == value) return;
    member = value;
    rearrange();
  }
  /// Puts another skin, icon or the like in the place of one that is shown; either may be none.
  void replacePart(DisplayObjectPtr& part, const DisplayObjectPtr& by, size_t place = SIZE_MAX);
  bool sizeAsked() const { return asked_.x > 0 && asked_.y > 0; }
  void stageChanged(Stage* stage) override;
  void childChanged() override;
  void settle() override { validate(); }

 private:
  Point size_, asked_, least_, most_, wanted_;
  float room_ = 0;
  bool enabled_ = true, focused_ = false, valid_ = false, measured_ = false, resizes_ = true, busy_ = false;
};

/// Draws the ring that marks the keyboard focus around an area, while the player navigates by keys.
void drawFocusRing(Renderer& renderer, const DisplayObject& object, const Rect& around, Look look);

/// How large any object is for a layout, and how it is put at a place: controls with a size of their own, all
/// others by what they cover. With `room`, texts are as high as that width makes them.
Point layoutSize(DisplayObject& object, float room = 0);
void layoutAt(DisplayObject& object, Point place);
void layoutAt(DisplayObject& object, const Rect& place);  ///< stretches it too

}  // namespace quennary
