#include "game/core/keyboard.h"

#include <gtest/gtest.h>

#include "display/engine.h"
#include "game/core/dispatcher.h"

namespace quennary {
namespace {

TEST(Keyboard, IsSilentUntilTheLastLockHasEnded) {
  Engine engine{{.headless = true}};
  Dispatcher dispatcher;
  Keyboard keyboard(engine, dispatcher);
  Scope scope, map, dialog;
  std::string heard;
  keyboard.key.connect(scope, [&](const KeyInput&) { heard += "key "; });
  keyboard.released.connect(scope, [&] { heard += "released "; });
  keyboard.lock(map);
  keyboard.lock(dialog);
  map.reset();
  engine.stage->handle(KeyInput{Key::up});
  EXPECT_EQ(heard, "released ");
  dialog.reset();
  engine.stage->handle(KeyInput{Key::up});
  EXPECT_EQ(heard, "released key ");
}

}  // namespace
}  // namespace quennary
