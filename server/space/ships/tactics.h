#pragma once

#include "server/space/combat/combat.h"

namespace quennary::server {

class Call;

/// Lets an NPC attack in the way that its row names.
void attackByTactic(Game& game, const NpcAttack& turn);
/// Moves on the projectiles and flames that are in the air; five times a second.
void continueAttacks(Game& game, int64_t now);
/// A second of the slugs that cling to ships.
void continueInfections(Game& game, int64_t now);

// Clients judge whether these attacks hit their own ship. A report counts only if it is plausible.
bool reportProjectile(Call& call);
bool reportFlame(Call& call);
bool reportKamikaze(Call& call);

}  // namespace quennary::server
