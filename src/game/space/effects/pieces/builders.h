#pragma once

// What the rows of the effect table are built with. Each function adds the pieces of one kind of effect.
namespace quennary {

class ActionEffect;
struct EffectRow;

// shots.cpp
/// A shot of a gun: it hits, misses, or flies as a projectile, whichever the action says.
void buildShot(ActionEffect& effect);

// projectiles.cpp
/// A shot that flies where the server has aimed it. Each client tests it against its own ship.
void buildProjectile(ActionEffect& effect);
/// Drives the running projectile with the action's "projectile_id" into the target.
void buildProjectileImpact(ActionEffect& effect);
/// A hit without a visible shot.
void buildImpact(ActionEffect& effect);
void buildFlamethrower(ActionEffect& effect);

// beams.cpp
void buildMiningLaser(ActionEffect& effect);
void buildRepairLaser(ActionEffect& effect);
void buildTractorBeam(ActionEffect& effect);

// explosions.cpp
enum class BombKind { plain, cluster, big };
struct BombLook {
  int id;
  BombKind kind;
  const char* projectile;
  const char* explosion = "fx_explosion05";
};
void buildBomb(ActionEffect& effect, const BombLook& look);
struct DestructionLook {
  int id;
  const char* picture;
  float scale = 1;
  bool silent = false;
};
void buildDestruction(ActionEffect& effect, const DestructionLook& look);
/// Small explosions all over an entity that a bomb has caught.
void buildShockwave(ActionEffect& effect);
void buildKamikaze(ActionEffect& effect);

// repairs.cpp
void buildRepairKit(ActionEffect& effect);
void buildInfection(ActionEffect& effect);

// labels.cpp
struct BoosterLook {
  int id;
  const char* icon;
  const char* sound;  ///< or none
};
void buildBooster(ActionEffect& effect, const BoosterLook& look);
void buildCombatText(ActionEffect& effect);
void buildCargoText(ActionEffect& effect);
void buildTalkBubble(ActionEffect& effect);
void buildGroupShare(ActionEffect& effect);
void buildGroupFullShare(ActionEffect& effect);
void buildDominationReward(ActionEffect& effect);

// rewards.cpp
void buildCreditsReward(ActionEffect& effect);
void buildXPReward(ActionEffect& effect);
void buildDPReward(ActionEffect& effect);
void buildGroupCredits(ActionEffect& effect);
void buildDropItem(ActionEffect& effect);
void buildDropBoxItem(ActionEffect& effect);

}  // namespace quennary
