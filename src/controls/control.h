#pragma once

#include <string_view>

#include "display/display_object.h"

namespace quennary {

/// The base of everything one builds windows from. It has a size of its own, apart from what it holds: what
/// was asked for, or else what its content needs. Whoever changes something says invalidate(); the control
/// then lays itself out once before the next picture, or at once with validate(). "resized" is raised when
/// its size has changed.
///
/// Derived classes give measure() and arrange(); both may be called often and do nothing but that.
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
  /// What it would like to be: as asked for, or as its content needs within the limits.
  Point wantedSize();

  bool enabled() const { return enabled_; }
  virtual void setEnabled(bool enabled);

  void invalidate();
  void validate();
  /// Gives it this size for now; for those who lay it out.
  void stretch(Point size);

  Rect localBounds() const override { return {0, 0, size_.x, size_.y}; }
  std::string_view kind() const override { return "control"; }

 protected:
  virtual Point measure() { return {}; }
  virtual void arrange() {}
  void stageChanged(Stage* stage) override;
  void childChanged() override;

 private:
  void settle() override { validate(); }

  Point size_, asked_, least_, most_, wanted_;
  bool enabled_ = true, valid_ = false, measured_ = false, arranging_ = false;
};

/// How large any object is for a layout, and how it is put at a place: controls with a size of their own, all
/// others by what they cover.
Point layoutSize(DisplayObject& object);
void layoutAt(DisplayObject& object, Point place);
void layoutAt(DisplayObject& object, const Rect& place);  ///< stretches it too

}  // namespace quennary
