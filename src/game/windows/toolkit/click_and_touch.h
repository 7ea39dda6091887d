#pragma once

#include <functional>

#include "base/name.h"
#include "display/display_object.h"

namespace quennary {

/// What a callback is for. Pressed is what onPress() tells; up comes wherever a touch ends that began on the
/// object.
enum TouchKind { ON_DOWN = 1, ON_UP, ON_PRESSED, ON_OVER, ON_OUT, ON_MOVE };

/// Touches by kind, for what needs more than onPress(): hovering and holding. Callbacks end with their scope
/// or their object.
struct ClickAndTouchGpu {
  /// One that has a name takes the place of an earlier one of that name and kind, and can be cleared.
  static void add(Scope& scope, DisplayObject& object, TouchKind kind, std::function<void()> callback,
                  Name once = {});

  // No caller in the game.
  static void clear(DisplayObject& object, TouchKind kind, Name once);
  /// Clears those of the containers in it too.
  static void clearAll(DisplayObject& object);
  /// Lets touches through, and takes them again; the callbacks stay.
  static void disable(DisplayObject* object);
  static void enable(DisplayObject* object);
};

/// The same for dialogs. No caller in the game.
struct ClickAndTouch {
  static void enable(Scope& scope, DisplayObject& object, TouchKind kind, std::function<void()> callback,
                     Name once = {}) {
    ClickAndTouchGpu::add(scope, object, kind, std::move(callback), once);
  }
  static void clear(DisplayObject& object, TouchKind kind, Name once) {
    ClickAndTouchGpu::clear(object, kind, once);
  }
  /// Lets touches through to what lies beneath: labels over a button. The buttons and fields in a
  /// container stay usable, unless `children` is set.
  static void disable(DisplayObject& object, bool children = false);
};

}  // namespace quennary
