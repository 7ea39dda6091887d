#include "game/space/hud/bombs/build_slots.h"

#include "game/assets/models/gpu_display_library.h"
#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/social/alliances/alliance_controller.h"
#include "game/space/hud/bombs/bomb_launcher.h"
#include "game/space/world/game_world.h"
#include "game/windows/pay/server_request.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr std::pair<int, std::string_view> kTurrets[] = {
    {1, "Turret1_G"}, {2, "Turret2_G"}, {3, "Turret3_G"}};

constexpr char kHowToBuild[] = "notify.drag_tower.text";

int towerKits() {
  return AllianceController::get().getInventory().getItem(alliance_rules::kConstructionKit).amount;
}

}  // namespace

BuildSlots::BuildSlots(UIBuildSlots& view) : view_(view) {
  Dispatcher& dispatcher = *Global::dispatcher;
  // The model asks for the stock at each login and on joining, which may be before the bar is made.
  for (const auto notice :
       {AllianceEvent::INVENTORY_LIST, AllianceEvent::LEAVED, AllianceEvent::KICKED, AllianceEvent::DISSOLVE})
    dispatcher.addEventListener(scope_, notice, [this] { build(towerKits()); });
  dispatcher.addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] { build(0); });
  dispatcher.addEventListener(scope_, ReadyEvent::PLAYER_READY, [] {
    if (AllianceController::get().getCurrent())
      AllianceController::get().getInventory().requestInventory(true);
  });
  dispatcher.addEventListener(scope_, AllianceEvent::INVENTORY_LIST_UPDATE, [this] {
    if (view_.getSlot(kTurrets[0].first))
      update(towerKits());
    else
      build(towerKits());
  });
}

void BuildSlots::build(int towers) {
  view_.clearSlots();
  if (towers > 0)
    for (const auto& [slot, atlas] : kTurrets) view_.addSlot(slot, atlas, towers);
  view_.arrangeSlots();
}

void BuildSlots::update(int towers) {
  for (const auto& [slot, atlas] : kTurrets)
    if (UIBuildSlot* const shown = view_.getSlot(slot)) shown->setAmmo(towers);
}

UIBuildSlots::UIBuildSlots()
    : SlotBar(Global::models->getDisplay("ICON_construction"), kHowToBuild), controller(*this) {
  name = "towers";
  visible = false;
  targeter_->centrePivot();
}

SlotBar* UIBuildSlots::otherBar() const { return Global::gpuUI->existing<UIBombLauncher>(); }

void UIBuildSlots::addSlot(int slot, std::string_view atlas, int amount) {
  SlotBar::addSlot(make<UIBuildSlot>(slot, atlas), amount);
}

void UIBuildSlots::launch(LauncherSlot& slot, Point screen) {
  const Point world = Global::world->camera.projectToWorld(screen);
  getSlot(slot.id)->fire();
  const int x = int(world.x), y = int(world.y);
  sendRequest(companion<Scope>(),
              {.send = [x, y, id = slot.id] { Global::requests->constructTower(x, y, std::to_string(id)); },
               .answer = "onUpdateAllianceInventory",
               .about = fmt::format("{} {}", x, y),
               .explain = [](const Value&) { return true; }});  // the alliance's stock has told it
}

}  // namespace quennary
