#include "game/social/raids/instance_mission_info.h"

#include <fmt/format.h>

#include "controls/theme.h"
#include "display/engine.h"
#include "game/assets/sound/music_stream.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/progress/missions/heads/mission_heads.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/social/groups/hud/jump_countdowns.h"
#include "game/space/combat/action_controller.h"
#include "game/space/hud/menu/news.h"
#include "game/space/hud/shared/hud_widgets.h"
#include "game/space/ships/player.h"
#include "game/space/travel/jump.h"
#include "game/space/travel/training_sector_alert.h"
#include "game/space/travel/travel.h"
#include "game/space/world/game_world.h"
#include "game/windows/pay/server_request.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr int kWaveMarkers = 4, kObjectiveSeconds = 3;
constexpr double kWarningTime = 30'000;
constexpr std::string_view kTimedMatch = "pvp_match_timed";
constexpr char kWarningSound[] = "timer_30s_left", kFailedText[] = "window_raid_mission_fail.title";

double timeUntil(double time) { return time - Global::server->getServerTime(); }
const GroupPtr& raidGroup() { return Global::getGroupController()->getCurrentGroup(); }
/// Where a part is out of sight to the left.
double besideScreen(const DisplayObject& part) { return -part.localBounds().width - 20; }

void removeJobHead() {
  if (const auto heads = UIMissionHeads::current()) heads->setJobShown(false);
}

}  // namespace

UIInstanceMissionInfo::UIInstanceMissionInfo() {
  name = "raid";
  addListeners();
  Global::dispatcher->addEventListener(scope_, ChangeLevelEvent::onLevelChange, [this] {
    if (Global::getSector()->getCurrent()->getName() != sectorName_) forgetMission();
  });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] {
    forgetMission();
    addListeners();
  });
}

void UIInstanceMissionInfo::addListeners() {
  listeners_.reset();
  const auto hear = [this](ServerMessage message, std::function<void(const Value&)> handler) {
    Global::server->addExtensionListener(listeners_, message, [handler](const Value& news) {
      if (!Global::getSector()->getCurrent()->isHome()) handler(news);
    });
  };
  hear("pve_instance_mission_info", [this](const Value& news) { showMission(news); });
  hear("pve_instance_failed", [this](const Value&) { onFailed(); });
  hear("pve_instance_mission_success", [this](const Value& news) { onSectorWon(news); });
  hear("pve_instance_success", [this](const Value&) {
    // The others may have won the last sector before this player's jump into it.
    jump_.reset();
    Global::gpuUI->get<UIFightGroupMissionJumpCountdown>().hide();
    hide();
  });
  hear("pve_instance_wave_spawned", [this](const Value& news) {
    showWave(news["wave_index"].number());
    if (ui && missionType_ == "survival" && waveIndex_ > 1)
      Global::gpuUI->get<UITrainingSectorAlert>().show("wavecleared_nomaterials_hurryup", waveIndex_ - 1);
  });
  hear("onSpectatorTimerStarted", [this](const Value& news) { showSpectatorTimer(news["end_time"].real()); });
  hear("onShipIsReady", [this](const Value& news) { onShipReady(news); });

  Dispatcher& dispatcher = *Global::dispatcher;
  for (const auto& change : {FightGroupEvent::PLAYER_JOIN_GROUP, FightGroupEvent::PLAYER_LEAVE_GROUP})
    dispatcher.addEventListener(listeners_, change, [this] { onGroupChanged(); });
  dispatcher.addEventListener(listeners_, FightGroupEvent::FINISHED_MISSION_TIMER, [this] { hide(); });
  dispatcher.addEventListener(listeners_, ReadyEvent::CLIENT_READY, [this] {
    if (const Player* const ship = Global::getPlayer(); ship && !ship->isSpectator()) setSpectatorMode(false);
    showObjectives();
  });
}

void UIInstanceMissionInfo::show() {
  if (ui) return;
  sectorName_ = Global::getSector()->getCurrent()->getName();
  setArt("UI_SPACE_HUD_INSTANCE_MISSION_INFO");
  for (const DisplayObjectPtr& part : ui->children()) part->touchable = part == ui->part("respawnHUD");
  button("respawnHUD/instantrespawnbtn", [this] { buyRespawn(); });
  writeTwoLines(*ui, "spectator_label", Global::_ln("hud_respawn_timer_spectator_mode.title"));
  for (int i = 1; i <= kWaveMarkers; ++i) setText(fmt::format("wave{}/digit", i), std::to_string(i));
  showWave(waveIndex_);
  setSpectatorMode(false);
  ui->part("respawnHUD")->visible = false;
  Global::gpuUI->get<UIWhatsUpButton>().hide();
}

