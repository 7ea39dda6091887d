#include "game/toolkit/kinetic_content.h"

#include "display/engine.h"
#include "game/global.h"

namespace quennary {
namespace {

constexpr float kSlip = 7;  // a shorter way is still a tap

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
}

bool KineticContent::pulls(const TouchEvent& event) {
  const std::vector<const Touch*> all = fingers();
  const auto touch =
      std::find_if(all.begin(), all.end(), [&](const Touch* each) { return each->id == event.changed.id; });
  if (touch == all.end()) return false;
  if ((*touch)->claimed) return (*touch)->target.lock() == scrollContent;
  // Two fingers always mean the content itself.
  if (all.size() < 2 && ((*touch)->place - began_).length() < kSlip) return false;
  stage()->claim(event.changed.id, scrollContent);
  if (movedScope_.empty())
    Global::engine->clock.after(movedScope_, 100ms, [this] { moved_ = !fingers().empty(); });
  return true;
}

void KineticContent::damp() {
  if (_horz) _moveDelta.x *= 0.8;
  if (_vert) _moveDelta.y *= 0.8;
}

}  // namespace quennary
