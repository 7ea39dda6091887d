#include "game/space/map/ui_world_map.h"

#include <algorithm>
#include <cmath>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/textures/global_assets.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/space/world/game_world.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/toolkit/click_and_touch.h"

namespace quennary {
namespace {

constexpr Point kStep{125.6f, 145.6f};  // from cell to cell; every second column lies half a row higher
constexpr int kFirstColumn = -3, kFirstRow = -5;
constexpr Point kMiddle{80, 85};  // of a cell
constexpr float kLeast = 0.6f, kMost = 1.6f;
constexpr float kDrift = 0.08f;  // the sky goes along that much

Point placeOf(const Sector& sector) {
  const int column = sector.getMapX() - kFirstColumn, row = sector.getMapY() - kFirstRow;
  return {float(column) * kStep.x, (float(row) - (column % 2 ? 0.5f : 0)) * kStep.y};
}

/// Raids, matches and the first lessons take place off the map.
bool onMap(const Sector& sector) {
  const std::string strategy = sector.getNPCStrategy();
  return !sector.isPVPMatchSector() && !sector.isInstanceSector() && strategy != "tuto#";
}

}  // namespace

UIWorldMap::UIWorldMap(Engine& engine, const Open& open)
    : engine_(engine), ground_(add(make<Quad>(1.f, 1.f, 0x070D18))), sky_(add(make<Container>())) {
  name = "worldmap";
  sky_->touchable = false;
  build(open);
  addRoads();
  addButtons();
  arrange();
  if (const SectorPtr here = Global::world->sector.getCurrent()) {
    if (UISectorItem* const item = itemOf(here->getName())) item->setCurrent(true);
    tweenTo(*here, 0);
  }
  engine.layout.connect(scope_, [this] { arrange(); });
  Global::assets->loadAssets(scope_, {"/game/bg_home.atf"}, [this] {
    const auto stars = sky_->add(make<Image>(Global::assets->getTexture("bg_home")));
    stars->centrePivot();
    stars->tint = 0x5A6A88;
    arrange();
  });
}

void UIWorldMap::build(const Open& open) {
  const int faction = Global::basePlayer->getFactionId();
  for (const SectorPtr& sector : Global::world->sector.getSectorList()) {
    if (!onMap(*sector)) continue;
    const Point place = placeOf(*sector);
    const auto item = content_->add(make<UISectorItem>(sector, faction, open && open(*sector)));
    item->moveTo(place.x, place.y);
    items_[sector->getName()] = item;
    bounds_ = bounds_.joined({place.x, place.y, kStep.x + 50, kStep.y});
    if (!item->open()) continue;
    item->setHandCursor(true);
    item->onTouch(scope_, [this, item = item.get()](TouchEvent& event) {
      if (event.tapped() && !area_->moved()) picked(*item->sector());
    });
  }
}

void UIWorldMap::addRoads() {
  const auto frames = Global::models->getCollection("jumpconnectionAnimation");
  for (const auto& road : Global::world->sector.getJumpgateConnections()) {
    const UISectorItem *from = itemOf(road.start), *to = itemOf(road.end);
    if (!from || !to) continue;
    const auto way = content_->add(make<FrameClip>(frames, 12));
    way->centrePivot();
    way->touchable = false;
    const Point middle = (Point{from->x, from->y} + Point{to->x, to->y}) * 0.5f + kMiddle;
    way->moveTo(middle.x, middle.y);
    way->rotation = std::atan2(to->y - from->y, to->x - from->x);
    way->alpha = road.faction == Global::basePlayer->getFactionId() ? 0.7f : 0.4f;
  }
}

void UIWorldMap::addButtons() {
  buttons_ = add(Global::models->getClip("UI_WORLDMAP"));
  for (const char* label : {"label", "sublabel", "zonelabel_1", "zonelabel_2", "zonelabel_3"})
    buttons_->part(label)->touchable = false;
  const auto on = [this](const char* button, std::function<void()> pressed) {
    const DisplayObjectPtr part = buttons_->part(button);
    part->setHandCursor(true);
    ClickAndTouchGpu::add(scope_, *part, ON_PRESSED, [pressed](TouchEvent&) { pressed(); });
  };
  on("btn", [this] { closed(); });
  on("mypositionbtn", [this] { tweenTo(*Global::world->sector.getCurrent()); });
  on("zoomslider/zoomup", [this] { zoom(0.8f); });
  on("zoomslider/zoomdown", [this] { zoom(1.2f); });
  buttons_->part("infobtn")->visible = false;
}

void UIWorldMap::arrange() {
  const float width = engine_.stage->stageWidth(), height = engine_.stage->stageHeight();
  const float scale = Global::resizer->globalScale();
  ground_->setSize(width, height);
  if (!sky_->children().empty()) {
    const DisplayObjectPtr& stars = sky_->children().front();
    stars->setScale(1.4f * std::max(width, height) / stars->localBounds().width);
    const Point middle = content_->matrix()(bounds_.centre()) - Point{width / 2, height / 2};
    const float most = 0.2f * std::max(width, height);
    stars->moveTo(width / 2 + std::clamp(middle.x * kDrift, -most, most),
                  height / 2 + std::clamp(middle.y * kDrift, -most, most));
  }
  if (const Rect view{0, 0, width, height}; !(view == view_)) {
    view_ = view;
    if (area_) area_->dispose();
    area_ = make<KineticScrollAreaGpu>(content_, view, bounds_, kLeast * scale, kMost * scale);
    insert(area_, indexOf(*sky_) + 1);
    content_->setScale(std::clamp(content_->scaleX, kLeast * scale, kMost * scale));
  }
  // Each group of buttons keeps to its edge.
  const struct {
    const char* part;
    Point align;
  } groups[] = {{"btn", {0, 0}},           {"label", {0, 0}},         {"sublabel", {0, 0}},
                {"mypositionbtn", {1, 0}}, {"zoomslider", {1, 0.5f}}, {"zonelabel_1", {0, 1}},
                {"zonelabel_2", {1, 1}},   {"zonelabel_3", {0.5f, 1}}};
  constexpr Point kDrawnFor{1024, 700};
  buttons_->setScale(scale);
  for (const auto& [name, align] : groups) {
    const DisplayObjectPtr part = buttons_->part(name);
    Point& drawn = drawn_[name];
    if (drawn == Point{}) drawn = {part->x, part->y};
    part->moveTo(drawn.x + (width / scale - kDrawnFor.x) * align.x,
                 drawn.y + (height / scale - kDrawnFor.y) * align.y);
  }
}

UISectorItem* UIWorldMap::itemOf(const std::string& name) const {
  const auto found = items_.find(name);
  return found == items_.end() ? nullptr : found->second.get();
}

void UIWorldMap::tweenTo(const Sector& sector, double seconds) {
  const UISectorItem* item = itemOf(sector.getName());
  // Some sectors are on no map: there home is shown.
  if (const SectorPtr home = item ? nullptr : Global::world->sector.getHomeSector())
    item = itemOf(home->getName());
  if (!item) return;
  const Point middle{engine_.stage->stageWidth() / 2, engine_.stage->stageHeight() / 2};
  const Point way = middle - content_->matrix()(Point{item->x, item->y} + kMiddle);
  motion_.reset();
  if (seconds <= 0) return content_->moveTo(content_->x + way.x, content_->y + way.y);
  engine_.motion.tween(motion_, content_, seconds)
      .to("x", content_->x + way.x)
      .to("y", content_->y + way.y)
      .ease(Ease::quadInOut);
}

void UIWorldMap::showGoal(const Sector& sector) {
  for (const auto& [name, item] : items_) item->setCurrent(item->sector().get() == &sector);
  tweenTo(sector);
}

void UIWorldMap::zoom(float factor) {
  const Point middle{engine_.stage->stageWidth() / 2, engine_.stage->stageHeight() / 2};
  const Point held = content_->matrix().inverse()(middle);
  const float scale = Global::resizer->globalScale();
  content_->pivotX = held.x, content_->pivotY = held.y;
  content_->moveTo(middle.x, middle.y);
  motion_.reset();
  engine_.motion.tween(motion_, content_)
      .to("scale", std::clamp(content_->scaleX * factor, kLeast * scale, kMost * scale));
}

void UIWorldMap::zoomOut() {
  zoom(1);
  motion_.reset();
  engine_.motion.tween(motion_, content_, 1).to("scale", 4.5);
}

void UIWorldMap::updatePlayerCounts(const Value& counts) {
  for (const auto& [name, item] : items_) item->updatePlayerCount(counts[name]);
}

void UIWorldMap::refresh(const Sector& sector) {
  if (UISectorItem* const item = itemOf(sector.getName())) item->refresh();
}

}  // namespace quennary
