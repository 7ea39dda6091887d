#include "game/station/frame/widgets/tapping_on.h"

#include <algorithm>

#include "display/engine.h"
#include "game/core/global.h"

namespace quennary {

void ignoreTappingOn(Scope& scope, const DisplayObjectPtr& list) {
  constexpr double kBetweenTaps = 0.5;  // seconds
  scope.reset();
  list->touchable = false;
  list->onFrame(scope, [&scope, list = list.get(), left = kBetweenTaps](double seconds) mutable {
    const bool pressed = std::ranges::any_of(Global::engine->stage->touches(), [](const Touch& touch) {
      return touch.phase != Touch::Phase::hover && touch.phase != Touch::Phase::ended;
    });
    left = pressed ? kBetweenTaps : left - seconds;
    if (left > 0) return;
    list->touchable = true;
    scope.reset();
  });
}

}  // namespace quennary