void UIInstanceMissionInfo::hide() {
  for (Scope* running : {&whileShown_, &missionTimer_, &respawnTimer_, &blink_}) running->reset();
  Global::sounds->stop(kWarningSound);
  if (!ui) return;
  std::exchange(ui, nullptr)->removeFromParent();
  Global::gpuUI->get<UIWhatsUpButton>().show();
}

void UIInstanceMissionInfo::forgetMission() {
  hide();
  jump_.reset();
  prevMissionString_.clear();
  waveIndex_ = 1;
  isNotNeedHide_ = false;
}

void UIInstanceMissionInfo::showMission(const Value& info) {
  show();
  if (raidGroup()) currentLocation_ = raidGroup()->getJumpLocation();
  missionType_ = info["pve_mission_type"].text();
  const bool waves = missionType_ == "survival", match = missionType_ == kTimedMatch;
  setVisible("aliens", !match);
  setVisible("match", match);
  setVisible("timeleft_label", !waves);
  for (int i = 1; i <= kWaveMarkers; ++i) setVisible(fmt::format("wave{}", i), waves);
  const std::string mission = Global::_ln(fmt::format("hud_{}_mission_text.title", missionType_));
  writeTwoLines(*ui, "title_label", mission);
  if (std::exchange(prevMissionString_, mission) != mission) {
    showObjectivesWhenReady_ = true;
    warningSound_ = false;
    ui->x = float(besideScreen(*ui));
    Global::requests->extendShipNotReadyTime(kObjectiveSeconds);
  }
  missionEndTime_ = info["pve_end_time"].real();
  missionTimer_.reset();
  if (timeUntil(missionEndTime_) > 0) {
    Global::engine->clock.every(missionTimer_, 1s, [this] { showTimeLeft(); });
    showTimeLeft();
    isNotNeedHide_ = true;
  } else {
    setText("timeleft_label", Global::_ln("hud_respawn_timer_no_limit.title"));
  }
  removeJobHead();
}

void UIInstanceMissionInfo::showTimeLeft() {
  Global::gpuUI->get<UIWhatsUpButton>().hide();
  const double left = timeUntil(missionEndTime_);
  const auto label = ui->text("timeleft_label");
  label->setColor(left > kWarningTime ? theme::kText : theme::kDanger);
  if (left > kWarningTime) {
    blink_.reset();
    label->alpha = 1;
  } else if (!std::exchange(warningSound_, true)) {
    Global::sounds->play(kWarningSound);
    Global::engine->motion.tween(blink_, label, 0.5).to("alpha", 0.5).yoyo();
  }
  const std::string prefix =
      missionType_ == kTimedMatch ? "" : Global::_ln("hud_respawn_timer_mission_timer.title") + " ";
  label->setText(left > 0 ? prefix + Utils::timeToClock(left, true) : Global::_ln(kFailedText));
}

void UIInstanceMissionInfo::showWave(int index) {
  waveIndex_ = index;
  for (int i = 1; ui && i <= kWaveMarkers; ++i) setVisible(fmt::format("wave{}/active", i), i == index);
}

void UIInstanceMissionInfo::showSpectatorTimer(double endTime) {
  respawnTime_ = endTime;
  show();
  setSpectatorMode(true);
  Global::engine->clock.every(respawnTimer_, 1s, [this] { showRespawnTime(); });
  showRespawnTime();
}

void UIInstanceMissionInfo::showRespawnTime() {
  const double left = timeUntil(respawnTime_);
  setText("respawnHUD/respawntimer", Utils::timeToClock(std::max(0.0, left), true));
  if (left > 0) return;
  setSpectatorMode(false);
  Global::dispatcher->dispatch(ReadyEvent::CLIENT_READY);
}

void UIInstanceMissionInfo::setSpectatorMode(bool on) {
  respawnTimer_.reset();
  if (!ui) return;
  for (const char* part :
       {"respawnHUD/instantrespawnbtn", "spectatorbg", "spectator_label1", "spectator_label2"})
    setVisible(part, on);
  const DisplayObjectPtr panel = ui->part("respawnHUD");
  if (on) panel->visible = true;
  Global::engine->motion.tween(whileShown_, panel, 0.5)
      .to("x", on ? 0 : besideScreen(*panel))
      .to("alpha", on ? 1 : 0);
}

