#include "game/social/jobs/board/job_board.h"

#include "display/engine.h"
#include "game/core/events.h"
#include "game/core/features.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/offers/shop/shop_popup.h"
#include "game/player/base_player.h"
#include "game/social/chat/ui_chat_main.h"
#include "game/social/groups/creation/creation_popups.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/hud/status/player_status.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/lessons/lessons.h"
#include "game/tutorial/script/tutorial_script.h"
#include "game/tutorial/talks/npc_dialog.h"
#include "game/tutorial/tutorial.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

/// Tells a pilot who is still alone at home a while after the board's lesson how to get help with a mission.
/// It outlasts that lesson's script.
class MissionHelpHint {
 public:
  explicit MissionHelpHint(BasePlayer&) {
    Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] { pending_.reset(); });
  }

  void showLater() {
    pending_.reset();
    Global::engine->clock.after(pending_, kPause, [this] { check(); });
  }

 private:
  static constexpr Duration kPause = 15s;
  static constexpr int kTapBlock = 1000;

  void check() {
    auto& talk = Global::gpuUI->get<UINpcStoryTalk>();
    const bool speaking = talk.isOpen() || Global::gpuUI->get<UINpcDialog>().isOpen();
    if (speaking || Global::gamestate->isInTargetState(GAMESTATE_STATION)) return showLater();
    const UIChatMain* const chat = UIChatMain::current();
    if (!EntityGuide::flyingShip() || !Global::world->sector.getCurrent()->isHome() ||
        Global::getGroupController()->hasGroup() || (chat && chat->fullViewActive()) ||
        PopupManager::getPopupByClass<FightgroupSelectLocationPopup>() ||
        PopupManager::getPopupByClass<ShopPopup>() ||
        UITutorial::get().getCurrentStep() == "tutorial_fly_to_moonstone_sector")
      return;
    talk.startTalk("mission_help", {}, kTapBlock);
    Global::gpuUI->get<UIPlayerStatus>().highlight();
  }

  Scope pending_, scope_;
};

/// Lifts the job board above a dimmed screen while the faction's leader explains it.
class ShowFightgroupTutorial final : public ITutorialScript {
  void tick() override {
    if (!EntityGuide::flyingShip()) {
      if (std::exchange(isShowing_, false)) interrupt();
      return;
    }
    if (std::exchange(isShowing_, true)) return;
    Global::gpuUI->get<UIGroupMissionSelect>().highlight([this, alive = std::weak_ptr(alive_)] {
      if (!alive.expired()) explain();
    });
  }

  void explain() {
    UITutorial::get().talk(scope_, "tutorial_show_fightgroups_info", [this] {
      if (!isShowing_) return;
      lowerBoard();
      completeGoal();
      Global::basePlayer->part<MissionHelpHint>().showLater();
    });
    // Above the talk's own dimming, while touches on it still go to the talk.
    const DisplayObjectPtr board = Global::gpuUI->get<UIGroupMissionSelect>().getUI();
    Global::gpuUI->highlightDisplay(board);
    board->touchable = false;
  }

  void exit() override {
    alive_ = nullptr;
    lowerBoard();
  }

  /// The ship has been lost, and the board with it. Both come back.
  static void interrupt() {
    lowerBoard();
    Global::gpuUI->get<UINpcStoryTalk>().hide();
  }

  static void lowerBoard() {
    auto* const board = Global::gpuUI ? Global::gpuUI->existing<UIGroupMissionSelect>() : nullptr;
    if (!board) return;
    board->removeHighlight();
    board->getUI()->touchable = true;
  }

  std::shared_ptr<bool> alive_ = std::make_shared<bool>();  // the board keeps its callback without a scope
  bool isShowing_ = false;
};

}  // namespace

void addJobBoardLesson(Features& features) {
  features.add(playerPart<MissionHelpHint>());
  features.add(
      tutorialStep<ShowFightgroupTutorial>("tutorial_show_fightgroups", {LessonEffect::closesStation}));
}

}  // namespace quennary
