#pragma once

#include <deque>

#include "game/windows/gamepad/gamepad.h"

namespace quennary {

/// Moves a focus between the elements of one screen with the d-pad or the left stick, and turns the
/// deflection of a stick into rotation steps. After a move, further ones are ignored for 200 ms.
class GamePadNavigationHelper {
 public:
  struct Element {
    DisplayObjectPtr element;
    std::function<void()> callback;  ///< what the confirm button does; without one it taps the element
    Point offset;                    ///< added to its position
    bool autoActivate = false;       ///< it has the focus first
    std::string type = "default";    ///< a label for the caller
  };
  using Elements = std::vector<Element>;
  /// `previous` has no element at the first move.
  using Moved = std::function<void(const Element& current, const Element& previous)>;

  /// The factor weighs an element's distance in pixels against its angle in degrees.
  explicit GamePadNavigationHelper(float lengthFactor = 0.3f) : lengthFactorNearestItem(lengthFactor) {}
  float lengthFactorNearestItem;

  static Element getHelperElement(DisplayObjectPtr display, std::function<void()> callback = {},
                                  Point offset = {}, bool autoActivate = false,
                                  std::string type = "default") {
    return {std::move(display), std::move(callback), offset, autoActivate, std::move(type)};
  }

  /// The d-pad moves the focus over these elements, and the confirm button presses the focused one.
  void addDPadControll(const DisplayObjectPtr& parent, Elements elements, GamepadControllInput::Icon icon,
                       std::function<void(const DisplayObjectPtr&)> changed = {});
  /// Right and left step through a list, which is asked for at each step because it may change.
  void addListControll(const DisplayObjectPtr& parent, std::function<Elements()> list);
  void removeDPadControll();

  void nearestElementFromVector(Point direction, const Elements& elements, const Moved& moved,
                                std::optional<Point> start = std::nullopt);

  void calculateRotationFrameChanges(double x, double y, const std::function<void(int step)>& rotated,
                                     const std::function<void(double speed)>& deflected, int steps);

  // No caller in the game.
  /// In the direction of the left stick, among siblings; `start` is in their parent's coordinates.
  void nearestElement(
      const std::vector<DisplayObjectPtr>& displays, Point start,
      const std::function<void(const DisplayObjectPtr& previous, const DisplayObjectPtr& current)>& moved);
  /// Callers pass the list in the order of the step: reversed for the previous element.
  void nextElementFromList(const Elements& elements, const Moved& moved, bool clear = false);
  void previousElementFromList(const Elements& elements, const Moved& moved, bool clear = false);

 private:
  void moveTo(const Element& next, Point position, const Moved& moved);
  void stepInList(const Elements& elements, const Moved& moved, bool clear, bool forwards);
  void focus(const Element& next, const Element& previous);

  std::optional<Point> reference_;  // the position of the focused element
  Element current_, listElement_;
  bool guarded_ = false, forwards_ = true;
  std::deque<Element> list_;
  Elements elements_;
  std::weak_ptr<DisplayObject> parent_, focused_;
  std::function<void(const DisplayObjectPtr&)> changed_;
  std::optional<double> lastAngle_;
  std::optional<int> lastStep_;
  Scope dpad_, guard_;
};

}  // namespace quennary
