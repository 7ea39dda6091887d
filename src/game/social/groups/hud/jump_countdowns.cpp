#include "game/social/groups/hud/jump_countdowns.h"

#include <cmath>

#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/social/groups/group_cues.h"
#include "game/space/ships/player.h"
#include "game/space/travel/travel.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {

void GroupCountdown::countDown(double milliseconds) {
  // The end of a mission often brings a splash, which would cover it.
  Global::gpuUI->layer(UILayer::windows).add(shared_from_this());
  const auto tick = [this, end = Global::server->getServerTime() + milliseconds] {
    const double left = end - Global::server->getServerTime();
    if (left <= 0) return hide();
    setText("countdown", Utils::timeToCountDown(std::ceil(left / 1000) * 1000, true));
  };
  Global::engine->clock.every(whileShown_, 100ms, tick);
  tick();
}

UIFightGroupMissionJumpCountdown::UIFightGroupMissionJumpCountdown() : GroupCountdown("group-jump") {
  Global::dispatcher->addEventListener(scope_, GroupCue::JUMP_COUNTDOWN,
                                       [this](const GroupCue& cue) { show(cue.delay); });
  Global::dispatcher->addEventListener(scope_, FightGroupEvent::PLAYER_LEAVE_GROUP, [this] { hide(); });
}

void UIFightGroupMissionJumpCountdown::show(double milliseconds, std::optional<std::string> title1,
                                            std::optional<std::string> title2) {
  const GroupPtr& group = Global::getGroupController()->getCurrentGroup();
  const bool inHive = Global::getSector()->getCurrent()->isInstanceSector(),
             raids = inHive || (group && group->isPvEInstance());
  const std::string first = title1.value_or(raids ? "" : Global::_ln("fightgroup_jump_starting.title"));
  const std::string second = title2.value_or(raids ? "" : Global::_ln("fightgroup_jump_starting.text"));
  if (first.empty() && second.empty()) return hide();
  showArt(inHive ? "UI_FIGHTGROUP_INSTANCE_JUMP_COUNTDOWN" : "UI_FIGHTGROUP_JUMP_COUNTDOWN");
  setText("title", first);
  setText("title2", second);
  countDown(milliseconds);
}

UIFightGroupMissionReturnJumpCountdown::UIFightGroupMissionReturnJumpCountdown()
    : GroupCountdown("group-return") {
  Global::dispatcher->addEventListener(scope_, GroupCue::RETURN_COUNTDOWN,
                                       [this](const GroupCue& cue) { show(cue.delay); });
  Global::dispatcher->addEventListener(scope_, FightGroupEvent::PLAYER_LEAVE_GROUP, [this] { hide(); });
}

void UIFightGroupMissionReturnJumpCountdown::show(double milliseconds) {
  showArt("UI_FIGHTGROUP_RETURN_COUNTDOWN");
  setText("title", Global::_ln("fightgroup_return_jump_starting.title"));
  setText("title2", Global::_ln("fightgroup_return_jump_starting.text"));
  visible = !blocked_;
  touchable = true;
  const DisplayObjectPtr trigger = button("trigger", [this] {
    if (Player* const ship = Global::getPlayer()) ship->part<Travel>().startJumpHome();
    hide();
  });
  for (const DisplayObjectPtr& part : ui->children()) part->touchable = part == trigger;
  countDown(milliseconds);
}

void UIFightGroupMissionReturnJumpCountdown::block() {
  blocked_ = true;
  visible = false;
}

void UIFightGroupMissionReturnJumpCountdown::unblock() {
  blocked_ = false;
  visible = isShown();
  if (isShown()) popIn();
}

}  // namespace quennary
