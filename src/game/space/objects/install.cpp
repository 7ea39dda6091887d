#include "display/console.h"
#include "display/engine.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/space/objects/areas.h"
#include "game/space/objects/asteroid.h"
#include "game/space/objects/drop_box.h"
#include "game/space/objects/dropbox_popup.h"
#include "game/space/objects/effect_area.h"
#include "game/space/objects/small_objects.h"
#include "game/space/objects/storm_eye.h"
#include "game/space/objects/targets.h"
#include "game/space/world/game_world.h"
#include "game/windows/popups/popup_manager.h"
#include "platform/device.h"
#include "platform/window.h"

namespace quennary {
namespace {

/// Entities take no touches themselves, so scripts can't name them in a path.
Console::Result tapEntity(const Console::Words& words) {
  if (!Global::world || words.empty()) return {"this needs a ship in space and a kind", false};
  for (const auto& entity : Global::world->entities.getEntityList()) {
    if (nameOf(entity->kind()) != words[0]) continue;
    const Point place = entity->getScreenPosition();
    for (const auto phase : {PointerInput::Phase::began, PointerInput::Phase::ended})
      Global::engine->window->inject(PointerInput{Device::current().touch ? 1 : 0, phase, place.x, place.y});
    return {};
  }
  return {"there is no " + words[0], false};
}

}  // namespace

void installObjects(Features& features) {
  features.add(entityMaker<TargetDummy>("targetdummy"));
  features.add(entityMaker<PvPStation>("pvpstation"));
  features.add(entityMaker<Asteroid>("asteroid"));
  features.add(EntityMaker{"astroidcargobox", AsteroidCargo::create});
  features.add(entityMaker<DropBox>("dropbox"));
  features.add(entityMaker<AsteroidsArea>(EntityConst::ASTEROIDS_SPOT));
  features.add(entityMaker<EffectArea>(EntityConst::SLOW_SPOT));
  features.add(entityMaker<EffectArea>(EntityConst::INVISIBILITY_SPOT));
  features.add(entityMaker<DebrisCloud>(EntityConst::DEBRIS_CLOUD));
  features.add(entityMaker<Waypoint>("waypoint"));
  features.add(entityMaker<DefenceTower>("factiontower"));
  features.add(entityMaker<BattleStar>("battlestation"));
  features.add(entityMaker<BattleStar>("battlestation_constructionsite"));
  features.add(entityMaker<BattleStarConstructionSite>("constructionsite"));
  for (const char* unseen : {"cargobox", "plunderspot"}) features.add(EntityMaker{unseen, nullptr});
  features.add(worldPart<Areas>());
  features.add(worldPart<StormEyes>());
  features.add(ConsoleValue{
      "storm", [] { return Global::world ? Global::world->part<StormEyes>().describe() : Value(); }});
  features.add(ConsoleCommands{[](Console& console) { console.addQuick("tap-entity KIND", tapEntity); }});
  features.add(Sample{"objects.drop-box", [] { PopupManager::open<DropboxPopup>(25); }});
}

}  // namespace quennary
