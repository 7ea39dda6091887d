#include "game/windows/toolkit/kinetic_content.h"

#include "display/engine.h"
#include "game/windows/toolkit/kinetic_motion.h"

namespace quennary {
namespace {

using namespace kinetic;

constexpr double kOverKept = 1 - 0.2 * kKept;  // of what is too far, each frame

}  // namespace

KineticContent::KineticContent(const DisplayObjectPtr& content, const Rect& view, const Rect& bounds,
                               bool across, bool down)
    : scrollContent(content),
      scrollClickArea(make<Quad>(view.width, view.height, 0, 0.f)),
      _visibleArea(view),
      _contentBounds(bounds),
      _horz(across),
      _vert(down) {
  add(scrollClickArea);
}

std::vector<const Touch*> KineticContent::fingers() const {
  std::vector<const Touch*> all;
  const Stage* here = stage();
  if (!here) return all;
  for (const Touch& touch : here->touches()) {
    const bool holds = touch.phase != Touch::Phase::hover && touch.phase != Touch::Phase::ended;
    if (const DisplayObjectPtr on = touch.target.lock(); holds && on && on->isInside(*scrollContent))
      all.push_back(&touch);
  }
  return all;
}

void KineticContent::begin(const Touch& touch) {
  movedScope_.reset();
  moved_ = false;
  began_ = touch.place;
  // What runs is caught, not pressed.
  if (_moveDelta.length() > kCaught) take(touch.id);
  _moveDelta = {};
}

/// The touch is for the content now, and presses nothing that lies on it.
void KineticContent::take(int touch) {
  // The rows hear now that their touch has ended, and ask moved() whether that was a press.
  const bool before = std::exchange(moved_, true);
  stage()->claim(touch, scrollContent);
  moved_ = before;
  if (movedScope_.empty())
    Global::engine->clock.after(movedScope_, 100ms, [this] { moved_ = !fingers().empty(); });
}

bool KineticContent::pulls(const TouchEvent& event) {
  const std::vector<const Touch*> all = fingers();
  const auto touch =
      std::find_if(all.begin(), all.end(), [&](const Touch* each) { return each->id == event.changed.id; });
  if (touch == all.end()) return false;
  if ((*touch)->claimed) return (*touch)->target.lock() == scrollContent;
  // Two fingers always mean the content itself.
  if (all.size() < 2 && ((*touch)->place - began_).length() < kSlip) return false;
  take(event.changed.id);
  return true;
}

void KineticContent::damp() {
  const double left = std::pow(0.8, passedFrames());
  if (_horz) _moveDelta.x *= left;
  if (_vert) _moveDelta.y *= left;
}

bool KineticContent::moveOn(Vector2D tooFar) {
  const double frames = passedFrames();
  const auto step = [frames](double& speed, double over) {
    // Back from where it is too far, the last bit nearly at once; else on as it was thrown.
    if (over != 0) return speed = -over * (1 - std::pow(std::abs(over) > 1 ? kOverKept : 1 - kKept, frames));
    return glide(speed, frames) * kKept;
  };
  if (std::max(_moveDelta.length(), tooFar.length()) <= ALPHAVELOCITY) {
    _moveDelta = {};
    return false;
  }
  const double across = step(_moveDelta.x, tooFar.x), down = step(_moveDelta.y, tooFar.y);
  if (_horz) scrollContent->x += float(across);
  if (_vert) scrollContent->y += float(down);
  return true;
}

}  // namespace quennary
