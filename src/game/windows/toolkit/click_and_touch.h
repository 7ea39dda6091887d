#pragma once

#include <functional>

#include "base/name.h"
#include "controls/press.h"
#include "display/display_object.h"

namespace quennary {

/// What a callback is for. Pressed comes before up, both when the touch ends.
enum TouchKind { ON_DOWN = 1, ON_UP, ON_PRESSED, ON_OVER, ON_OUT, ON_MOVE };

using TouchCallback = std::function<void(TouchEvent&)>;

/// Touches by kind, for what needs more than onPress(): hovering, holding, dragging. Callbacks end with their
/// scope or their object. One that has a name is there only once: adding it again changes nothing, and
/// clear() finds it.
///
/// Pressed means that a touch which began on the object has ended, wherever the finger was by then, unless
/// somebody else took it over: at the end of a scroll nothing is pressed.
struct ClickAndTouchGpu {
  static void add(Scope& scope, DisplayObject& object, TouchKind kind, TouchCallback callback,
                  Name once = {});
  static void clear(DisplayObject& object, TouchKind kind, Name once);
  /// Drops the callbacks of an object and of the containers in it.
  static void clearAll(DisplayObject& object);
  /// Lets touches through, and takes them again; the callbacks stay.
  static void disable(DisplayObject* object);
  static void enable(DisplayObject* object);
};

/// The same for dialogs and older windows. Here pressed means released on the object, up comes wherever the
/// touch ends, and over and out come once each.
struct ClickAndTouch {
  static void enable(Scope& scope, DisplayObject& object, TouchKind kind, TouchCallback callback,
                     bool playSound = true, Name once = {});
  /// For ON_PRESSED the click goes too, whatever other callbacks stay.
  static void clear(DisplayObject& object, TouchKind kind, Name once);
  /// Lets touches through to what lies beneath: labels over a button. The buttons and fields in a
  /// container stay usable, unless `children` is set.
  static void disable(DisplayObject& object, bool children = false);
};

}  // namespace quennary
