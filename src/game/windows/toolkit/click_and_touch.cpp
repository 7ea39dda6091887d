#include "game/windows/toolkit/click_and_touch.h"

#include <algorithm>
#include <map>

#include "controls/press.h"

namespace quennary {
namespace {

/// The callbacks of one object that have a name, by kind and name.
struct Named {
  std::map<std::pair<TouchKind, uint32_t>, Scope> callbacks;
};

TouchKind kindOf(const TouchEvent& event) {
  if (event.left) return ON_OUT;
  switch (event.changed.phase) {
    case Touch::Phase::began:
      return ON_DOWN;
    case Touch::Phase::moved:
      return ON_MOVE;
    case Touch::Phase::ended:
      return ON_UP;
    default:
      return ON_OVER;
  }
}

/// Whether the player can do something with the object or with something in it.
bool interactive(const DisplayObject& object) {
  if (object.handCursor() || object.takesFocus()) return true;
  const auto* container = dynamic_cast<const Container*>(&object);
  return container &&
         std::ranges::any_of(container->children(), [](const auto& child) { return interactive(*child); });
}

}  // namespace

void ClickAndTouchGpu::add(Scope& scope, DisplayObject& object, TouchKind kind,
                           std::function<void()> callback, Name once) {
  if (!once.empty()) {
    Scope& named = object.companion<Named>().callbacks[{kind, once.id()}];
    named.reset();
    // It ends with either scope.
    const auto both = std::make_shared<Callback<>>(scope, std::move(callback));
    return add(named, object, kind, [both] { (*both)(); });
  }
  if (kind == ON_PRESSED) return onPress(scope, object, std::move(callback));
  object.touchable = true;
  object.setHandCursor(true);
  object.onTouch(scope, [kind, callback = std::move(callback)](const TouchEvent& event) {
    // What comes too late begins nothing. Its end is told all the same, as that of any touch taken over.
    if (kindOf(event) == kind && (kind != ON_DOWN || !event.cancelled)) callback();
  });
}

void ClickAndTouchGpu::clear(DisplayObject& object, TouchKind kind, Name once) {
  object.companion<Named>().callbacks.erase({kind, once.id()});
}

void ClickAndTouchGpu::clearAll(DisplayObject& object) {
  object.companion<Named>().callbacks.clear();
  if (const auto* container = dynamic_cast<const Container*>(&object))
    for (const DisplayObjectPtr& child : container->children())
      if (dynamic_cast<const Container*>(child.get())) clearAll(*child);
}

void ClickAndTouchGpu::disable(DisplayObject* object) {
  if (object) object->touchable = false;
}

void ClickAndTouchGpu::enable(DisplayObject* object) {
  if (object) object->touchable = true;
}

void ClickAndTouch::disable(DisplayObject& object, bool children) {
  const auto* container = children ? nullptr : dynamic_cast<const Container*>(&object);
  const auto stays = [](const DisplayObjectPtr& child) { return interactive(*child); };
  if (!container || std::ranges::none_of(container->children(), stays)) {
    object.touchable = false;
    return;
  }
  for (const DisplayObjectPtr& child : container->children())
    if (!stays(child)) child->touchable = false;
}

}  // namespace quennary
