#pragma once

#include <functional>
#include <typeindex>

#include "display/display_object.h"
#include "game/core/dispatcher.h"
#include "game/windows/layout/placement.h"

namespace quennary {

/// The edge from which an element of the HUD slides in when the player arrives in space.
enum IntroGroup {
  INITTWEEN_NONE,
  INITTWEEN_GROUP_BOTTOM,
  INITTWEEN_GROUP_LEFT,
  INITTWEEN_GROUP_RIGHT,
  INITTWEEN_GROUP_TOP,
};

/// Something of the interface that exists once for the whole run. Features add these rows in their
/// install.cpp with hudElement() and dialog(); everybody reaches the object by `Global::gpuUI->get<Kind>()`.
struct InterfaceRow {
  std::type_index type;
  std::function<DisplayObjectPtr()> make;
  std::optional<Placement> placement;  ///< of an element of the HUD; dialogs place themselves
  IntroGroup intro = INITTWEEN_NONE;
  int stacking = 0;  ///< higher ones lie above; equal ones in the order in which they are made
};

/// An element of the HUD, made when the player first enters a sector or a station. When its slide has ended
/// it hears "tweenComplete". `args` go to its constructor.
template <class Kind, class... Args>
InterfaceRow hudElement(const Placement& placement, IntroGroup intro = INITTWEEN_NONE, int stacking = 0,
                        Args... args) {
  return {typeid(Kind), [=] { return make<Kind>(args...); }, placement, intro, stacking};
}

/// A window that has to listen before anybody opens it: it is made at the first login. All others need no
/// row, since get() makes them when they are first asked for.
template <class Kind>
InterfaceRow dialog() {
  return {.type = typeid(Kind), .make = [] { return make<Kind>(); }};
}

struct InterfaceEvent {
  static constexpr Notice<InterfaceEvent> TWEEN_READY{"TWEEN_READY"};  ///< the HUD has slid in
  /// A window or an element has come onto the screen; the chat folds its top panel for it.
  static constexpr Notice<InterfaceEvent> ELEMENT_ADDED{"ELEMENT_ADDED"};
};

}  // namespace quennary
