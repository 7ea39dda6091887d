#pragma once

#include <memory>

#include "controls/control.h"
#include "controls/pressable.h"
#include "display/image.h"
#include "display/text.h"

namespace quennary {

/// A switch with two positions: a thumb that is tapped or pushed over its track. The track has two pictures,
/// one for each position, of which one sees the part that the thumb leaves free. Raises "changed".
class ToggleSwitch : public Control {
 public:
  ToggleSwitch();

  void setOn(bool on);
  bool on() const { return on_; }

  /// All skins take the switch's size; the thumb keeps its own.
  void setTracks(const DisplayObjectPtr& on, const DisplayObjectPtr& off);
  void setThumb(const DisplayObjectPtr& thumb, float inset = 0, const DisplayObjectPtr& pushed = nullptr);
  void setLabels(std::string_view on, std::string_view off);
  void setLabelStyles(const TextStyle& on, const TextStyle& off);

  void setEnabled(bool enabled) override;
  Point touchMargin() const override { return fingerMargin({ownWidth(), ownHeight()}); }
  DisplayObject* hit(Point local) override { return hitAnywhere(local); }
  bool takesFocus() const override { return enabled(); }
  bool pressed(const KeyInput& key) override;
  Property property(std::string_view named) override;
  std::string_view kind() const override { return "switch"; }

 protected:
  Point measure() override;
  void arrange() override;

 private:
  struct Side {
    std::shared_ptr<Container> all;
    std::shared_ptr<Quad> window;  // what is seen of it
    DisplayObjectPtr track;
    std::shared_ptr<TextField> label;
  };
  void hear(TouchEvent& event);
  float way() const;  ///< how far the thumb can go
  void slide(float place);

  Side sides_[2];  // off, on
  void push(bool pushed);

  DisplayObjectPtr thumb_, thumbs_[2];
  float inset_ = 0, place_ = 0;
  int touch_ = -1;
  bool on_ = false, pushed_ = false;
  Scope scope_, motion_;
};

}  // namespace quennary
