#include "game/windows/gamepad/navigation.h"

#include <algorithm>

#include "display/engine.h"
#include "game/core/angles.h"
#include "game/core/global.h"

namespace quennary {
namespace {

using Element = GamePadNavigationHelper::Element;

constexpr float kLeastDeflection = 0.9f, kStickLengthFactor = 0.3f;

bool shown(const Element& record) {
  return record.element && record.element->visible && record.element->alpha > 0;
}

Point wholePixels(Point point) { return {std::floor(point.x), std::floor(point.y)}; }

Point positionOf(const Element& record) {
  const DisplayObject& element = *record.element;
  const Point own{element.x, element.y};
  return (element.parent() ? element.parent()->toStage(own) : own) + record.offset;
}

/// Lower is better: the angle between the two vectors in whole degrees, plus the weighted distance.
double scoreOf(Point direction, Point way, float lengthFactor) {
  const double turn =
      MathUtils::simplifyRadian(std::atan2(way.y, way.x) - std::atan2(direction.y, direction.x));
  return std::round(std::abs(turn) * MathUtils::RAD_TO_DEG) + way.length() * lengthFactor;
}

}  // namespace

void GamePadNavigationHelper::addDPadControll(const DisplayObjectPtr& parent, Elements elements,
                                              GamepadControllInput::Icon icon,
                                              std::function<void(const DisplayObjectPtr&)> changed) {
  removeDPadControll();
  if (elements.empty() || !Global::gamepad->hasGamePad()) return;
  parent_ = parent;
  elements_ = std::move(elements);
  changed_ = std::move(changed);
  Global::gamepad->addTriggerIcon(parent, "dpad_all", icon);
  const std::pair<const char*, Point> directions[] = {
      {"dpad_up", {0, -2}}, {"dpad_down", {0, 2}}, {"dpad_left", {-2, 0}}, {"dpad_right", {2, 0}}};
  for (const auto& [action, direction] : directions)
    Global::gamepad->addButtonTrigger(dpad_, action, [this, way = direction](bool pressed) {
      if (pressed)
        nearestElementFromVector(way, elements_, std::bind_front(&GamePadNavigationHelper::focus, this));
    });
  const auto first = std::ranges::find_if(elements_, &Element::autoActivate);
  current_ = first == elements_.end() ? elements_.front() : *first;
  reference_ = wholePixels(positionOf(current_));
  focus(Element(current_), {});
}

void GamePadNavigationHelper::addListControll(const DisplayObjectPtr& parent,
                                              std::function<Elements()> list) {
  removeDPadControll();
  if (!Global::gamepad->hasGamePad()) return;
  parent_ = parent;
  Global::gamepad->addTriggerIcon(parent, "dpad_all", {.highlight = true});
  for (const bool forwards : {true, false})
    Global::gamepad->addButtonTrigger(
        dpad_, forwards ? "dpad_right" : "dpad_left", [this, list, forwards](bool pressed) {
          if (!pressed) return;
          Elements elements = list();
          if (!forwards) std::ranges::reverse(elements);
          stepInList(
              elements, [this](const Element& next, const Element&) { focus(next, {}); }, false, forwards);
        });
}

void GamePadNavigationHelper::removeDPadControll() {
  elements_.clear();
  Global::gamepad->removeTriggerIcon(std::exchange(parent_, {}).lock());
  Global::gamepad->removeGpuTrigger(std::exchange(focused_, {}).lock());
  dpad_.reset();
}

void GamePadNavigationHelper::focus(const Element& next, const Element& previous) {
  GamepadControllInput& gamepad = *Global::gamepad;
  // Another binding, such as that of a dialog on top, has taken the confirm button.
  if (previous.element && previous.element != gamepad.getCurrentActionDisplay("action_down")) return;
  gamepad.removeGpuTrigger(std::exchange(focused_, next.element).lock());
  gamepad.addGpuTrigger(dpad_, next.element, "action_down", next.callback);
  if (const auto changed = changed_) changed(next.element);
}

void GamePadNavigationHelper::nearestElementFromVector(Point direction, const Elements& elements,
                                                       const Moved& moved, std::optional<Point> start) {
  if (elements.empty() || guarded_) return;
  if (!reference_) reference_ = wholePixels(start.value_or(positionOf(elements.front())));
  const Element* best = nullptr;
  double lowest = 0;
  for (const Element& record : elements) {
    if (!shown(record)) continue;
    const Point position = positionOf(record);
    if (wholePixels(position) == *reference_ || record.element == current_.element) {
      current_ = record;
      continue;
    }
    const double score = scoreOf(direction, position - *reference_, lengthFactorNearestItem);
    if (best && score >= lowest) continue;
    best = &record;
    lowest = score;
  }
  if (best) moveTo(*best, positionOf(*best), moved);
}

void GamePadNavigationHelper::nearestElement(
    const std::vector<DisplayObjectPtr>& displays, Point start,
    const std::function<void(const DisplayObjectPtr&, const DisplayObjectPtr&)>& moved) {
  const Point stick{Global::gamepad->getInputValue("stick_left_x"),
                    Global::gamepad->getInputValue("stick_left_y")};
  if (stick.length() < kLeastDeflection || guarded_) return;
  if (!reference_) reference_ = wholePixels(start);
  DisplayObjectPtr best;
  double lowest = 0;
  for (const DisplayObjectPtr& display : displays) {
    const Point position{display->x, display->y};
    if (wholePixels(position) == *reference_) {
      current_ = {display};
      continue;
    }
    const double score = scoreOf(stick, position - *reference_, kStickLengthFactor);
    if (best && score >= lowest) continue;
    best = display;
    lowest = score;
  }
  if (!best || best == current_.element) return;
  moveTo({best}, {best->x, best->y},
         [&](const Element& now, const Element& before) { moved(before.element, now.element); });
}

void GamePadNavigationHelper::moveTo(const Element& next, Point position, const Moved& moved) {
  guarded_ = true;
  reference_ = wholePixels(position);
  Global::engine->clock.after(guard_, 200ms, [this] { guarded_ = false; });
  const Element previous = std::exchange(current_, next);
  moved(Element(next), previous);  // a copy, since the callback may drop the elements
}

void GamePadNavigationHelper::nextElementFromList(const Elements& elements, const Moved& moved, bool clear) {
  stepInList(elements, moved, clear, true);
}

void GamePadNavigationHelper::previousElementFromList(const Elements& elements, const Moved& moved,
                                                      bool clear) {
  stepInList(elements, moved, clear, false);
}

void GamePadNavigationHelper::stepInList(const Elements& elements, const Moved& moved, bool clear,
                                         bool forwards) {
  if (std::ranges::none_of(elements, shown)) return;
  if (std::exchange(forwards_, forwards) != forwards || clear) list_.clear();
  const auto dropIfFirst = [this](const Element& record) {
    if (!list_.empty() && list_.front().element == record.element) list_.pop_front();
  };
  Element next;
  while (!shown(next)) {
    if (list_.empty()) list_.assign(elements.begin(), elements.end());
    if (!forwards && list_.size() > 1 && !next.element) dropIfFirst(listElement_);
    next = list_.front();
    list_.pop_front();
    dropIfFirst(next);
  }
  const Element previous = std::exchange(listElement_, next);
  moved(next, previous);
}

void GamePadNavigationHelper::calculateRotationFrameChanges(double x, double y,
                                                            const std::function<void(int)>& rotated,
                                                            const std::function<void(double)>& deflected,
                                                            int steps) {
  const double speed = std::hypot(x, y), angle = std::atan2(y, x) * MathUtils::RAD_TO_DEG;
  if (std::exchange(lastAngle_, angle) != angle && deflected) deflected(speed);
  const int step = int(std::ceil((angle < 0 ? angle + 360 : angle) / (360.0 / steps))) - 1;
  if (step < 0 || step >= steps || speed < GamepadControllInput::DEADZONE_SENSITIVITY) return;
  if (std::exchange(lastStep_, step) != step && rotated) rotated(step);
}

}  // namespace quennary
