#include "controls/press.h"

#include <algorithm>
#include <optional>

#include "controls/pressable.h"
#include "display/stage.h"

namespace quennary {
namespace {

/// Makes a button of an object that is none.
struct AddedPress {
  std::optional<Pressable> pressable;
};

struct Settling {
  Scope scope;
};

bool isPressed(const DisplayObject& object) {
  const Rect area = object.boundsIn(nullptr);
  return std::ranges::any_of(object.stage()->touches(), [&](const Touch& touch) {
    return touch.phase != Touch::Phase::hover && touch.phase != Touch::Phase::ended &&
           area.contains(touch.place);
  });
}

}  // namespace

void onPress(Scope& scope, DisplayObject& object, std::function<void()> function) {
  object.on(scope, "triggered", [function = std::move(function)](Event&) { function(); });
  if (Pressable::belongsTo(object)) return;
  object.touchable = true;
  object.setHandCursor(true);
  object.companion<AddedPress>().pressable.emplace(
      object, [](Press) {}, [&object] { object.raise("triggered"); });
}

void letSettle(DisplayObject& object, double seconds) {
  object.touchable = false;
  Scope& scope = object.companion<Settling>().scope;
  scope.reset();
  object.onFrame(scope, [&object, &scope, seconds, left = seconds](double passed) mutable {
    left = isPressed(object) ? seconds : left - passed;
    if (left > 0) return;
    object.touchable = true;
    scope.reset();
  });
}

void playClick(const DisplayObject& object) {
  if (Stage* stage = object.stage()) stage->click();
}

}  // namespace quennary