void UIInstanceMissionInfo::buyRespawn() {
  sendRequest(respawnTimer_, {.price = Price::byName("respawn_timer_clear_price",
                                                     Global::basePlayer->getInstantRespawnCount() + 1),
                              .title = "window_solarpay_instant_respawn.title",
                              .description = "window_solarpay_instant_respawn.desc",
                              .product = "window_solarpay_instant_respawn_product.name",
                              .okText = "window_solarpay_instant_respawn_button_buy.title",
                              .dialog = ServerRequest::Dialog::classic,
                              .send = [] { Global::requests->buyInstantRespawnInPvEInstance(); },
                              .answer = "onShipIsReady",
                              .isAnswer = [](const Value& reply) { return reply.has("successful"); }});
}

void UIInstanceMissionInfo::onShipReady(const Value& news) {
  if (news["server_uid"].number() != Global::basePlayer->getSmartfoxID()) return;
  if (const Value* const count = news.find("instantRespawnCount"))
    Global::basePlayer->setInstantRespawnCount(count->number());
  if (ui && news["ready"].number() != ReadyState::READY_STATE_SPECTATOR) {
    setSpectatorMode(false);
    Global::world->part<ActionController>().stopCombatTimer();
  }
  showObjectives();
}

void UIInstanceMissionInfo::showObjectives() {
  if (ui && std::exchange(showObjectivesWhenReady_, false))
    Global::engine->motion.tween(whileShown_, ui, 3).to("x", 0).delay(1);
}

void UIInstanceMissionInfo::onSectorWon(const Value& news) {
  Global::music->fade(MusicStream::NEUTRAL_INSTANCE);
  Global::getSector()->addPvEInstanceSectorData(news["instance_sector"]);
  missionTimer_.reset();
  Global::sounds->stop(kWarningSound);
  const std::string next = news["instance_next_sector_name"].text();
  if (raidGroup()) {
    raidGroup()->increaseRaidLevel();
    raidGroup()->setJumpLocation(next);
  }
  prepareJump(Global::_ln("window_raid_mission_success.title"), next == currentLocation_);
}

void UIInstanceMissionInfo::prepareJump(const std::string& title, bool home) {
  if (Global::getSector()->getCurrent()->isHome()) return;
  Global::gpuUI->get<UIFightGroupMissionJumpCountdown>().show(JUMP_TIMEOUT, title,
                                                              Global::_ln("hud_raid_jump_prepare.title"));
  sectorName_ = Global::getSector()->getCurrent()->getName();
  jump_.reset();
  // On a slow line the others can win the sector while this player's jump into it still loads.
  Global::engine->clock.after(jump_, seconds(JUMP_TIMEOUT / 1000), [this, home] {
    Global::world->part<Jump>().afterJump(jump_, [this, home] { jump(home); });
  });
}

void UIInstanceMissionInfo::jump(bool home) {
  if (Global::getSector()->getCurrent()->isHome()) return;
  Player* const ship = Global::getPlayer();
  if (!ship || ship->isDisposed() ||
      (ship->getReadyState() != ReadyState::READY_STATE_NORMAL && !ship->isSpectator()))
    return Global::engine->clock.after(jump_, 1s, [this, home] { jump(home); });
  hide();
  if (raidGroup())
    ship->part<Travel>().startGroupJump(home);
  else
    ship->part<Travel>().startJumpHome(false);
}

void UIInstanceMissionInfo::onFailed() {
  missionTimer_.reset();
  jump_.reset();
  setSpectatorMode(false);
  if (timeUntil(missionEndTime_) > 1000) Global::sounds->stop(kWarningSound);
  if (!ui) return;
  showObjectivesWhenReady_ = false;
  setText("timeleft_label", Global::_ln(kFailedText));
  Global::engine->motion.tween(whileShown_, ui, 3).from("x", 0).to("x", besideScreen(*ui));
}

void UIInstanceMissionInfo::onGroupChanged() {
  if (raidGroup()) {
    raidGroup()->resetRaidLevel();
    Global::basePlayer->resetInstantRespawnCount();
  }
  if (std::exchange(isNotNeedHide_, false))
    removeJobHead();
  else
    hide();
}

}  // namespace quennary
