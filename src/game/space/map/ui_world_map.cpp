#include "game/space/map/ui_world_map.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "controls/press.h"
#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/storage/local_cache.h"
#include "game/assets/textures/global_assets.h"
#include "game/assets/textures/texture_library.h"
#include "game/core/global.h"
#include "game/core/keyboard.h"
#include "game/player/base_player.h"
#include "game/social/alliances/space/stock_windows.h"
#include "game/space/travel/entry.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/tutorial.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr Point kCellStep{125.6f, 145.6f};  // every second column lies half a row higher
constexpr int kFirstColumn = -3, kFirstRow = -5;
constexpr float kLeastZoom = 0.6f, kMostZoom = 1.6f, kJumpZoom = 4.5f;
constexpr float kTouchZoom = 1.05f;   // names can be read on a phone, and cells are larger than a finger
constexpr float kNebulaReach = 2.1f;  // in sizes of its territory
constexpr float kParallax = 0.2f;
constexpr Point kMapDrawnFor{1024, 700};
constexpr Point kMapMargin{70, 80};  // kept free for the buttons and labels when the map opens

constexpr char kStartersRoad[] = "unicorn_only";  // the one label of a road that has a model

/// The labels of the territories, and over which places of the content they stand.
constexpr std::pair<const char*, float> kZoneLabels[] = {
    {"territories/zonelabel_1", 1150}, {"territories/zonelabel_2", 2100}, {"territories/zonelabel_3", 1700}};

/// Each part keeps to its edge of the screen.
constexpr struct {
  const char* part;
  Point align;
} kMapAnchors[] = {{"btn", {0, 0}},     {"mypositionbtn", {1, 0}}, {"infobtn", {1, 0}},
                   {"hint", {0.5f, 0}}, {"zoomslider", {1, 0.5f}}, {"territories", {0, 1}}};

/// The other blocks are the sector's own refusals.
constexpr struct {
  MapBlock block;
  const char* key;
} kBlockHints[] = {{MapBlock::beforeMining, "worldmap.blocked.tutorial"},
                   {MapBlock::notOfLesson, "station.opens_later.text"},
                   {MapBlock::mission, "worldmap.blocked.mission"},
                   {MapBlock::groups, "worldmap.blocked.groups"},
                   {MapBlock::filter, "worldmap.blocked.filter"}};

Point middleOf(const Sector& sector) {
  const int column = sector.getMapX() - kFirstColumn, row = sector.getMapY() - kFirstRow;
  return {float(column) * kCellStep.x, (float(row) - (column % 2 ? 0.5f : 0)) * kCellStep.y};
}

}  // namespace

UIWorldMap::UIWorldMap(Engine& engine, MapOpening opening)
    : engine_(engine), opening_(std::move(opening)), ground_(add(make<Quad>(1.f, 1.f, 0x070D18))) {
  name = "worldmap";
  addCells();
  addScenery();
  addRoads();
  area_ = add(make<KineticScrollAreaGpu>(content_, Rect{}, bounds_));
  addButtons();
  refresh();
  resize();

  const std::string here = Global::world->sector.getCurrent()->getName();
  if (UISectorItem* const cell = cellOf(here)) cell->isCurrentPosition(true);
  const UISectorItem* focus = cellOf(firstFocus(here, opening_, MapPilot::current()));
  showFirst(focus ? focus : ownCell());
  if (const UISectorItem* const goal = cellOf(opening_.tutorialSector)) {
    // The box stands on the side of the middle, or it would reach beyond the screen.
    const auto side =
        goal->x < bounds_.centre().x ? TutorialUIArrowGpu::RIGHT_DOWN : TutorialUIArrowGpu::BOTTOM_LEFT;
    const std::string& text = opening_.arrowText;
    arrow_.showInDisplay(text.empty() ? "tutorialarrow.selectjumpdestination.text" : text, *this, 0, 0, side,
                         true);
  }

  if (opening_.mode == MapOpening::Mode::select) showHint(Global::_ln("worldmap.select.hint"), false);
  if (!opening_.reason.empty()) showHint(Global::_ln(opening_.reason), true, false);

  Global::keyboard->lock(scope_);
  engine.layout.connect(scope_, [this] {
    resize();
    followContent();
  });
  engine.clock.every(scope_, 1s, [this] { refresh(); });  // for the countdowns of locks
  static const std::vector<std::string> ground = {"/game/worldmap_starbg.atf"};
  Global::assets->loadAssets(scope_, ground, [this] {
    stars_ = make<Image>(Global::assets->getTexture("worldmap_starbg"));
    Global::assets->removeAssets(ground);  // it lives as long as the image
    stars_->touchable = false;
    stars_->setTiles();
    insert(stars_, indexOf(*ground_) + 1);
    engine_.motion.tween(scope_, stars_, 0.4).from("alpha", 0);
  });
}

