#include "display/console.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/groups/group_cues.h"
#include "game/space/ships/player.h"
#include "game/space/travel/arrows.h"
#include "game/space/travel/docking_order.h"
#include "game/space/travel/hiding.h"
#include "game/space/travel/jump.h"
#include "game/space/travel/jump_transition.h"
#include "game/space/travel/jumpgate.h"
#include "game/space/travel/menus/jump_dialogs.h"
#include "game/space/travel/menus/jumpgate_menu.h"
#include "game/space/travel/menus/menu_sample.h"
#include "game/space/travel/menus/station_menu.h"
#include "game/space/travel/sector_warning.h"
#include "game/space/travel/station.h"
#include "game/space/travel/training_sector_alert.h"
#include "game/space/travel/travel.h"
#include "game/space/travel/warp_to_player.h"
#include "game/space/world/game_world.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

/// Shows what a sector announces to those who enter it, once the jump show has uncovered it.
class SectorAlerts {
 public:
  explicit SectorAlerts(GameWorld& world) {
    world.sector.alerted.connect(scope_, [this, &world](std::string_view key) {
      world.part<Jump>().afterJump(
          scope_, [stem = std::string(key)] { Global::gpuUI->get<UITrainingSectorAlert>().show(stem); });
    });
    Global::dispatcher->addEventListener(scope_, GroupCue::MATCH_DISSOLVED, [] {
      Global::gpuUI->get<UITrainingSectorAlert>().show("vsmissiondissolved");
    });
  }

 private:
  Scope scope_;
};

/// Starts what otherwise only groups, missions and the tutorial start.
Console::Result travelCommand(const Console::Words& words) {
  Player* const ship = Global::getPlayer();
  if (!ship || words.empty()) return {"this needs a ship in space and a way to travel", false};
  Travel& travel = ship->part<Travel>();
  const std::string& way = words[0];
  const std::string first = words.size() > 1 ? words[1] : "";
  if (way == "gate" || way == "dash-gate") {
    travel.startWarpToJumpgate(!first.empty(), first, way == "dash-gate");
  } else if (way == "dash" && words.size() == 3) {
    travel.startWarpToPosition(Value(first).number(), Value(words[2]).number());
  } else if (way == "at-rest") {
    travel.prepareJumpgateUse(Global::world->sector.getRoomIdFromSector(first));
  } else if (way == "home") {
    travel.startJumpHome(ship->hasGroup());
  } else if (way == "stop") {
    travel.stopAfterburn();
  } else {
    return {"there is no such way to travel", false};
  }
  return {};
}

Value describeTravel() {
  static constexpr const char* kStages[] = {"none", "diving", "choosing", "asked", "arriving", "emerging"};
  const Player* const ship = Global::getPlayer();
  if (!ship) return {};
  return Value::object({{"autopilot", ship->onAutopilot},
                        {"jump", kStages[size_t(Global::world->part<Jump>().stage())]},
                        {"arrows", ship->part<ArrowsGpuManager>().size()},
                        {"sheltered", ship->cover() != Cover::none}});
}

template <class Dialog>
void showJumpDialogSample() {
  Player* const ship = Global::getPlayer();
  if (!ship) throw std::runtime_error("it needs a ship");
  Global::gpuUI->get<Dialog>().show(ship->lifetime(), [](auto) {});
}

/// The menu of the sector's gate or station.
template <class Place, class Menu>
void showMenuSample() {
  const auto places = Global::world->entities.getEntitylistByClass<Place>();
  if (places.empty()) throw std::runtime_error("there is none in this sector");
  Global::gpuUI->get<WorldMenuSample>().show(std::make_shared<Menu>(*places.front()));
}

/// Words that stand in the world beside the ship.
class WorldWordsSample final : public IGameUIDisplay {
 public:
  explicit WorldWordsSample(DisplayObjectPtr art) : art_(std::move(art)) {}
  void show() override {}
  void hide() override {}
  DisplayObjectPtr getDisplay() const override { return art_; }

 private:
  const DisplayObjectPtr art_;
};

void showWordsSample(DisplayObjectPtr art) {
  Global::gpuUI->get<WorldMenuSample>().show(std::make_shared<WorldWordsSample>(std::move(art)));
}

}  // namespace

void installTravel(Features& features) {
  features.add(playerPart<WarpToPlayerAutomation>());
  features.add(entityMaker<Station>("station"));
  features.add(entityMaker<Jumpgate>("jumpgate"));
  features.add(worldPart<JumpTransition>());
  features.add(worldPart<Jump>());
  features.add(worldPart<DockingOrder>());
  features.add(worldPart<Hiding>());
  features.add(worldPart<SectorAlerts>());
  features.add(ownShipPart<Travel>());
  features.add(ownShipPart<ArrowsGpuManager>());
  features.add(ownShipPart<UISectorWarning>());

  features.add(ConsoleValue{"travel", describeTravel});
  features.add(ConsoleCommands{[](Console& console) {
    console.addQuick("travel gate [SECTOR] | dash-gate [SECTOR] | dash X Y | at-rest SECTOR | home | stop",
                     travelCommand);
  }});
  features.add(Sample{"travel.cargo-jump", showJumpDialogSample<UICargoJumpDialog>});
  features.add(Sample{"travel.transfer-jump", showJumpDialogSample<UITransferJumpDialog>});
  features.add(Sample{"travel.gate-menu", showMenuSample<Jumpgate, UIJumpGateMenu>});
  features.add(Sample{"travel.station-menu", showMenuSample<Station, UIStationMenu>});
  features.add(Sample{"travel.docking", [] { Global::gpuUI->get<UIDockingDialog>().show("Narobi"); }});
  features.add(Sample{"travel.edge-warning", [] { showWordsSample(UISectorWarning::makeArt()); }});
  features.add(Sample{"travel.sector-alert", [] {
                        const auto alert = make<UITrainingSectorAlert>();
                        alert->show();
                        showWordsSample(alert->getUI());
                      }});
}

}  // namespace quennary
