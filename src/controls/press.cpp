#include "controls/press.h"

#include <optional>

#include "controls/pressable.h"
#include "display/stage.h"

namespace quennary {
namespace {

/// Makes a button of an object that is none.
struct AddedPress {
  std::optional<Pressable> pressable;
};

}  // namespace

void onPress(Scope& scope, DisplayObject& object, std::function<void()> function) {
  object.on(scope, "triggered", [function = std::move(function)](Event&) { function(); });
  if (Pressable::belongsTo(object)) return;
  object.touchable = true;
  object.setHandCursor(true);
  object.companion<AddedPress>().pressable.emplace(
      object, [](Press) {}, [&object] { object.raise("triggered"); });
}

void playClick(const DisplayObject& object) {
  if (Stage* stage = object.stage()) stage->click();
}

}  // namespace quennary
