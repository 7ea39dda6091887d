#pragma once

#include <optional>

#include "display/display_object.h"

namespace quennary {

/// An invisible square that turns the place of one finger into a drag vector, an angle and a step of the full
/// turn, and tells its hooks when these change. The finger may leave the square while it holds on, and other
/// fingers change nothing meanwhile. Its origin is the pad's middle.
class DirectionalPad : public Container {
 public:
  explicit DirectionalPad(float size = 70);

  /// For each new own ship.
  virtual void init() {}
  virtual void enable() { isEnabled_ = true; }
  virtual void disable() { isEnabled_ = false; }
  /// Divides an arc, given in degrees clockwise from the right, into steps that count from 1.
  void setSteps(int count, int start = 0, int end = 360);

  // No caller in the game.
  const DisplayObjectPtr& getTouchGrid() const { return grid_; }

 protected:
  // `stick` is where the stick is to be shown. Before any step was reached, the step is -1.
  virtual void onInactive() {}
  virtual void onStart(int /*step*/, Point /*stick*/) {}
  virtual void onExit() {}
  virtual void onChangeStep(int /*step*/) {}
  /// Also when only the length of the drag has changed.
  virtual void onChangeAngle(Point /*stick*/) {}

  float speed_ = 0;  ///< how far it is dragged, up to 1

 private:
  void touched(const Touch& touch);
  void process(Point place);

  const float maxLength_;
  DisplayObjectPtr grid_;
  Point analogVector_;
  int numSteps_ = 0, startAngle_ = 0, endAngle_ = 360, lastStep_ = -1;
  std::optional<int> finger_;
  bool isEnabled_ = false;
  Scope touches_;
};

}  // namespace quennary
