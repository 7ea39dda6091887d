#include "game/space/hud/radar/minimap_marker.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/random.h"
#include "controls/theme.h"
#include "display/engine.h"
#include "display/shape.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/windows/toolkit/art.h"

namespace quennary {
namespace {

constexpr float kAsteroidArt = 48, kWobbleScale = 1.3f, kFoeFrame = 0.85f;
constexpr float kDegree = std::numbers::pi_v<float> / 180;

bool isHostileKind(std::string_view kind) {
  const int faction = Global::basePlayer->getFactionId();
  return kind == "RADARMARKER_etower" || kind == "pirate_outpost" ||
         kind.starts_with(faction == 1 ? "green_" : "red_");
}

/// Puts a model with its middle on the holder's origin, in place of what was there.
DisplayObjectPtr showArt(Container& holder, std::string_view model, bool hostile) {
  holder.clear();
  const DisplayObjectPtr art = holder.add(Global::models->getDisplay(model));
  art->centrePivot();
  art->moveTo(0, 0);
  if (!hostile) return art;
  const float reach = art->width() * kFoeFrame;
  const auto frame = make<Shape>();
  frame->fill(0, 0.5f).outline(1.2f).polygon({{0, -reach}, {reach, 0}, {0, reach}, {-reach, 0}});
  holder.insert(frame, 0);
  return art;
}

void drawArea(Container& holder, const std::string& pattern, const Value& ellipse, float mapSize) {
  const float width = std::trunc(float(ellipse.at(2).real()) / MinimapMarker::SIZE * mapSize);
  const float height = std::trunc(float(ellipse.at(3).real()) / MinimapMarker::SIZE * mapSize);
  const float side = std::max(width, height);
  if (!(width >= 1 && height >= 1 && side < MinimapMarker::SIZE)) return;
  const auto patch = holder.add(make<Container>());
  const auto tiles = patch->add(widgetImage(pattern));
  tiles->setTiles();
  tiles->setSize(side, side);
  tiles->moveTo(-side / 2, -side / 2);
  const auto outline = make<Shape>();
  outline->ellipse({}, {width / 2, height / 2});
  outline->rotation = float(ellipse.at(4).real()) * kDegree;
  patch->setMask(outline);
  // The pattern alone is too sparse to show where a small area ends.
  const auto rim = holder.add(make<Shape>());
  rim->fill(kWhite, 0.08f).outline(1, kWhite, 0.35f).ellipse({}, {width / 2, height / 2});
  rim->rotation = outline->rotation;
}

}  // namespace

MinimapMarker::MinimapMarker(std::string_view kind, const Vector2D& position, WithoutArt)
    : type(kind), position_(position) {
  display_->name = Name(type);
  container_->name = Name(type);
  updatePosition();
}

MinimapMarker::MinimapMarker(std::string_view kind, const Vector2D& position, const Options& options)
    : MinimapMarker(kind, position, WithoutArt{}) {
  if (!options.nickName.empty()) {
    label_ = theme::label(options.nickName, theme::text(16, kWhite, Align::centre));
    label_->pivotX = label_->width() / 2;
    setLabelColor(options.nickColor);
  }
  changeDisplay(kind, options.fullModel);
  static Random chance;
  if (options.randomRotation) displayFull_->rotation = float(chance.real()) * 360 * kDegree;
  if (type == "player") Global::engine->motion.tween(wobble_, display_, 1).to("scale", kWobbleScale).yoyo();
}

void MinimapMarker::updatePosition(double rotation) {
  if (!display_) return;
  const Point part = position_.toPoint() * (1 / SIZE);
  display_->moveTo(part.x * kRadarSize, part.y * kRadarSize);
  container_->moveTo(part.x * kOverviewSize, part.y * kOverviewSize);
  if (rotation == -1 || !displayFull_) return;
  displayFull_->rotation = float(rotation);
  if (type == "player") markerDisplay_->rotation = float(rotation);
}

void MinimapMarker::changeDisplay(std::string_view kind, std::string_view fullModel) {
  if (!display_) return;
  type = kind;
  display_->name = Name(type);
  container_->name = Name(type);
  const bool hostile = isHostileKind(type);
  // The name of a rock's art comes from the server, which may know more materials than the content does.
  const bool fixed = Global::models->has(fullModel);
  markerDisplay_ = showArt(*display_, "marker_" + type, hostile);
  displayFull_ = showArt(*container_, fixed ? std::string(fullModel) : "bigmarker_" + type, hostile);
  if (type == "asteroid" && fixed) displayFull_->setScale(kAsteroidArt / displayFull_->localBounds().width);
  if (!label_) return;
  label_->y = container_->localBounds().bottom() + 1;
  container_->add(label_);
}

void MinimapMarker::setLabelColor(Rgb color) {
  if (label_) label_->setColor(color > 0 ? color : kWhite);
}

void MinimapMarker::setAlpha(float alpha) {
  if (!display_) return;
  for (Container* const holder : {display_.get(), container_.get()}) {
    holder->alpha = alpha;
    holder->visible = alpha > 0;
  }
}

void MinimapMarker::clear() {
  if (!display_) return;
  wobble_.reset();
  std::exchange(display_, nullptr)->removeFromParent();
  std::exchange(container_, nullptr)->removeFromParent();
  markerDisplay_ = displayFull_ = label_ = nullptr;
}

AreasMinimapMarkers::AreasMinimapMarkers(std::string_view kind, const Vector2D& position, const Value& data)
    : MinimapMarker(kind, position, WithoutArt{}) {
  drawArea(*getNormalDisplay(), "marker_" + type, data["ellipse"], kRadarSize);
  drawArea(*getFullDisplay(), "bigmarker_" + type, data["ellipse"], kOverviewSize);
}

}  // namespace quennary
