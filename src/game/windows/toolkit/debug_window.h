#pragma once

#include <memory>
#include <string_view>

#include "display/image.h"
#include "display/text.h"

namespace quennary {

/// A sheet of text that lies over the game while somebody works on it: what it is told stays readable there.
/// It is pulled about, made larger at its corner, and put away by a double click or by shift and space, which
/// bring it back too. The wheel, or control with up and down, turn its pages.
class DebugWindow : public Container {
 public:
  explicit DebugWindow(float width, float height, Rgb textColor = 0, float textSize = 10,
                       Rgb background = kWhite, Rgb border = 0xFF0000);

  /// Shown and listening. One that has left the stage is deaf until this is called again.
  void setEnabled(bool enabled);
  bool enabled() const { return enabled_; }
  /// Adds a line; only the last few thousand characters stay.
  void output(std::string_view text);
  void clear() { output(""); }  ///< an empty line; what was there stays

  std::string_view kind() const override { return "debug window"; }

  // No caller in the game.
  void clearAndOutput(std::string_view text);

 private:
  void listen();
  void hear(TouchEvent& event);
  void toFront();
  void resize(Point size);
  void scroll(float by);

  const std::shared_ptr<Quad> border_, ground_, grip_;
  const std::shared_ptr<Container> page_;
  const std::shared_ptr<TextField> text_;
  Point size_;
  bool enabled_ = false, resizes_ = false;
  int touch_ = -1;
  double sinceTap_ = 10;
  Scope scope_, stageScope_;
};

}  // namespace quennary
