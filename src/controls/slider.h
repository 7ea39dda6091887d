#pragma once

#include "controls/pressable.h"
#include "controls/range.h"

namespace quennary {

/// A number chosen by pushing a thumb along a track, by pressing somewhere on the track, or with the arrow
/// keys. Raises "changed" on the way and "settled" when the player lets go.
class Slider : public RangeControl {
 public:
  Slider();

  void setTrack(const DisplayObjectPtr& skin) { replacePart(track_, skin, 0); }
  /// From the start to the thumb.
  void setFill(const DisplayObjectPtr& skin) { replacePart(fill_, skin, track_ ? 1 : 0); }
  void setThumb(const DisplayObjectPtr& skin) { replacePart(thumb_, skin); }
  void setEnabled(bool enabled) override;

  Point touchMargin() const override { return fingerMargin({ownWidth(), ownHeight()}); }
  DisplayObject* hit(Point local) override { return hitAnywhere(local); }
  bool takesFocus() const override { return enabled(); }
  bool pressed(const KeyInput& key) override;
  std::string_view kind() const override { return "slider"; }

 protected:
  Point measure() override;
  void arrange() override;

 private:
  void hear(TouchEvent& event);
  float thumbWidth() const { return thumb_ ? thumb_->width() : 0; }

  DisplayObjectPtr track_, fill_, thumb_;
  int touch_ = -1;
  float grabbed_ = 0;  // where in the thumb
  bool pushed_ = false;
  Scope scope_;
};

}  // namespace quennary