void UIWorldMap::addCells() {
  grounds_ = content_->add(make<Container>());
  grounds_->touchable = false;
  for (const SectorPtr& sector : Global::world->sector.getSectorList()) {
    if (!isOnMap(sector->getData())) continue;
    const Point middle = middleOf(*sector);
    const auto cell = content_->add(make<UISectorItem>(sector, middle, *grounds_));
    cells_[sector->getName()] = cell;
    const Rect place{middle.x - kCellStep.y / 2, middle.y - kCellStep.y / 2, kCellStep.y, kCellStep.y};
    bounds_ = bounds_.joined(place);
    Rect& territory = territories_[std::clamp(sector->getOwnerFaction(), 0, 2)];
    territory = territory.joined(place);
    onPress(scope_, *cell, [this, cell = cell.get()] { onTap(*cell); });
  }
}

/// A nebula lies behind each territory, and a home world beside that of each faction.
void UIWorldMap::addScenery() {
  const auto scenery = make<Container>();
  scenery->touchable = false;
  content_->insert(scenery, 0);
  const auto show = [this](const std::shared_ptr<Container>& place, const std::string& picture, Point size) {
    Global::textures->createAtlas(scope_, picture, [this, place, size](const FramesPtr& frames) {
      const auto image = place->add(make<Image>(frames->front()));
      image->centrePivot();
      if (size.x > 0) image->setSize(size.x, size.y);
      engine_.motion.tween(scope_, image, 0.6).from("alpha", 0);
    });
  };
  for (size_t owner = 0; owner < std::size(territories_); ++owner) {
    const Rect& territory = territories_[owner];
    const auto place = scenery->add(make<Container>());
    place->moveTo(territory.centre().x, territory.centre().y);
    show(place, fmt::format("map_nebula{}", owner), Point{territory.width, territory.height} * kNebulaReach);
  }
  const auto worlds = scenery->add(Global::models->getClip("UI_WORLDMAP_WORLDS"));
  worlds->moveTo(bounds_.centre().x, bounds_.centre().y);
  for (const char* world : {"map_world1", "map_world2"}) show(worlds->get<Container>(world), world, {});
}

/// Roads bridge the gaps between the cells and lie below them, so that they cover no name.
void UIWorldMap::addRoads() {
  auto frames = Global::models->getCollection("jumpconnectionAnimation");
  const FrameClip::Frames back(frames.rbegin(), frames.rend());
  frames.insert(frames.end(), back.begin(), back.end());
  for (const auto& road : Global::world->sector.getJumpgateConnections()) {
    const UISectorItem *from = cellOf(road.start), *to = cellOf(road.end);
    if (!from || !to) continue;
    const auto way = grounds_->add(make<FrameClip>(frames, 12));
    way->centrePivot();
    way->moveTo((from->x + to->x) / 2, (from->y + to->y) / 2);
    way->rotation = std::atan2(to->y - from->y, to->x - from->x);
    if (road.label.empty()) way->alpha = 0.7f;
    if (road.label == kStartersRoad) {
      const auto label = content_->add(Global::models->getClip(kStartersRoad));
      label->text("level")->setText(std::to_string(kStarterSectorLevel));
      label->touchable = false;
      label->moveTo(way->x, way->y);
    }
    if (road.faction == Global::basePlayer->getFactionId())
      engine_.motion.add(way);
    else
      way->alpha = 0.4f;
  }
}

