#include "game/space/hud/radar/minimap.h"

#include <algorithm>

#include "controls/theme.h"
#include "display/engine.h"
#include "game/assets/language/localization.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/core/keyboard.h"
#include "game/social/alerts/alert_hud.h"
#include "game/space/hud/radar/minimap_marker.h"
#include "game/space/hud/radar/outpost_panel.h"
#include "game/space/hud/shared/hud_widgets.h"
#include "game/space/hud/shared/own_ship.h"
#include "game/space/map/world_map.h"
#include "game/space/outposts/waves/wave_timer.h"
#include "game/space/world/game_world.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "platform/page.h"

namespace quennary {
namespace {

constexpr float kOverviewSide = 524, kShrunkSide = 148, kLegendSlide = 340;
constexpr Placement kOverviewPlace{ALIGN_CENTER, {}, SCALEGROUP_WINDOW, Point{kOverviewSide, kOverviewSide}};
constexpr int kOpenSectorSize = 417;
constexpr double kGrowSeconds = 0.5, kLegendSeconds = 0.3, kSlideVolume = 0.8;

constexpr const char* kLegendEntries[] = {
    "player",         "station",    "jumpgate",    "astroid",   "factionplayer", "groupplayer", "npc",
    "factionoutpost", "npcoutpost", "battlestars", "asreroids", "magnetic",      "mist"};
constexpr const char* kInfoPanels[] = {"legend/minimapinfo/", "legend/outpostinfo/"};

/// The overview's layer of each kind of marker. All other kinds are on the radar only.
constexpr std::pair<std::string_view, size_t> kOverviewLayers[] = {
    {"player", 2},        {"npc", 1},           {"green_netplayer", 1},  {"red_netplayer", 1},
    {"fightgroup", 1},    {"green_outpost", 1}, {"green_battlestar", 1}, {"red_battlestar", 1},
    {"red_outpost", 1},   {"belt_asteroid", 1}, {"belt_magnetic", 1},    {"belt_mist", 1},
    {"storm", 0},         {"asteroid", 0},      {"station", 0},          {"jumpgate", 0},
    {"pirate_outpost", 0}};

}  // namespace

UIMiniMap::UIMiniMap() : UIElementGpu("UI_MINIMAP"), outpost_(std::make_unique<OutpostPanel>(ui)) {
  name = "minimap";
  waveTimer_ = std::make_unique<UIWaveTimer>(ui->clip("wavedisplay"));
  alertInfo_ = std::make_unique<UIAlertInfo>(getAlertDisplay(), ui->clip("factionstatuschanged"));
  for (const char* part : {"overlay", "legend/bg"}) setVisible(part, false);
  radar_ = ui->get<Container>("radarcontainer");
  radar_->touchable = false;
  ui->part("legend/bg")->pivotY = kLegendSlide;
  buildOverview();
  showLegendEntries(false);
  button("trigger", [this] { toggle(); });
  button("btn2", [this] {
    if (open_) toggle();
    Global::map->showFullMap();
  });
  listen();
  onSectorChange();
  for (const auto& entity : Global::world->entities.getEntityList()) addMarker(entity->marker());
}

UIMiniMap::~UIMiniMap() = default;

void UIMiniMap::buildOverview() {
  outer_->name = "sectormap";
  overview_ = holder_->add(Global::models->getClip("UI_SPACE_MINIMAPBG"));
  holder_->setFadesWhole(true);
  const auto markers = overview_->get<Container>("container");
  markers->touchable = false;
  for (auto& layer : layers_) layer = markers->add(make<Container>());
  widenForFingers(*overview_->button("closebtn"));
  onPress(scope_, *overview_->part("closebtn"), [this] {
    if (open_) toggle();
  });
}

void UIMiniMap::listen() {
  Dispatcher& dispatcher = *Global::dispatcher;
  dispatcher.addEventListener(scope_, UIControlEvent::MINIMAP_TOGGLE, [this] { toggle(); });
  dispatcher.addEventListener(scope_, ChangeLevelEvent::onLevelChange, [this] { onSectorChange(); });
  Global::keyboard->key.connect(scope_, [this](const KeyInput& key) {
    if (!key.down || key.repeated || !Global::gamestate->isInState(GAMESTATE_SPACE)) return;
    if (key.key == Key::tab) toggle();
  });
  // Elsewhere the key leads from the page to the browser's own buttons.
  Global::gamestate->changed.connect(
      scope_, [] { Page::call("useTab", Global::gamestate->isInState(GAMESTATE_SPACE)); });
  Global::localization->updateText.connect(scope_, [this] { writeTexts(); });
  Global::server->addExtensionListener(scope_, "pve_instance_mission_info", [this](const Value& info) {
    if (info["pve_is_boss_sector"].flag()) beginInterference();
  });
  GameWorld& world = *Global::world;
  world.entities.added.connect(scope_, [this](Entity& entity) { addMarker(entity.marker()); });
  const auto close = [this] {
    if (open_) toggle();
  };
  dispatcher.addEventListener(scope_, BasePlayerEvent::CLEANUP, close);
  whenFlightEnds(scope_, close);
}

void UIMiniMap::addMarker(const MinimapMarker* marker) {
  if (marker) place({marker->type, marker->getNormalDisplay(), marker->getFullDisplay()});
}

void UIMiniMap::place(const Marker& marker) {
  const auto normal = marker.normal.lock(), full = marker.full.lock();
  if (!normal || !full) return;
  const bool own = marker.type == "player";
  if (!interference_.empty()) {
    if (own || marker.type.ends_with("_netplayer")) hiddenMarkers_.push_back(marker);
    return;
  }
  radar_->insert(normal, own ? SIZE_MAX : 0);
  for (const auto& [type, layer] : kOverviewLayers)
    if (type == marker.type) layers_[layer]->insert(full, type.starts_with("belt_") ? 0 : SIZE_MAX);
}

void UIMiniMap::removeMarker(const MinimapMarker* marker) {
  if (!marker || !marker->getNormalDisplay()) return;
  std::erase_if(hiddenMarkers_,
                [&](const Marker& held) { return held.normal.lock() == marker->getNormalDisplay(); });
  marker->getNormalDisplay()->removeFromParent();
  marker->getFullDisplay()->removeFromParent();
}

int UIMiniMap::getSectorSize() const {
  return outer_->parent() ? kOpenSectorSize : int(MinimapMarker::kRadarSize);
}

void UIMiniMap::toggle() {
  open_ = !open_;
  growing_.reset();
  if (open_)
    openOverview();
  else
    closeOverview();
  slideLegend();
}

void UIMiniMap::openOverview() {
  Global::engine->stage->onEscape(growing_, [this] { toggle(); });
  Global::sounds->play("01_gui_slide", kSlideVolume);
  if (!outer_->parent()) {
    Global::gpuUI->addInteractiveElement(outer_, kOverviewPlace);
    Container& hud = Global::gpuUI->layer(UILayer::hud);
    hud.insert(outer_, hud.indexOf(*this));  // what stands beside the radar lies on it
    const Point radar = outer_->fromStage(radar_->toStage({}));
    holder_->moveTo(radar.x, radar.y);
    holder_->setScale(kShrunkSide / kOverviewSide);
    holder_->alpha = 0;
  }
  Global::engine->motion.tween(growing_, holder_, kGrowSeconds)
      .to("x", 0)
      .to("y", 0)
      .to("scale", 1)
      .to("alpha", 1);
  Global::dispatcher->dispatch(UIControlEvent::MINIMAP_RESIZE_FULL);
}

void UIMiniMap::closeOverview() {
  const Point radar = outer_->fromStage(radar_->toStage({}));
  Global::engine->motion.tween(growing_, holder_, kGrowSeconds)
      .to("x", radar.x)
      .to("y", radar.y)
      .to("scale", kShrunkSide / kOverviewSide)
      .to("alpha", 0)
      .then([this] {
        Global::gpuUI->removeInteractiveElement(*outer_);
        Global::dispatcher->dispatch(UIControlEvent::MINIMAP_RESIZE_SMALL);
      });
}

void UIMiniMap::slideLegend() {
  sliding_.reset();
  showLegendEntries(false);
  setVisible("overlay", true);
  setVisible("legend/bg", true);
  Global::engine->motion.tween(sliding_, ui->part("legend/bg"), kLegendSeconds)
      .to(&DisplayObject::pivotY, open_ ? 0 : kLegendSlide)
      .ease(open_ ? Ease::bounceOut : Ease::linear)
      .then([this] {
        showLegendEntries(open_);
        setVisible("overlay", open_);
        setVisible("legend/bg", open_);
      });
}

void UIMiniMap::showLegendEntries(bool shown) {
  for (const char* part : {"btn2", "btn2_label", "legend/bg/entries"}) setVisible(part, shown);
  // The button takes the place of the panel.
  for (const char* panel : {"legend/minimapinfo", "legend/outpostinfo"})
    ui->part(panel)->alpha = shown ? 0 : 1;
}

void UIMiniMap::onSectorChange() {
  const SectorPtr& sector = Global::world->sector.getCurrent();
  writeTexts();
  outpost_->showSector(*sector);
  if (!sector->isInstanceSector()) endInterference();
}

void UIMiniMap::writeTexts() {
  for (const std::string entry : kLegendEntries)
    setText("legend/bg/entries/" + entry,
            Global::_ln("legend." + (entry == "battlestars" ? "hidingspots" : entry) + ".text"));
  setText("btn2_label", Global::_ln("open_map_button.text"));
  setText("wavedisplay/wavelabel", Global::_ln("ui_next_wavedisplay.wavelabel"));
  setText("factionstatuschanged/label", Global::_ln("domination.status.text"));
  const SectorPtr& sector = Global::world->sector.getCurrent();
  overview_->text("sectorname")->setText(Global::_ln("sector.text") + " " + sector->getDisplayName());
  for (const std::string panel : kInfoPanels) {
    setText(panel + "sectorname", sector->getDisplayName());
    setText(panel + "pvplabel", sector->isPVPAllowed() ? "PVP" : Global::_ln("NOPVP"));
    ui->text(panel + "pvplabel")->setColor(sector->isPVPAllowed() ? theme::kDanger : theme::kSuccess);
  }
}

void UIMiniMap::beginInterference() {
  if (!interference_.empty()) return;
  const auto cover = [&](Container& map, std::string_view model, float side) {
    const auto overlay = map.add(Global::models->getClip(model));
    overlay->name = "interference";
    overlay->moveTo(side / 2, side / 2);
    writeTwoLines(*overlay, "radar_label", Global::_ln("hud_minimap_radar_interference.title"));
    interference_.push_back(overlay);
  };
  cover(*radar_, "UI_RADAR_INTERFERENCE_SMALL", MinimapMarker::kRadarSize);
  cover(*overview_->get<Container>("container"), "UI_RADAR_INTERFERENCE_BIG", MinimapMarker::kOverviewSize);
}

void UIMiniMap::endInterference() {
  for (const DisplayObjectPtr& overlay : std::exchange(interference_, {})) overlay->removeFromParent();
  for (const Marker& marker : std::exchange(hiddenMarkers_, {})) place(marker);
}

}  // namespace quennary
