#include "game/core/features.h"
#include "game/core/global.h"
#include "game/space/hud/bombs/bomb_launcher.h"
#include "game/space/hud/shared/own_ship.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/lessons/lessons.h"
#include "game/tutorial/script/tutorial_script.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "rules/combat.h"

namespace quennary {
namespace {

/// Leads through the two bombs of the first bomb slot, while the second is blocked, and then through the one
/// bomb of the second.
class UseNuclearBombs final : public ITutorialScript {
  static constexpr int kFirstSlot = WeaponSlot::SPEZIAL_1, kSecondSlot = WeaponSlot::SPEZIAL_2, kNoSlot = -1;
  static constexpr Point kArrowTip{45, 25};
  static constexpr Duration kAfterLaunch = 2500ms;

  struct Phase {
    int slot = kNoSlot, blocked = kNoSlot;
    std::string_view text = {};
  };

  static UIBombLauncher& launcher() { return Global::gpuUI->get<UIBombLauncher>(); }

  void start() override {
    launcher().on(scope_, "bombarmed", [this](Event&) { setState(State::aiming); });
    launcher().on(scope_, "bombdisarmed", [this](Event&) { setState(State::choosing); });
    launcher().on(scope_, "bombfired", [this](Event&) {
      setState(State::launched);
      after(kAfterLaunch, [this] {
        if (state_ == State::launched) setState(State::choosing);
      });
    });
  }

  void tick() override {
    Player* const ship = EntityGuide::flyingShip();
    if (!ship) state_ = State::choosing;
    if (state_ == State::aiming) return guide_.hint("tutorialarrow.nuclearholddownandaim.text");
    if (state_ == State::launched) return;
    const Phase phase = ship ? phaseOf(*ship) : Phase{};
    // No bomb may be launched at home, and those that the server replaces come on board in the station.
    if (phase.slot == kNoSlot || Global::world->sector.getCurrent()->isHome()) {
      slotArrow_.hide();
      if (std::exchange(pointedAt_, nullptr) && ship && phase.slot == kNoSlot) launcher().tweenOut();
      if (phase.slot == kNoSlot) return guide_.toStation();
      return guide_.toGate("");  // any other sector will do
    }
    guide_.clear();
    launcher().blockSlot(phase.blocked);
    UIBombLauncherSlot* const slot = launcher().getSlot(phase.slot);
    if (!slot || (slotArrow_.isVisible() && pointedAt_ == slot && text_ == phase.text)) return;
    slotArrow_.hide();
    launcher().tweenIn();
    pointedAt_ = slot;
    text_ = phase.text;
    slot->parent()->add(slot->shared_from_this());  // in front of its neighbours
    slotArrow_.showInDisplay(phase.text, *slot, int(kArrowTip.x), int(kArrowTip.y),
                             TutorialUIArrowGpu::RIGHT_DOWN);
  }

  /// The goal counts any bomb, so a ship that carries others is led to whatever it has.
  static Phase phaseOf(Player& ship) {
    const auto bombs = [&ship](int slot) { return ammoOf(ship.weapons.getSlot(slot)); };
    if (bombs(kFirstSlot) > 1)
      return {kFirstSlot, kSecondSlot, "tutorialarrow.activate_nuclear_1st_time.text"};
    if (bombs(kFirstSlot) == 1)
      return {kFirstSlot, kSecondSlot, "tutorialarrow.activate_nuclear_2n_time.text"};
    for (const int slot : BombLauncher::BOMB_SLOT_IDS)
      if (bombs(slot) > 0) return {slot, kNoSlot, "tutorialarrow.activate_nuclear_other.text"};
    return {};
  }

  void exit() override {
    slotArrow_.hide();
    if (auto* const bar = Global::gpuUI ? Global::gpuUI->existing<UIBombLauncher>() : nullptr)
      bar->blockSlot(kNoSlot);
  }

  enum class State { choosing, aiming, launched };
  void setState(State state) {
    state_ = state;
    slotArrow_.hide();
    guide_.clear();
  }

  State state_ = State::choosing;
  TutorialUIArrowGpu slotArrow_;
  const void* pointedAt_ = nullptr;  // only compared: the bar is built anew for each ship and sector
  std::string_view text_;
};

}  // namespace

void addBombLesson(Features& features) {
  features.add(tutorialStep<UseNuclearBombs>("tutorial_nuclear_launch"));
}

}  // namespace quennary
