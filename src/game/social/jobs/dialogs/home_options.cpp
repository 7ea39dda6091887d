#include "game/social/jobs/dialogs/home_options.h"

#include "game/core/events.h"
#include "game/core/global.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/social/groups/group_cues.h"
#include "game/social/jobs/dialogs/leader_options.h"
#include "game/space/hud/shared/own_ship.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {

UIGroupOptionsDialog::UIGroupOptionsDialog()
    : UIWindow({.name = "home-options",
                .art = "UI_GROUP_OPTIONS",
                .frame = Frame::standard,
                .closable = false,
                .unasked = true}) {
  Dispatcher& bus = *Global::dispatcher;
  bus.addEventListener(scope_, GroupCue::HOME_OPTIONS, [this] { show(); });
  bus.addEventListener(scope_, GroupCue::CLOSE_HOME_OPTIONS, [this] { hide(); });
  bus.addEventListener(scope_, FightGroupEvent::PLAYER_LEAVE_GROUP, [this] { hide(); });
  bus.addEventListener(scope_, ChangeLevelEvent::onLevelChange, [this] { hide(); });
  whenFlightEnds(scope_, [this] { hide(); });
}

void UIGroupOptionsDialog::show() {
  if (!Global::gpuUI->get<UIGroupLeaderOptionsDialog>().isOpen()) open();
}

void UIGroupOptionsDialog::build() {
  const std::pair<const char*, const char*> texts[] = {
      {"title", "fightgroup.homeoptions.title"}, {"desc", "fightgroup.homeoptions.desc"},
      {"leavetitle", "homeoptions_exit.title"},  {"leavedesc", "homeoptions_exit.desc"},
      {"hometitle", "homeoptions_dock.title"},   {"homedesc", "homeoptions_dock.desc"},
      {"jumptitle", "homeoptions_jump.title"},   {"jumpdesc", "homeoptions_jump.desc"}};
  for (const auto& [part, key] : texts) setText(part, Global::_ln(key));
  button("leave", [this] {
    hide();
    Global::getGroupController()->leaveCurrent();
  });
  button("home", [this] {
    hide();
    Global::getGroupController()->gearUp();
  });
  mainButton("jump", [this] {
    hide();
    Global::getGroupController()->rejoin();
  });
}

}  // namespace quennary
