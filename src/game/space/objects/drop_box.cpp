#include "game/space/objects/drop_box.h"

#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/space/effects/sector_effects.h"
#include "game/space/objects/dropbox_popup.h"
#include "game/space/objects/small_objects.h"
#include "game/space/world/game_world.h"
#include "game/windows/pay/server_request.h"
#include "game/windows/popups/popup_manager.h"

namespace quennary {
namespace {

constexpr Duration kOpeningTime = 1200ms;

}  // namespace

DropBox::DropBox(Engine& engine, Value data)
    : Entity(engine, std::move(data), EntityKind::dropBox), price_(std::max(0, data_["price"].number())) {
  display().setFramerate(15);
  showWaiting();
}

void DropBox::showWaiting() {
  opened_ = false;
  display().setDisplay("box_idle");
  pulse_.reset();
  pulse(pulse_, display().getLayer(EntityDisplayGpu::SHIP_LAYER), 1);
}

void DropBox::showTapped() {
  opened_ = true;
  display().setDisplay("box_still");
  pulse_.reset();
  engine_.motion.tween(pulse_, display().getLayer(EntityDisplayGpu::SHIP_LAYER).shared_from_this(), 1)
      .to("scale", 1);
}

void DropBox::activateContext() {
  if (opened_) return;
  showTapped();
  if (price_ == 0) return requestOpening();
  PopupManager::open<DropboxPopup>(
      price_, [this] { requestOpening(); }, [this] { dispose(); })
      ->hideWith(scope_);
}

void DropBox::requestOpening() {
  sendRequest(scope_, {.price = Price::solar(price_),
                       .send = [] { Global::requests->openDropbox(); },
                       .answer = "onDropboxOpened",
                       .done = [this](const Value& reply) { showOpened(reply["dropbox"]); },
                       .failed = [this] { showWaiting(); }});
}

void DropBox::showOpened(const Value& reward) {
  if (price_ > 0) AmplitudeTracker::send(AmplitudeTracker::EVENT_MYSTERY_BOX_PURCHASED);
  display().setDisplay("box_open");
  const ActionPtr action = Action::getGenericAction(Global::server->uid(), getId(), Rewards::DROPBOX_ITEM);
  action->dropReward = reward["item_type_id"].number();
  action->target.set("amountReward", reward["amount"]);
  Global::world->effects->add(action);
  Global::sounds->play("SFX_TAKEAMMOREWARD", SoundManager::FULL_VOLUME);
  engine_.clock.after(scope_, kOpeningTime, [this] { dispose(); });
}

}  // namespace quennary