void UIWorldMap::addButtons() {
  buttons_ = add(Global::models->getClip("UI_WORLDMAP"));
  for (const auto& anchor : kMapAnchors) {
    const DisplayObjectPtr part = buttons_->part(anchor.part);
    drawn_[anchor.part] = {part->x, part->y};
  }
  for (const char* part : {"territories", "hint"}) buttons_->part(part)->touchable = false;
  buttons_->part("hint")->visible = false;
  buttons_->part("btn")->visible = opening_.tutorialSector.empty();
  buttons_->part("zoomslider")->visible = !Device::current().touch;
  onPress(scope_, *buttons_->part("infobtn"), [] { UITutorial::get().show("galaxymap", true, true); });
  onPress(scope_, *buttons_->part("btn"), [this] { close(); });
  // A few sectors, like that of the first flight, are on no map.
  const auto here = cellOf(Global::world->sector.getCurrent()->getName());
  buttons_->part("mypositionbtn")->visible = here != nullptr;
  onPress(scope_, *buttons_->part("mypositionbtn"), [this] { tweenTo(ownCell()); });
  onPress(scope_, *buttons_->part("zoomslider/zoomup"), [this] { zoom(0.8f); });
  onPress(scope_, *buttons_->part("zoomslider/zoomdown"), [this] { zoom(1.2f); });
}

void UIWorldMap::close() {
  if (leaving_ || !opening_.tutorialSector.empty()) return;
  const auto tell = closed;  // it may destroy the map
  tell();
}

void UIWorldMap::onTap(const UISectorItem& cell) {
  if (leaving_) return;
  if (cell.block() != MapBlock::none) return explainBlock(cell);
  if (opening_.mode == MapOpening::Mode::view) return showHint(Global::_ln("taskhelp.jump.text"), false);
  const Sector& sector = cell.sector();
  if (sector.refusalOf(ownVisitor()) == SectorRefusal::locked)
    return Global::gpuUI->get<UIDecodeJumpgateLock>().show(sector);
  if (!warnOfEmptySector(sector)) pick(sector);
}

void UIWorldMap::pick(const Sector& sector) const {
  const auto tell = picked;  // it may destroy the map
  tell(sector);
}

/// Once for each account.
bool UIWorldMap::warnOfEmptySector(const Sector& sector) {
  constexpr char kWarning[] = "sector_fg_warning";
  if (opening_.mode != MapOpening::Mode::jump) return false;
  if (playerCounts_[sector.getName()]["playercount"].number(1) > 0) return false;
  if (!Global::cache->isFirstTime(kWarning)) return false;
  UITutorial::get().show(kWarning, true, true, false, [self = weak_from_this(), name = sector.getName()] {
    const auto map = std::static_pointer_cast<UIWorldMap>(self.lock());
    if (map && map->onStage() && !map->leaving_) map->pick(map->cellOf(name)->sector());
  });
  return true;
}

void UIWorldMap::explainBlock(const UISectorItem& cell) {
  if (&cell == ownCell()) return showHint(Global::_ln("galaxymap_context.text_0"), false);
  if (cell.block() == MapBlock::notOfLesson && !opening_.reason.empty())
    return showHint(Global::_ln(opening_.reason), true);
  for (const auto& hint : kBlockHints)
    if (hint.block == cell.block()) return showHint(Global::_ln(hint.key), true);
  showHint(textOf(cell.sector().refusalOf(ownVisitor())), true);
}

void UIWorldMap::showHint(const std::string& text, bool blocked, bool fades) {
  buttons_->part("hint/lock")->visible = blocked;
  buttons_->text("hint/label")->setText(text);
  const DisplayObjectPtr hint = buttons_->part("hint");
  hint_.reset();
  hint->visible = true;
  hint->alpha = 1;
  if (!fades) return;
  engine_.motion.tween(hint_, hint, 0.3).delay(3.5).to("alpha", 0).then([hint] { hint->visible = false; });
}

void UIWorldMap::resize() {
  const Rect view{0, 0, engine_.stage->stageWidth(), engine_.stage->stageHeight()};
  const float scale = Global::resizer->globalScale();
  if (view == view_ && scale == buttons_->scaleX) return;
  view_ = view;
  ground_->setSize(view.width, view.height);
  const Point middle = area_->middle();
  area_->resize(0, 0, int(view.width), int(view.height));
  area_->setZoom(kLeastZoom * scale, kMostZoom * scale);
  area_->zoomTo(fittingZoom(), view_.centre());
  area_->showMiddle(middle);
  buttons_->setScale(scale);
  for (const auto& [part, align] : kMapAnchors)
    buttons_->part(part)->moveTo(drawn_[part].x + (view.width / scale - kMapDrawnFor.x) * align.x,
                                 drawn_[part].y + (view.height / scale - kMapDrawnFor.y) * align.y);
}

