#include "game/windows/layout/resizer.h"

#include <cmath>

#include "controls/control.h"
#include "display/engine.h"
#include "game/core/device_size.h"

namespace quennary {
namespace {

constexpr float kMargin = 8;        // that a window leaves to the edges of the screen
constexpr float kReadable = 0.85f;  // below this scale the words of a window get hard to read

std::optional<float> groupFactor(ScaleGroup group) {
  const Device& device = Device::current();
  const int sizeClass = deviceSize();
  const float window = sizeClass == 1 || sizeClass == 4 ? 0.9f : 1;
  const int longer = std::max(device.screenWidth, device.screenHeight);
  switch (group) {
    case SCALEGROUP_WINDOW:
      return window;
    case SCALEGROUP_HUD:
      return device.touch ? window : 0.9f;
    case SCALEGROUP_STATION_MENU:
      return 1.0666666f;
    case SCALEGROUP_WINDOW_LOGIN:
      return 1.02f;
    case SCALEGROUP_ORIGINAL:
      return 1.f;
    case SCALEGROUP_STATION_AMMO:
      if (sizeClass < 4) return 0.8f;
      return longer < 1405 ? 0.75f : longer < 1600 ? 0.9f : 1;
    default:
      return std::nullopt;
  }
}

}  // namespace

Resizer::Resizer(Engine& engine) : engine_(engine) {
  engine.stage->resized.connect(scope_, [this] { recompute(); });
  engine.layout.connect(scope_, [this] { placeChanged(); });
  recompute();
}

void Resizer::recompute() {
  const float width = engine_.stage->stageWidth(), height = engine_.stage->stageHeight();
  if (width <= 0 || height <= 0) return;
  size_ = {width, height};
  updateAlignment();
  resize();
}

void Resizer::setMinWidth(int width) {
  minWidth_ = float(width);
  recompute();
}

Rect Resizer::getRealResolution() const {
  const Device& device = Device::current();
  if (!device.touch) return engine_.stage->localBounds();
  const auto [shorter, longer] = std::minmax(device.screenWidth, device.screenHeight);
  return {0, 0, float(longer), float(shorter)};
}

float Resizer::globalScale() const { return std::min(globalScaleX(), size_.y / MIN_SCREEN_HEIGHT_BIG); }

float Resizer::getUpScale(float minWidth, float minHeight) const {
  return std::min(engine_.stage->stageWidth() / minWidth, engine_.stage->stageHeight() / minHeight);
}

float Resizer::scaleOf(ScaleGroup group) const {
  const std::optional<float> factor = groupFactor(group);
  if (!factor) return 1;
  const float scale = *factor * (group == SCALEGROUP_STATION_MENU ? globalScaleX() : globalScale());
  return group == SCALEGROUP_HUD && !Device::current().touch ? std::min(scale, 1.f) : scale;
}

float Resizer::readableScale(Point size, float wanted) const {
  if (size.x <= 0 || size.y <= 0) return wanted;
  const float room = std::min((engine_.stage->stageWidth() - 2 * kMargin) / size.x,
                              (engine_.stage->stageHeight() - 2 * kMargin) / size.y);
  return room > 0 ? std::min(room, std::max(wanted, kReadable)) : wanted;
}

void Resizer::registerElementGpu(const DisplayObjectPtr& display, const Placement& placement) {
  add({.display = display, .placement = placement});
}

void Resizer::registerElement(const DisplayObjectPtr& display, Point align, Point offset, ScaleGroup group,
                              std::optional<Point> bound, bool scale, bool fixed) {
  add({.display = display, .placement = {align, offset, group, bound, scale}, .classic = true});
  if (fixed) unregisterElement(*display);
}

void Resizer::add(Element element) {
  unregisterElement(*element.display.lock());
  place(element);
  elements_.push_back(std::move(element));
}

void Resizer::unregisterElement(const DisplayObject& display) {
  std::erase_if(elements_, [&](const Element& one) { return one.display.lock().get() == &display; });
}

void Resizer::setTweenOffset(const DisplayObject& display, Point offset) {
  for (Element& element : elements_) {
    if (element.display.lock().get() != &display) continue;
    element.tweenOffset = offset;
    return place(element);
  }
}

void Resizer::updateAlignment() {
  for (Element& element : elements_) element.placed.reset();
  placeChanged();
}

void Resizer::placeChanged() {
  std::erase_if(elements_, [](const Element& one) { return one.display.expired(); });
  // By index: laying a control out may register further objects.
  for (size_t i = 0; i < elements_.size(); ++i) {
    if (auto* control = dynamic_cast<Control*>(elements_[i].display.lock().get())) control->validate();
    if (i < elements_.size()) place(elements_[i]);
  }
}

void Resizer::place(Element& element) const {
  const DisplayObjectPtr display = element.display.lock();
  if (!display) return;
  const auto& [align, offset, group, bound, scaled] = element.placement;
  Rect area;
  if (bound) {
    area = {0, 0, bound->x, bound->y};
  } else if (align != ALIGN_TOP_LEFT) {
    // A shadow may begin left of the origin; at the left and the upper edge the origin itself counts.
    area = display->localBounds();
    if (align.x == 0) area.x = 0;
    if (align.y == 0) area.y = 0;
  }
  float scale = element.classic && !groupFactor(group) ? globalScale() : scaleOf(group);
  if (align == ALIGN_CENTER && (group == SCALEGROUP_WINDOW || group == SCALEGROUP_WINDOW_LOGIN))
    scale = readableScale({area.width, area.height}, scale);
  const float shown = scaled ? scale : display->scaleX;
  const Point corner{area.x + area.width * align.x, area.y + area.height * align.y};
  const Point anchor{engine_.stage->stageWidth() * align.x, engine_.stage->stageHeight() * align.y};
  const Point at = anchor + offset * scale - corner * shown + element.tweenOffset;
  const Rect placed{std::round(at.x), std::round(at.y), scale, scale};
  if (std::exchange(element.placed, placed) == placed) return;
  if (scaled) display->setScale(scale);
  display->moveTo(placed.x, placed.y);
}

Matrix Resizer::fitIntoRect(DisplayObject& display, const Rect& area, bool fill, bool apply) {
  const Rect natural = display.localBounds();
  if (natural.width <= 0 || natural.height <= 0) return display.matrix();
  const float across = area.width / natural.width, down = area.height / natural.height;
  const float scale = fill ? std::max(across, down) : std::min(across, down);
  const Point corner = area.centre() - natural.centre() * scale;
  const Matrix matrix{scale, 0, 0, scale, corner.x, corner.y};
  if (apply) display.setMatrix(matrix);
  return matrix;
}

}  // namespace quennary
