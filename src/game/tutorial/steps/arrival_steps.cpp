#include "controls/press.h"
#include "display/engine.h"
#include "game/account/account_authentication.h"
#include "game/connection/requests.h"
#include "game/core/events.h"
#include "game/core/features.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/progress/missions/heads/mission_heads.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/space/ships/player.h"
#include "game/space/travel/arrows.h"
#include "game/tutorial/script/hud_arrow.h"
#include "game/tutorial/script/tutorial_script.h"
#include "game/tutorial/steps/steps.h"
#include "game/windows/popups/popup_manager.h"

// The first moments at home: a name and a mission.
namespace quennary {
namespace {

/// A guest chooses a pilot name and is offered to secure the account. Whoever closes that offer goes on too.
class EnterUsernameTutorial final : public ITutorialScript {
  void start() override {
    AccountAuthentication& account = *Global::account;
    if (!account.isGuestAccount()) return completeGoal();
    account.nickFinished.connect(scope_, [this] { named(); });
    account.updateManager.updated.connect(scope_, [this](const AccountEvent&) { named(); });
    account.windowHidden.connect(scope_, [this](const std::string& window) {
      asked_ = false;
      if (window == "signup") named();
    });
  }

  /// The window would cover that of a lost ship, so it waits for the next ship. When a notice has taken its
  /// place, it comes again after that.
  void tick() override {
    if (!Global::account->isGuestAccount() || named_) return;
    if (Global::gamestate->isInState(GAMESTATE_DEAD)) {
      asking_.reset();
      if (std::exchange(asked_, false)) Global::account->hideWindow();
    } else if (!Global::account->window() && !std::exchange(asked_, true)) {
      Global::engine->clock.after(asking_, 2s, [] { Global::account->displayNickCompletion(); });
    }
  }

  void exit() override { asking_.reset(); }

  void named() {
    if (!std::exchange(named_, true)) AmplitudeTracker::sendTutorialStep(5);
    completeGoal();
  }

  bool asked_ = false, named_ = false;
  Scope asking_;
};

/// Points at the first mission until it is pressed. The goal ends when the mission's window closes, or when
/// the ship goes elsewhere.
class ShowMissionsTutorial final : public ITutorialScript {
  void start() override {
    if (!firstMission()) Global::requests->loadMissions();
    Global::dispatcher->addEventListener(scope_, ChangeLevelEvent::onLevelChange, [this] { completeGoal(); });
    Global::dispatcher->addEventListener(scope_, PopupEvent::POPUP_CLOSE, [this](const PopupEvent& event) {
      if (event.className == "MissionsPopup") completeGoal();
    });
  }

  void tick() override {
    if (Global::gamestate->isInState(GAMESTATE_STATION)) completeGoal();
    const DisplayObjectPtr mission = EntityGuide::flyingShip() && !pressed_ ? firstMission() : nullptr;
    if (mission && mission != mission_.lock()) {
      mission_ = mission;
      onPress(scope_, *mission, [this] { pressed(); });
    }
    pointAtControl(arrow_, "tutorialarrow.usemissionbtn.text",
                   mission ? static_cast<ClipSprite&>(*mission).part("char") : nullptr);
  }

  void pressed() {
    if (std::exchange(pressed_, true)) return;
    arrow_.hide();
    AmplitudeTracker::sendTutorialStep(9);
  }

  void exit() override { arrow_.hide(); }

  static DisplayObjectPtr firstMission() {
    const UIMissionHeads* const heads = UIMissionHeads::current();
    return heads ? heads->getHeadUI1() : nullptr;
  }

  TutorialUIArrowGpu arrow_;
  std::weak_ptr<DisplayObject> mission_;  // whose press is heard
  bool pressed_ = false;
};

class EarnCreditsFromNPC final : public ITutorialScript {
  void start() override {
    if (const Player* const ship = Global::getPlayer()) ship->part<ArrowsGpuManager>().clear();
  }
};

}  // namespace

void installArrivalSteps(Features& features) {
  using enum LessonEffect;
  features.add(tutorialStep<EnterUsernameTutorial>("tutorial_enter_username", {closesStation, closesBoard}));
  features.add(tutorialStep<ShowMissionsTutorial>("tutorial_change_mission", {closesGate, closesStation}));
  features.add(tutorialStep<EarnCreditsFromNPC>("tutorial_credits_100"));
}

}  // namespace quennary
