/*
 * Registers which class is made for pilots, for NPCs and for each of the four mission names, which
 * share MissionNPC.
 */
#include "game/core/features.h"
#include "game/space/ships/net_player.h"
#include "game/space/ships/npc.h"

namespace quennary {

void installShips(Features& features) {
  features.add(entityMaker<NetPlayer>(EntityMaker::kPilot));
  features.add(entityMaker<NPC>(EntityMaker::kAnyNpc));
  for (const char* mission : {"mining", "npc_kill", "transport", "pickup"})
    features.add(entityMaker<MissionNPC>(mission));
}

}  // namespace quennary
