#include "game/windows/layout/keyboard_room.h"

#include "display/engine.h"
#include "game/core/global.h"
#include "platform/window.h"

namespace quennary {

float KeyboardRoom::height() {
  const Duration now = Global::engine->clock.now();
  if (const float height = Global::engine->window->keyboardHeight(); height > 0) {
    last_ = height;
    keptUntil_ = now + 700ms;
  }
  return now < keptUntil_ ? last_ : 0;
}

}  // namespace quennary
