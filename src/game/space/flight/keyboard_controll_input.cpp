#include "game/space/flight/keyboard_controll_input.h"

#include "game/core/angles.h"
#include "game/core/keyboard.h"
#include "platform/window.h"

namespace quennary {
namespace {

enum Direction : unsigned { kForward = 1, kBackward = 2, kLeft = 4, kRight = 8 };

unsigned directionOf(Key key) {
  switch (int(key)) {
    case 'W':
    case int(Key::up):
      return kForward;
    case 'S':
    case int(Key::down):
      return kBackward;
    case 'A':
    case int(Key::left):
      return kLeft;
    case 'D':
    case int(Key::right):
      return kRight;
    default:
      return 0;
  }
}

/// Opposite keys cancel each other out; -1 when nothing is left.
int headingOf(unsigned held) {
  const int x = int((held & kRight) != 0) - int((held & kLeft) != 0);
  const int y = int((held & kBackward) != 0) - int((held & kForward) != 0);
  if (x == 0 && y == 0) return -1;
  constexpr int kEighth = FrameAngle::kFrames / 8;
  constexpr int kHeadings[3][3] = {{5, 6, 7}, {4, 0, 0}, {3, 2, 1}};  // by row and column around the ship
  return kHeadings[y + 1][x + 1] * kEighth;
}

}  // namespace

KeyboardControllInput::KeyboardControllInput(Keyboard& keyboard) {
  keyboard.released.connect(scope_, [this] { reset(); });
  keyboard.key.connect(scope_, [this](const KeyInput& key) { take(key); });
}

void KeyboardControllInput::take(const KeyInput& key) {
  const unsigned direction = directionOf(key.key);
  if (!direction || key.repeated || key.control || key.alt) return;
  const unsigned before = std::exchange(held_, key.down ? held_ | direction : held_ & ~direction);
  if (held_ == before) return;
  if (held_ == 0)
    braked();
  else if (const int heading = headingOf(held_); heading >= 0)
    steered(heading);
}

void KeyboardControllInput::reset() {
  if (std::exchange(held_, 0)) braked();
}

}  // namespace quennary
