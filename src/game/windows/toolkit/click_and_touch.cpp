#include "game/windows/toolkit/click_and_touch.h"

#include <algorithm>
#include <vector>

#include "controls/press.h"
#include "game/core/global.h"
#include "game/core/keyboard.h"

namespace quennary {
namespace {

constexpr int kKinds = 7;

/// The callbacks of one object by kind. They live and end with it.
struct Callbacks {
  struct Entry {
    Name once;
    CallbackPtr<TouchEvent&> callback;
  };
  std::vector<Entry> kinds[kKinds];
  Scope listening;

  bool add(Scope& scope, TouchKind kind, TouchCallback callback, Name once) {
    if (kind < ON_DOWN || kind > ON_MOVE) return false;
    auto& all = kinds[kind];
    std::erase_if(all, [](const Entry& entry) { return !entry.callback->live(); });
    for (const Entry& entry : all)
      if (!once.empty() && entry.once == once) return false;
    all.push_back({once, std::make_shared<Callback<TouchEvent&>>(scope, std::move(callback))});
    return true;
  }
  void clear(TouchKind kind, Name once) {
    if (kind < ON_DOWN || kind > ON_MOVE) return;
    for (const Entry& entry : kinds[kind])
      if (entry.once == once) entry.callback->leave();
  }
  bool has(TouchKind kind) const {
    return std::ranges::any_of(kinds[kind], [](const Entry& entry) { return entry.callback->live(); });
  }
  void run(TouchKind kind, TouchEvent& event) {
    const std::vector<Entry> all = kinds[kind];
    for (const Entry& entry : all) (*entry.callback)(event);
  }
};

struct WindowCallbacks : Callbacks {};
struct DialogCallbacks : Callbacks {
  bool over = false, clicks = false;
};

void dispatch(WindowCallbacks& callbacks, TouchEvent& event) {
  // What passes under a mouse that rests is no sign of the player.
  if (event.changed.phase != Touch::Phase::hover && Global::keyboard) Global::keyboard->informInput();
  // Only the first touch on the object decides; a second finger makes it rest.
  const Touch* const first = event.left ? nullptr : event.on(*event.current);
  if (!first || first->id != event.changed.id) return callbacks.run(ON_OUT, event);
  switch (event.changed.phase) {
    case Touch::Phase::moved:
      return callbacks.run(ON_MOVE, event);
    case Touch::Phase::began:
      return callbacks.run(ON_DOWN, event);
    case Touch::Phase::hover:
      return callbacks.run(ON_OVER, event);
    case Touch::Phase::ended:
      if (!event.cancelled && callbacks.has(ON_PRESSED)) playClick(*event.current);
      if (!event.cancelled) callbacks.run(ON_PRESSED, event);
      return callbacks.run(ON_UP, event);
    default:
      return callbacks.run(ON_OUT, event);
  }
}

void dispatch(DialogCallbacks& callbacks, TouchEvent& event) {
  const bool wasOver = std::exchange(callbacks.over, !event.left);
  if (event.left) return callbacks.run(ON_OUT, event);
  if (!wasOver) callbacks.run(ON_OVER, event);
  if (event.changed.phase == Touch::Phase::began) callbacks.run(ON_DOWN, event);
  if (event.changed.phase != Touch::Phase::ended) return;
  const bool tapped = event.tapped();
  if (tapped && callbacks.clicks) playClick(*event.current);
  callbacks.run(ON_UP, event);
  if (tapped) callbacks.run(ON_PRESSED, event);
}

/// Whether the player can do something with the object or with something in it.
bool interactive(const DisplayObject& object) {
  if (object.handCursor() || object.takesFocus()) return true;
  const auto* container = dynamic_cast<const Container*>(&object);
  return container &&
         std::ranges::any_of(container->children(), [](const auto& child) { return interactive(*child); });
}

template <class Kind>
Kind& callbacksOf(DisplayObject& object) {
  Kind& callbacks = object.companion<Kind>();
  if (callbacks.listening.empty())
    object.onTouch(callbacks.listening, [&callbacks](TouchEvent& event) {
      const DisplayObjectPtr alive = event.current->shared_from_this();
      dispatch(callbacks, event);
    });
  return callbacks;
}

}  // namespace

void ClickAndTouchGpu::add(Scope& scope, DisplayObject& object, TouchKind kind, TouchCallback callback,
                           Name once) {
  object.touchable = true;
  object.setHandCursor(true);
  callbacksOf<WindowCallbacks>(object).add(scope, kind, std::move(callback), once);
}

void ClickAndTouchGpu::clear(DisplayObject& object, TouchKind kind, Name once) {
  object.companion<WindowCallbacks>().clear(kind, once);
}

void ClickAndTouchGpu::clearAll(DisplayObject& object) {
  auto& callbacks = object.companion<WindowCallbacks>();
  callbacks.listening.reset();
  for (auto& kind : callbacks.kinds) {
    for (const auto& entry : kind) entry.callback->leave();
    kind.clear();
  }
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

void ClickAndTouch::enable(Scope& scope, DisplayObject& object, TouchKind kind, TouchCallback callback,
                           bool playSound, Name once) {
  if (kind < ON_DOWN || kind > ON_OUT) return;
  auto& callbacks = callbacksOf<DialogCallbacks>(object);
  if (kind == ON_PRESSED) {
    callbacks.clicks |= playSound;
    object.setHandCursor(true);
  }
  callbacks.add(scope, kind, std::move(callback), once);
}

void ClickAndTouch::clear(DisplayObject& object, TouchKind kind, Name once) {
  auto& callbacks = object.companion<DialogCallbacks>();
  callbacks.clear(kind, once);
  if (kind == ON_PRESSED) callbacks.clicks = false;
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
