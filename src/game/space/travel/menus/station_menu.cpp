#include "game/space/travel/menus/station_menu.h"

#include <algorithm>

#include "display/engine.h"
#include "game/account/account_authentication.h"
#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/core/version.h"
#include "game/player/base_player.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/effects/combat_text_manager.h"
#include "game/space/outposts/transfers/transfer_orders.h"
#include "game/space/ships/player.h"
#include "game/space/travel/docking_order.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/lesson_effects.h"
#include "game/windows/pay/server_request.h"
#include "game/windows/popups/popup_manager.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr Point kBesideStation{150, 150};
constexpr Duration kCargoTextEach = 500ms, kAfterDrop = 1s, kAfterLeaving = 500ms;
constexpr int kSessionsBeforeRating = 3;

/// In the order in which the storage is filled.
std::vector<CargoItem> cargoByType() {
  std::vector<CargoItem> cargo = Global::getPlayer()->cargo.cargoArray();
  std::erase_if(cargo, [](const CargoItem& item) { return item.amount <= 0; });
  std::ranges::sort(cargo, {}, &CargoItem::id);
  return cargo;
}

bool isInWaitingGroup() {
  const GroupPtr& group = Global::getGroupController()->getCurrentGroup();
  return group && !group->hasStarted();
}

bool isRatingDue() {
  const BasePlayer& player = *Global::basePlayer;
  const bool asks = Device::current().touch || Global::account->getInstallProvider() == "zarnessa";
  return asks && player.getLastRatedVersion() < Version::GAME_VERSION &&
         player.getSessionCount() > kSessionsBeforeRating;
}

}  // namespace

UIStationMenu::UIStationMenu(Entity& station) : WorldMenu(station, "UI_STATION_HUD", kBesideStation) {
  onPressed("btn1", "option1_label", [this] { enter(); });
  onPressed("unloadcargobtn", "unloadcargolabel", [this] { unload(); });
}

void UIStationMenu::show() {
  if (blocked_ || isInLesson(LessonEffect::closesStation)) return;
  setLabel("actionslabel", "space.station_options.text");
  setLabel("option1_label", "space.enter_station_button.text");
  setLabel("unloadcargolabel", "space.unload_cargo_button.text");
  setLabel("fightgroupleaveinfo", "fightgroup_leave_on_enterstation.text");
  const bool leavesGroup = isInWaitingGroup();
  art_->part("fightgroupleaveinfo")->visible = leavesGroup;
  fitGroundTo(leavesGroup ? "fightgroupleaveinfo" : "unloadcargobtn");
  if (!unfold() || !Global::gamepad->hasGamePad()) return;
  gamepadHelper_.addDPadControll(art_,
                                 {GamePadNavigationHelper::getHelperElement(art_->part("btn1")),
                                  GamePadNavigationHelper::getHelperElement(art_->part("unloadcargobtn"))},
                                 {Point{120, 10}, true});
}

void UIStationMenu::hide() {
  if (!isHidden()) gamepadHelper_.removeDPadControll();
  WorldMenu::hide();
}

void UIStationMenu::block() {
  blocked_ = true;
  hide();
}

void UIStationMenu::showCargoText(Duration delay, const std::string& cargo, int amount) {
  Global::engine->clock.after(scope_, delay, [cargo, amount] {
    if (Player* const ship = Global::getPlayer()) ship->alerter().cargo(cargo, -amount);
  });
}

void UIStationMenu::enter() {
  if (isRatingDue()) return PopupManager::open(PopupsEnum::FEEDBACK_START_POPUP);
  if (willDock_ || !Global::getPlayer()) return;
  if (const int drops = dropExcess(); drops > 0) {
    willDock_ = true;
    Global::engine->clock.after(scope_, kAfterDrop + drops * kCargoTextEach, [this] { dock(); });
    return;
  }
  if (!isInWaitingGroup()) return dock();
  willDock_ = true;
  Global::getGroupController()->leaveCurrent();
  Global::engine->clock.after(scope_, kAfterLeaving, [this] { dock(); });
}

int UIStationMenu::dropExcess() {
  const RawStorage storage = rawStorage();
  if (storage.capacity == 0) return 0;
  int room = std::max(0, storage.capacity - storage.stored), drops = 0;
  Value excess = Value::object();
  for (const CargoItem& item : cargoByType()) {
    const int fits = std::min(room, item.amount);
    room -= fits;
    if (fits == item.amount) continue;
    excess.set(std::to_string(item.id), item.amount - fits);
    // What is dropped whole shows at once, what fits in part a step later.
    showCargoText((drops++ + (fits > 0 ? 1 : 0)) * kCargoTextEach, item.name, item.amount - fits);
  }
  if (drops > 0) Global::getPlayer()->cargo.dropShipCargo(excess);
  return drops;
}

void UIStationMenu::dock() {
  willDock_ = false;
  block();
  Global::world->part<DockingOrder>().give(scope_, [this] { unblock(); });
}

void UIStationMenu::unload() {
  if (!Global::getPlayer() || !checkRawStorage()) return;
  const RawStorage storage = rawStorage();
  int room = std::max(0, storage.capacity - storage.stored);
  int texts = 0;
  const auto cargo = cargoByType();
  if (cargo.empty()) Global::getPlayer()->notify("space.nothing_to_unload.text");
  for (const CargoItem& item : cargo) {
    const int fits = std::min(room, item.amount);
    if (fits == 0) break;
    room -= fits;
    sendRequest(scope_,
                {.send = [id = item.id, fits] { Global::requests->unloadCargoToStation(id, fits); },
                 .answer = "onUnloadCargo",
                 .about = item.id,
                 .done = [this, name = item.name, delay = texts++ * kCargoTextEach](
                             const Value& reply) { showCargoText(delay, name, reply["amount"].number()); }});
  }
}

UIDockingDialog::UIDockingDialog()
    : UIWindow({.name = "docking",
                .art = "UI_STATIONDOCKING",
                .frame = Frame::standard,
                .title = "station approached.windowtitle"}) {}

void UIDockingDialog::show(std::string stationName) {
  stationName_ = std::move(stationName);
  if (!isOpen()) open();
}

void UIDockingDialog::build() {
  setText("stationname", stationName_);
  mainButton("allbtn", [this] {
    Global::world->part<DockingOrder>().give(scope_);
    hide();
  });
}

}  // namespace quennary