/// The stars, the territories' labels and the tutorial's arrow move with the map.
void UIWorldMap::followContent() {
  const Matrix toScreen = content_->matrix();
  if (stars_) {
    const Point drift = toScreen(bounds_.centre()) * kParallax;
    stars_->setSize(view_.width, view_.height);
    stars_->setTileOffset(-drift.x, -drift.y);
  }
  for (const auto& [label, x] : kZoneLabels)
    buttons_->part(label)->x = toScreen(Point{x, 0}).x / buttons_->scaleX;
  if (const UISectorItem* goal = arrow_.isVisible() ? cellOf(opening_.tutorialSector) : nullptr) {
    const Point tip = toScreen(Point{goal->x, goal->y - kCellStep.y / 4});
    arrow_.setPosition(int(tip.x), int(tip.y));
  }
}

Point UIWorldMap::room() const {
  return Point{view_.width, view_.height} - kMapMargin * (2 * Global::resizer->globalScale());
}

/// Shows as much of the world as can be read.
float UIWorldMap::fittingZoom() const {
  const float scale = Global::resizer->globalScale();
  const float least = Device::current().touch ? kTouchZoom : kLeastZoom;
  return std::clamp(std::min(room().x / bounds_.width, room().y / bounds_.height), least * scale,
                    kMostZoom * scale);
}

/// The focus comes as near the middle as leaves no side empty.
void UIWorldMap::showFirst(const UISectorItem* focus) {
  const auto within = [zoom = area_->zoom()](float wanted, float middle, float extent, float shown) {
    const float play = std::max(0.f, (extent - shown / zoom) / 2);
    return std::clamp(wanted, middle - play, middle + play);
  };
  const Point middle = bounds_.centre(), wanted = focus ? Point{focus->x, focus->y} : middle;
  area_->showMiddle({within(wanted.x, middle.x, bounds_.width, room().x),
                     within(wanted.y, middle.y, bounds_.height, room().y)});
}

UISectorItem* UIWorldMap::cellOf(const std::string& sector) const {
  const auto found = cells_.find(sector);
  return found == cells_.end() ? nullptr : found->second.get();
}

UISectorItem* UIWorldMap::ownCell() const {
  for (const SectorPtr& sector : {Global::world->sector.getCurrent(), Global::world->sector.getHomeSector()})
    if (UISectorItem* cell = sector ? cellOf(sector->getName()) : nullptr) return cell;
  return nullptr;
}

void UIWorldMap::tweenTo(const UISectorItem* cell) {
  if (cell) area_->showMiddle({cell->x, cell->y}, 0.6);
}

void UIWorldMap::zoom(float factor) { area_->zoomTo(area_->zoom() * factor, view_.centre()); }

void UIWorldMap::showGoal(const Sector& sector) {
  leaving_ = true;
  area_->disable();
  arrow_.hide();
  buttons_->touchable = false;
  engine_.motion.tween(scope_, buttons_, 0.3).to("alpha", 0);
  const UISectorItem* goal = cellOf(sector.getName());
  for (const auto& [key, cell] : cells_) cell->isCurrentPosition(cell.get() == goal);
  tweenTo(goal);
}

void UIWorldMap::zoomOut() {
  const Point middle = view_.centre();
  area_->pivotX = area_->x = middle.x;
  area_->pivotY = area_->y = middle.y;
  engine_.motion.tween(scope_, area_, 1).to("scale", kJumpZoom / area_->zoom());
}

void UIWorldMap::updatePlayerCounts(const Value& counts) {
  playerCounts_ = counts;
  for (const auto& [sector, cell] : cells_) cell->updatePlayerCount(counts[sector]);
}

void UIWorldMap::refresh() {
  // During a jump there is no own ship for a while, whose size the rules ask for.
  if (leaving_) return;
  const MapPilot pilot = MapPilot::current();
  for (const auto& [sector, cell] : cells_) cell->setup(opening_, pilot);
}

}  // namespace quennary
