#include "game/windows/layout/resizer.h"

#include <cmath>

#include "controls/control.h"
#include "display/engine.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr float kWidth = 1024, kHeight = 700;
constexpr float kHud = 0.9f;  // of the size of windows
constexpr float kMargin = 8, kReadable = 0.85f;

}  // namespace

Resizer::Resizer(Engine& engine) : engine_(engine) {
  engine.layout.connect(scope_, [this] { updateAlignment(); });
}

void Resizer::registerElement(const DisplayObjectPtr& display, Point align, Point offset, ScaleGroup group) {
  elements_.push_back({display, align, offset, group});
  place(elements_.back(), *display);
}

void Resizer::unregisterElement(const DisplayObject& display) {
  std::erase_if(elements_, [&](const Element& one) { return one.display.lock().get() == &display; });
}

float Resizer::globalScale() const {
  const float width = engine_.stage->stageWidth(), height = engine_.stage->stageHeight();
  return std::min(std::max(width, height) / kWidth, std::min(width, height) / kHeight);
}

float Resizer::windowScale() const {
  return Device::current().touch ? globalScale() : std::min(1.f, globalScale());
}

float Resizer::windowScale(Point size) const {
  const float room = std::min((engine_.stage->stageWidth() - 2 * kMargin) / size.x,
                              (engine_.stage->stageHeight() - 2 * kMargin) / size.y);
  return std::max(windowScale(), std::min(room, kReadable));
}

void Resizer::updateAlignment() {
  std::erase_if(elements_, [](const Element& one) { return one.display.expired(); });
  for (size_t i = 0; i < elements_.size(); ++i)
    if (const DisplayObjectPtr display = elements_[i].display.lock()) place(elements_[i], *display);
}

void Resizer::place(const Element& element, DisplayObject& display) const {
  if (auto* control = dynamic_cast<Control*>(&display)) control->validate();
  const Rect bounds = display.localBounds();  // with its shadow, which may begin left of its corner
  const bool window = element.group == SCALEGROUP_WINDOW && element.align.x == ALIGN_CENTER.x &&
                      element.align.y == ALIGN_CENTER.y;
  const float scale = window ? windowScale({bounds.width, bounds.height})
                             : windowScale() * (element.group == SCALEGROUP_HUD ? kHud : 1);
  const Point corner{engine_.stage->stageWidth() * element.align.x,
                     engine_.stage->stageHeight() * element.align.y};
  display.setScale(scale);
  // On whole units, or letters and lines get blurred.
  display.moveTo(
      std::round(corner.x - (bounds.x + bounds.width * element.align.x - element.offset.x) * scale),
      std::round(corner.y - (bounds.y + bounds.height * element.align.y - element.offset.y) * scale));
}

}  // namespace quennary
