#include "game/space/objects/world_menu.h"

#include <algorithm>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/connection/requests.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/external_data.h"
#include "game/player/mastery.h"
#include "game/space/map/world_map.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/toolkit/click_and_touch.h"
#include "platform/device.h"
#include "rules/items.h"

namespace quennary {
namespace {

constexpr double kNear = 350;
constexpr float kBeside = 150;       // below and to the right of the middle
constexpr Point kWeapons{170, 210};  // the room that they take at the right and the lower edge
constexpr Point kWheel{346, 210};    // the same on a touch screen
constexpr char kLayer[] = "gameui";

}  // namespace

WorldMenu::WorldMenu(Engine& engine, std::string_view model, Vector2D place)
    : engine_(engine), art_(Global::models->getClip(model)), place_(place) {}

WorldMenu::~WorldMenu() { art_->removeFromParent(); }

void WorldMenu::onPressed(std::string_view button, std::function<void()> action) {
  ClickAndTouchGpu::add(scope_, *art_->button(button), ON_PRESSED, [action](TouchEvent&) { action(); });
}

void WorldMenu::setWords(std::string_view text, std::string_view key) {
  const auto field = art_->text(text);
  field->setText(Global::_ln(key));
  field->touchable = false;
}

void WorldMenu::update() {
  const Player* const ship = Global::world->player.get();
  const bool near = ship && blocked_.empty() && ship->position.distanceTo(place_) < kNear;
  if (near != open_) unfold(near);
  if (open_) stand();
}

/// Beside its place, but never outside the screen or under the weapons.
void WorldMenu::stand() {
  const Camera& camera = Global::world->camera;
  const Rect art = art_->localBounds();
  const Point most =
      camera.screen() -
      (Device::current().touch ? kWheel : kWeapons) * Global::resizer->scaleOf(SCALEGROUP_HUD) -
      Point{art.right(), art.bottom()} * camera.zoomScale();
  const Point beside = camera.projectToScreen(place_.toPoint() + Point{kBeside, kBeside});
  const Point place = camera.projectToWorld({std::min(beside.x, most.x), std::min(beside.y, most.y)});
  art_->moveTo(place.x, place.y);
}

void WorldMenu::block(double duration) {
  engine_.clock.after(blocked_, seconds(duration), [this] { blocked_.reset(); });
}

void WorldMenu::unfold(bool open) {
  open_ = open;
  folding_.reset();
  if (open) {
    if (!art_->parent()) art_->setScale(0);
    Global::world->scene.addGameSprite(art_, kLayer);
  }
  engine_.motion.tween(folding_, art_)
      .to("scale", open)
      .ease(open ? Ease::backOut : Ease::backIn)
      .then([this] {
        if (!open_) art_->removeFromParent();
      });
}

UIStationMenu::UIStationMenu(Engine& engine, Vector2D place) : WorldMenu(engine, "UI_STATION_HUD", place) {
  setWords("actionslabel", "space.station_options.text");
  setWords("option1_label", "space.enter_station_button.text");
  setWords("unloadcargolabel", "space.unload_cargo_button.text");
  art_->part("fightgroupleaveinfo")->visible = false;
  onPressed("btn1", [this] { enter(); });
  onPressed("unloadcargobtn", [this] { unload(); });
}

int UIStationMenu::room() const {
  const BasePlayer& player = *Global::basePlayer;
  const auto& storages = player.part<ExternalDataController>();
  const int level = player.part<MasteryLevelingStatus>().getItemLevel(item::kRawStorage);
  return storages.getUpgradeBlueprint(item::kRawStorage, level).getValue1() -
         storages.getInventoryItemCountByCategory("material::raw");
}

void UIStationMenu::enter() {
  block();
  Global::requests->enterStation();
}

void UIStationMenu::unload() {
  const Player* const ship = Global::world->player.get();
  if (!ship) return;
  int left = room();
  for (const CargoItem& item : ship->cargo.cargoArray()) {
    const int fits = std::min(left, item.amount);
    if (fits <= 0) continue;
    Global::requests->unloadCargoToStation(item.id, fits);
    left -= fits;
  }
}

UIJumpGateMenu::UIJumpGateMenu(Engine& engine, Vector2D place) : WorldMenu(engine, "UI_JUMPGATE_HUD", place) {
  setWords("actionslabel", "space.jumpgate_options.text");
  setWords("option1_label", "space.use_jumpgate_button.text");
  for (const char* part : {"lockbtn", "lockbtn_label", "timelock"}) art_->part(part)->visible = false;
  onPressed("btn1", [this] { use(); });
}

void UIJumpGateMenu::use() {
  block();
  Global::dispatcher->dispatch(JumpgateEvent::ON_JUMPGATE_USED, {});
  Global::requests->setShipNotReady();
  Global::map->showJumpMap();
}

}  // namespace quennary
