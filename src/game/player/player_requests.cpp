#include "game/player/player_requests.h"

#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"

namespace quennary {
namespace {

constexpr double kCoolDown = 18 * 3'600'000.0, kOffline = 3'600'000.0;

}  // namespace

PlayerRequestController::PlayerRequestController(BasePlayer& player) {
  player.informed.connect(scope_,
                          [this](const Value& information) { update(information["player_requests"]); });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] {
    helpRequests_.clear();
    nudges_.clear();
  });
  const auto note = [](Times& times) {
    return [&times](const Value& reply) {
      if (succeeded(reply)) times[reply["player_id"].number()] = int64_t(Global::server->getServerTime());
    };
  };
  Global::server->addExtensionListener(scope_, "onHelpRequestSended", note(helpRequests_));
  Global::server->addExtensionListener(scope_, "onNudgeSended", note(nudges_));
  Global::server->addExtensionListener(scope_, "onDirectLoginReceived", [](const Value& news) {
    const Value& request = news["direct_login"];
    Global::dispatcher->dispatch(PlayerRequestEvent::HELP_REQUESTED,
                                 {request["player_id"].number(), request});
  });
}

void PlayerRequestController::update(const Value& requests) {
  requests.each([this](const Value& request) {
    Times& times = request["type"].view() == "needHelp" ? helpRequests_ : nudges_;
    times[request["helper_id"].number()] = request["time_helped"].integer();
  });
}

bool PlayerRequestController::canRequestTo(int64_t lastLogin) const {
  return Global::server->getServerTime() - double(lastLogin) > kOffline;
}

bool PlayerRequestController::cooledDown(const Times& times, int player) const {
  const auto last = times.find(player);
  return last == times.end() || Global::server->getServerTime() - double(last->second) > kCoolDown;
}

}  // namespace quennary
