#include "game/space/hud/minimap.h"

#include "controls/theme.h"
#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/core/keyboard.h"
#include "game/core/loop.h"
#include "game/space/map/world_map.h"
#include "game/space/objects/sector_objects.h"
#include "game/space/world/game_world.h"
#include "game/windows/toolkit/click_and_touch.h"

namespace quennary {
namespace {

constexpr float kRadar = 130, kMap = 445;       // sides of the sector's square
constexpr float kUnfolded = 400, kShield = 74;  // as the art has room for them
constexpr double kOpening = 0.3;

constexpr const char* kLegend[] = {
    "player",         "station",    "jumpgate",    "astroid",   "factionplayer", "groupplayer", "npc",
    "factionoutpost", "npcoutpost", "battlestars", "asreroids", "magnetic",      "mist"};

}  // namespace

UISectorMap::UISectorMap()
    : art_(add(Global::models->getClip("UI_SPACE_MINIMAPBG"))),
      marks_(art_->get<Container>("container")->add(make<SectorMarks>(kMap, true))) {
  name = "sectormap";
  visible = false;
  setFadesWhole(true);
  Global::loop->add(scope_, [this] {
    if (visible) marks_->update();
  });
}

void UISectorMap::setOpen(bool open) {
  open_ = open;
  if (open)
    art_->text("sectorname")
        ->setText(Global::_ln("sector.text") + " " + Global::world->sector.getCurrent()->getDisplayName());
  visible = true;
  Global::engine->motion.tween(moving_, shared_from_this(), kOpening)
      .from("alpha", open ? 0 : 1)
      .to("alpha", open ? 1 : 0)
      .then([this] { visible = open_; });
}

UIMiniMap::UIMiniMap(std::shared_ptr<UISectorMap> map)
    : map_(std::move(map)),
      art_(add(Global::models->getClip("UI_MINIMAP"))),
      marks_(art_->get<Container>("radarcontainer")->add(make<SectorMarks>(kRadar, false))) {
  name = "minimap";
  // Waves, alerts and what befalls an outpost show themselves here once the game has them.
  for (const char* part : {"wavedisplay", "alert", "factionstatuschanged", "red", "orange", "blue", "overlay",
                           "btn2", "btn2_label", "legend/bg", "legend/outpostinfo"})
    art_->part(part)->visible = false;
  bounds_ = art_->localBounds();
  folded_ = art_->part("legend")->y;

  const DisplayObjectPtr trigger = art_->part("trigger");
  trigger->setHandCursor(true);
  ClickAndTouchGpu::add(scope_, *trigger, ON_PRESSED, [this](TouchEvent&) { toggle(); });
  ClickAndTouchGpu::add(scope_, *art_->part("btn2"), ON_PRESSED, [this](TouchEvent&) {
    toggle();
    Global::map->showFullMap();
  });
  Global::dispatcher->addEventListener(scope_, UIControlEvent::MINIMAP_TOGGLE, [this] { toggle(); });
  Global::keyboard->key.connect(scope_, [this](const KeyInput& key) {
    if (key.key != Key::tab || !key.down || key.repeated) return;
    if (Global::gamestate->isInState(GAMESTATE_SPACE)) toggle();
  });
  Global::world->entered.connect(scope_, [this] { showSector(); });
  Global::loop->add(scope_, [this] {
    marks_->update();
    showOutpost();
  });
  showSector();
}

void UIMiniMap::showSector() {
  if (map_->isOpen()) toggle();
  const SectorPtr sector = Global::world->sector.getCurrent();
  if (!sector) return;
  for (const std::string panel : {"legend/minimapinfo/", "legend/outpostinfo/"}) {
    art_->text(panel + "sectorname")->setText(sector->getDisplayName());
    const auto fights = art_->text(panel + "pvplabel");
    fights->setText(sector->isPVPAllowed() ? "PVP" : "NOPVP");
    fights->setColor(sector->isPVPAllowed() ? theme::kDanger : theme::kSuccess);
  }
}

void UIMiniMap::showOutpost() {
  const auto outposts = Global::world->entities.getEntitylistByClass<OutPost>();
  const bool shown =
      !outposts.empty() && outposts.front()->data()["builder_name"] != Value("Transfer Outpost");
  art_->part("legend/minimapinfo")->visible = !shown;
  art_->part("legend/outpostinfo")->visible = shown;
  if (!shown) return;
  const OutPost& outpost = *outposts.front();
  const int most = outpost.getMaximumShield();
  art_->clip("legend/outpostinfo/shieldbar")
      ->setClipWidth(most > 0 ? kShield * std::min(1.f, float(outpost.getCurrentShield()) / float(most)) : 0);
}

void UIMiniMap::toggle() {
  const bool open = !map_->isOpen();
  if (open) Global::sounds->play("01_gui_slide", SoundManager::FULL_VOLUME);
  map_->setOpen(open);
  showLegend(open);
  Global::dispatcher->dispatch(open ? UIControlEvent::MINIMAP_RESIZE_FULL
                                    : UIControlEvent::MINIMAP_RESIZE_SMALL);
}

void UIMiniMap::showLegend(bool shown) {
  for (const std::string entry : kLegend)
    art_->text("legend/bg/" + entry)
        ->setText(Global::_ln("legend." + (entry == "battlestars" ? "hidingspots" : entry) + ".text"));
  const auto showButton = [this](bool visible) {
    for (const char* part : {"btn2", "btn2_label"}) art_->part(part)->visible = visible;
  };
  art_->part("legend/bg")->visible = true;
  showButton(false);
  Global::engine->motion.tween(sliding_, art_->part("legend"), kOpening)
      .to("y", shown ? kUnfolded : folded_)
      .then([this, shown, showButton] {
        art_->part("legend/bg")->visible = shown;
        showButton(shown);
      });
}

}  // namespace quennary
