#include "game/space/hud/player_status.h"

#include <algorithm>
#include <cmath>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/space/effects/reward_targets.h"

namespace quennary {
namespace {

constexpr double kEach = 0.02, kLongest = 1;  // seconds that credits count

}  // namespace

UIPlayerStatus::UIPlayerStatus() : art_(add(Global::models->getClip("UI_SPACE_STATUS"))) {
  name = "playerstatus";
  setRewardTarget(RewardKind::credits, art_->part("currency/cashicon"));
  // There is no shop yet that the buttons could open; the amounts take their room.
  for (const std::string money : {"currency/credits", "currency/solar"}) {
    art_->part(money + "amount")->x += art_->part(money + "plusbtn/state/image")->width();
    art_->part(money + "plusbtn")->visible = false;
  }
  art_->part("starterkitbutton")->visible = false;

  for (const auto notice : {PlayerUpdateEvent::BASIC_UPDATE, PlayerUpdateEvent::SOLAR_UPDATE})
    Global::dispatcher->addEventListener(scope_, notice, [this] { begin(); });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::REINIT, [this] {
    credits_ = 0;
    begin();
  });
  Global::dispatcher->addEventListener(
      scope_, PlayerUpdateEvent::CREDITS_UPDATE,
      [this](const PlayerUpdateEvent& player) { showCredits(player.credits); });
  begin();
}

void UIPlayerStatus::begin() {
  const auto player = Global::dispatcher->request<PlayerUpdateEvent>();
  art_->text("account/name")->setText(player.name);
  for (const int faction : {1, 2})
    art_->part("account/faction" + std::to_string(faction))->visible = player.faction == faction;
  art_->text("currency/solaramount")->setText(Utils::numberFormat(double(player.solar)));
  showCredits(player.credits);
}

void UIPlayerStatus::showCredits(int64_t credits) {
  if (credits_ == 0) credits_ = credits;  // a login is no gain
  const double seconds = std::min(double(std::abs(credits - credits_)) * kEach, kLongest);
  counting_.reset();
  const auto show = [this](double reached) {
    credits_ = int64_t(std::ceil(reached));
    art_->text("currency/creditsamount")->setText(Utils::numberFormat(double(credits_)));
  };
  if (seconds > 0)
    Global::engine->motion.tween(counting_, seconds).change(double(credits_), double(credits), show);
  else
    show(double(credits));
}

}  // namespace quennary
