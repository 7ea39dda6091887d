#include "game/space/hud/status/currency_status.h"

#include <algorithm>
#include <cmath>

#include "display/engine.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/windows/popups/popup_manager.h"

namespace quennary {
namespace {

constexpr int64_t kMostCreditTicks = 50;
constexpr double kCreditTick = 0.02;

}  // namespace

UICurrencyStatus::UICurrencyStatus(std::shared_ptr<ClipSprite> clip) : clip_(std::move(clip)) {
  for (const char* plus : {"creditsplusbtn", "solarplusbtn"})
    onPress(scope_, *clip_->button(plus), [] { PopupManager::open(PopupsEnum::SHOP); });
  Dispatcher& dispatcher = *Global::dispatcher;
  dispatcher.addEventListener(scope_, BasePlayerEvent::REINIT, [this] { showAtOnce(); });
  dispatcher.addEventListener(scope_, ReadyEvent::PLAYER_READY, [this] { showAtOnce(); });
  dispatcher.addEventListener(
      scope_, PlayerUpdateEvent::SOLAR_UPDATE,
      [this](const PlayerUpdateEvent& player) { write("solaramount", double(player.solar)); });
  dispatcher.addEventListener(scope_, PlayerUpdateEvent::CREDITS_UPDATE,
                              [this](const PlayerUpdateEvent& player) { countCreditsTo(player.credits); });
  showAtOnce();
}

void UICurrencyStatus::showAtOnce() {
  const auto player = Global::dispatcher->request<PlayerUpdateEvent>();
  write("solaramount", double(player.solar));
  currentCreditsCount_ = 0;
  countCreditsTo(player.credits);
}

void UICurrencyStatus::countCreditsTo(int64_t credits) {
  creditsCounter_.reset();
  if (currentCreditsCount_ == 0) currentCreditsCount_ = credits;
  const int64_t ticks = std::min(std::abs(credits - currentCreditsCount_), kMostCreditTicks);
  if (ticks == 0) return write("creditsamount", double(credits));
  Global::engine->motion.tween(creditsCounter_, double(ticks) * kCreditTick)
      .ease(Ease::linear)
      .change(double(currentCreditsCount_), double(credits),
              [this](double reached) { write("creditsamount", std::ceil(reached)); })
      .then([this, credits] { currentCreditsCount_ = credits; });
}

void UICurrencyStatus::write(std::string_view field, double amount) const {
  clip_->text(field)->setText(Utils::numberFormat(amount));
}

}  // namespace quennary
