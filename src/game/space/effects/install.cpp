/*
 * Hooks the effects into the game: their rows, the talk bubbles as a part of the world, and what
 * the console offers.
 */
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/space/effects/effect_console.h"
#include "game/space/effects/sector_effects.h"
#include "game/space/effects/talk_bubble_controller.h"
#include "game/space/world/game_world.h"

namespace quennary {

void installEffects(Features& features) {
  addEffectRows(features);
  features.add(worldPart<TalkBubbleController>());
  features.add(ConsoleCommands{addEffectCommands});
  // Reads 0 while no world exists.
  features.add(
      ConsoleValue{"effects", [] { return Global::world ? int(Global::world->effects->count()) : 0; }});
}

}  // namespace quennary
