#include "game/player/notifications.h"

#include <fmt/format.h>

#include "game/connection/smartfox_manager.h"
#include "game/events/events.h"
#include "game/global.h"
#include "game/player/achievement.h"
#include "game/player/base_player.h"
#include "game/toolkit/services.h"

namespace quennary {
namespace {

std::string nameOf(const Value& itemTypeId) {
  return Global::_ln(Global::getBasePlayer()->getItemType(itemTypeId.number()).name + ".name");
}

}  // namespace

void NotificationController::show(std::string text, bool blue) {
  queue_.push_back({std::move(text), blue});
  if (queue_.size() == 1) popMessage();
}

void NotificationController::popMessage() {
  const auto gone = std::make_shared<Callback<>>(scope_, [this] {
    // The one who let go may be in the middle of closing it.
    clock_.after(scope_, 0s, [this] { nextMessage(); });
  });
  Global::dispatcher->dispatch(
      NotificationEvent::SHOW,
      {queue_.front().text, queue_.front().blue, {gone.get(), [gone](void*) { gone->last(); }}});
}

void NotificationController::nextMessage() {
  queue_.pop_front();
  if (!queue_.empty()) popMessage();
}

void NotificationController::listen() {
  const auto on = [this](auto notice, const char* key) {
    Global::dispatcher->addEventListener(scope_, notice, [this, key] { show(Global::_ln(key)); });
  };
  on(FightGroupEvent::FIGHTGROUP_ATTACKS_OUTPOST, "notify.your_fightgroup_attacking_outpost.text");
  on(AllianceEvent::JOINED, "notify.you_joined_an_alliance.text");
  on(AllianceEvent::LEAVED, "notify.you_left_the_alliance.text");
  on(AllianceEvent::KICKED, "notify.you_got_kicked_from_alliance.text");
  on(AllianceEvent::DISSOLVE, "notify.alliance_dissolved.text");

  const auto named = [this](auto notice, const char* key) {
    Global::dispatcher->addEventListener(
        scope_, notice, [this, key](const auto& event) { show(Global::_ln(key) + " " + event.name); });
  };
  named(FightGroupEvent::JOIN_OFFER_ACCEPTED, "notify.fightgroup_invitation_accepted.text");
  named(FightGroupEvent::JOIN_OFFER_DECLINED, "notify.fightgroup_invitation_declined.text");
  named(FightGroupEvent::JOIN_REQUEST_DECLINED, "notify.fightgroup_request_declined.text");
  named(AllianceEvent::NEW_REQUEST, "notify.alliance_join_request_from.text");

  Global::dispatcher->addEventListener(scope_, FightGroupEvent::PLAYER_LEAVE_GROUP,
                                       [this](const FightGroupEvent& event) {
                                         if (!event.own)
                                           show(Global::_ln("notify.you_left_the_fightgroup.text"));
                                       });
  Global::dispatcher->addEventListener(
      scope_, AllianceEvent::REQUEST_DECLINED, [this](const AllianceEvent& event) {
        if (event.playerId == Global::getBasePlayer()->getServerUID())
          show(Global::_ln("notify.alliance_request_declined.text") + " " + event.name);
      });
  Global::dispatcher->addEventListener(
      scope_, AchievementEvent::COLLECT, [this](const AchievementEvent& event) {
        show(
            fmt::format("{} (+{} Solar){}", Global::_ln("complete.text"), event.achievement->getSolarReward(),
                        Global::_ln("achievement." + event.achievement->name() + ".name")),
            true);
      });

  const auto finished = [this](ServerMessage message, const char* key, const char* sound) {
    Global::server->addExtensionListener(scope_, message, [this, key, sound](const Value& news) {
      ToolkitServices::get().play(sound, 0.5);
      const Value& process = news["process"];
      show(fmt::format("{} {} {}", Global::_ln(key), process["result_amount"].number(),
                       nameOf(process["result_item_type_id"])));
    });
  };
  finished("onProductionFinshed", "notify.production_ready_to_collect.text", "Notifications_04");
  finished("onRefiningFinshed", "notify.refinement_ready_to_collect.text", "Notifications_03");
  Global::server->addExtensionListener(scope_, "onDirectLoginReward", [this](const Value& news) {
    show(fmt::format("{} {}x {}", Global::_ln("notify.your_help_reward.text"), news["amount"].number(),
                     nameOf(news["item_type_id"])));
  });
}

}  // namespace quennary
