#include "game/space/effects/talk_bubble_controller.h"

#include "base/words.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/space/effects/sector_effects.h"
#include "game/space/world/game_world.h"

namespace quennary {

TalkBubbleController::TalkBubbleController(GameWorld& world) : world_(world) {
  Global::server->getSFS().publicMessage.connect(
      scope_, [this](const RoomPtr&, const User& sender, const std::string& message) {
        show(sender.id, EntityKind::player | EntityKind::netPlayer, message);
      });
  Global::server->addExtensionListener(scope_, "onNPCComment", [this](const Value& news) {
    show(news["sender_suid"].number(), EntityKind::missionNpc, news["comment"].view());
  });
}

void TalkBubbleController::show(int shipId, EntityKind speakers, std::string_view message) {
  const Entity* const ship = world_.entities.getEntity(shipId);
  if (!ship || !ship->is(speakers) || ship->presence().alpha == 0) return;
  const ActionPtr action = Action::getGenericAction(shipId, shipId, EffectId::talkBubble);
  action->targeter.set("message", Global::_lnCheck(message) ? Global::_ln(message) : lowerCase(message));
  speaks_(shipId);
  if (ActionEffect* const bubble = world_.effects->add(action))
    speaks_.connect(bubble->scope, [bubble, shipId](int speaker) {
      if (speaker == shipId) bubble->dispose();
    });
}

}  // namespace quennary
