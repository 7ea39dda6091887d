#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/services/analytics/metrics_tracker.h"
#include "game/space/effects/sector_effects.h"
#include "game/space/hud/bombs/bomb_launcher.h"
#include "game/space/hud/boosters/mobile_booster.h"
#include "game/space/hud/boosters/web_bars.h"
#include "game/space/hud/pads/pad_host.h"
#include "game/space/hud/shared/own_ship.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/explain/explanations.h"
#include "game/tutorial/script/fight_reminders.h"
#include "game/tutorial/script/hud_arrow.h"
#include "game/tutorial/script/tutorial_script.h"
#include "game/tutorial/steps/steps.h"
#include "game/tutorial/tutorial.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "platform/device.h"
#include "rules/tutorial.h"

namespace quennary {
namespace {

constexpr Duration kBeforeFirstWave = 3s, kBeforeTalk = 500ms, kBetweenWaves = 1s, kWavePatience = 5s;
constexpr int kFirstBombSlot = 17, kFirstBombs = 8;

/// The bars of boosters and devices that this device has; the one with the repair kit comes first.
std::vector<UIBaseBooster*> boosterBars() {
  UIControllerGpu& ui = *Global::gpuUI;
  std::vector<UIBaseBooster*> bars = {ui.existing<UIWebActions>(), ui.existing<UIMobileBooster>(0),
                                      ui.existing<UIWebBooster>(), ui.existing<UIMobileBooster>(1)};
  std::erase(bars, nullptr);
  return bars;
}

/// Five waves of pirates that only this pilot sees. Until the first is beaten there is nothing but flying and
/// firing; then bombs and repair kit appear. A wave is over when its ships are gone, however that came about,
/// and one that doesn't come, or that ended with the own ship, is asked for again.
class StartSectorScript final : public ITutorialScript {
  enum class Wave { pause, requested, fought };
  struct Wheel {
    const char* text;
    TutorialUIArrowGpu arrow = {};
    bool held = false;
  };

  void start() override {
    UIBombLauncher& bombs = Global::gpuUI->get<UIBombLauncher>();
    bombs.hideForTutorial();
    for (UIBaseBooster* bar : boosterBars()) bar->hideForTutorial();
    for (size_t i = 0; i < std::size(wheels_); ++i)
      if (auto* const wheel = Global::gpuUI->existing<UIMobileBooster>(i)) {
        wheel->on(scope_, "navigation_start", [this, i](Event&) {
          wheels_[i].held = true;
          wheels_[i].arrow.hide();
        });
        wheel->on(scope_, "navigation_stop", [this, i](Event&) { wheels_[i].held = false; });
      }
    Global::world->effects->npcKillFinished.connect(scope_, [this] { onKill(); });
    after(kBeforeFirstWave, [this] { requestWave(); });
  }

  void tick() override {
    Player* const ship = EntityGuide::flyingShip();
    const bool lives = ship && ship->getCurrentShield() > 0;
    const bool teachesFlying = lives && killCount_ == 0;
    markWheels(teachesFlying);
    guide_.hint(teachesFlying && !Device::current().touch ? "tutorialarrow.usekeyboard.text" : "");
    if (npcWave_ > 1) reminders_.watch();
    if (!lives) {
      if (wave_ == Wave::fought) requestWave();
      return;
    }
    if (!movedShip_ && firstMove_.empty()) ship->moved.connect(firstMove_, [this] { onFirstMove(); });
    const std::vector<Entity*> wave = pirates();
    for (Entity* const pirate : wave) pirate->display().getInfoHud().show();  // nobody else says who they are
    if (!wave.empty() && wave_ == Wave::requested) wave_ = Wave::fought;
    if (wave.empty() && wave_ == Wave::fought) onWaveBeaten();
  }

  void exit() override {
    markWheels(false);
    reminders_.clear();
    firstMove_.reset();
    for (UIBaseBooster* bar : boosterBars()) bar->hideInfoForTutorial();
    Global::gpuUI->get<UIBombLauncher>().hideInfoForTutorial();
  }

  static std::vector<Entity*> pirates() {
    std::vector<Entity*> all = Global::world->entities.getEntitylistByKind(EntityKind::npc);
    std::erase_if(all, [](const Entity* one) {
      return one->getValue("quest_owner").number() != Global::server->uid();
    });
    return all;
  }

  void markWheels(bool marked) {
    for (size_t i = 0; i < std::size(wheels_); ++i) {
      const auto* const wheel = Global::gpuUI->existing<UIMobileBooster>(i);
      const bool shown = wheel && marked && !wheels_[i].held;
      pointAtControl(wheels_[i].arrow, wheels_[i].text, shown ? wheel->pad().shared_from_this() : nullptr);
    }
  }

  void onFirstMove() {
    movedShip_ = true;
    firstMove_.reset();
    AmplitudeTracker::sendTutorialStep(2);
  }

  void onKill() {
    if (++killCount_ == 1) AmplitudeTracker::sendTutorialStep(3);
    const Player* const ship = Global::getPlayer();
    if (!ship || pirates().empty() || !std::exchange(showBombArrow_, false)) return;
    if (ammoOf(ship->weapons.getSlot(kFirstBombSlot)) == kFirstBombs) reminders_.remindOfBomb();
  }

  void requestWave() {
    wave_ = Wave::requested;
    if (EntityGuide::flyingShip()) Global::requests->spawnTutorialNPC(npcWave_);
    after(kWavePatience, [this, wave = npcWave_] {
      if (wave_ == Wave::requested && wave == npcWave_) requestWave();
    });
  }

  void requestNextWave() {
    Global::getMetrics()->trackTutorial(goal(), false, fmt::format("_Wave{}", npcWave_));
    if (npcWave_ == 2) AmplitudeTracker::sendTutorialStep(22);
    ++npcWave_;
    requestWave();
  }

  void onWaveBeaten() {
    wave_ = Wave::pause;
    if (npcWave_ == tutorial_rules::kWaves) {
      AmplitudeTracker::sendTutorialStep(25);
      completeGoal();
    } else if (npcWave_ > 1) {
      after(kBetweenWaves, [this] { requestNextWave(); });
    } else {
      after(kBeforeTalk,
            [this] { UITutorial::get().talk(scope_, "tutorial_first_fight_wave", [this] { afterTalk(); }); });
    }
  }

  void afterTalk() {
    showBombArrow_ = true;
    after(500ms, showActions);
    after(2s, [this] {
      auto& explanation = Global::gpuUI->get<UINukeExplain>();
      explanation.show([this] { requestNextWave(); });
      explanation.hideWith(scope_);
    });
  }

  static void showActions() {
    const std::vector<UIBaseBooster*> bars = boosterBars();
    for (UIBaseBooster* const bar : bars) bar->showForTutorial();
    if (!bars.empty()) bars.front()->showInfoForTutorial();
    UIBombLauncher& bombs = Global::gpuUI->get<UIBombLauncher>();
    bombs.showForTutorial();
    bombs.showInfoForTutorial();
  }

  Wheel wheels_[2] = {{"tutorialarrow.usenaviwheel.text"}, {"tutorialarrow.useweaponweel.text"}};
  FightReminders reminders_;
  Wave wave_ = Wave::pause;
  int npcWave_ = 1, killCount_ = 0;
  bool movedShip_ = false, showBombArrow_ = false;
  Scope firstMove_;
};

}  // namespace

void installFirstFight(Features& features) {
  using enum LessonEffect;
  features.add(tutorialStep<StartSectorScript>("tutorial_first_fight", {closesGate, closesStation}));
}

}  // namespace quennary
