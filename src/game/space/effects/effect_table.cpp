/*
 * Fills Features with the rows that tie effect ids to the functions that build them, and looks a
 * row up by its id. Effects that differ only in their art come from constant tables, which small
 * helpers turn into rows; the rest are added one by one. Nothing is drawn here: a row's `build`
 * runs later, when an action with its id is played. The tables must keep static storage, because
 * the rows of bombs, destructions and boosters refer to their entries for as long as they exist.
 */
#include "game/space/effects/effect_table.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/assets/textures/texture_library.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/space/effects/pieces/builders.h"
#include "rules/combat.h"

namespace quennary {
namespace {

// The two names of a shot can differ: `id` goes into the row and its sound, `displayId` into its
// pictures. Shot 406, for example, sounds as "weapon_energy_406" but has pictures that begin with
// "fx_weapon_energy07".
struct ShotArt {
  int id;
  const char* displayId;
  std::string_view letters = "abcd";  ///< that end the names of its pictures, one for each level with its own
};
constexpr ShotArt kEnergyShots[] = {
    {401, "01", "abc"}, {402, "02", "abc"}, {403, "03", "abc"}, {404, "04"},           {405, "05"},
    {406, "07"},        {407, "08"},        {408, "09"},        {409, "10"},           {410, "13"},
    {411, "16", "bcd"}, {412, "17"},        {413, "19"},        {10000, "10000", "b"}, {10001, "10001", "b"}};
constexpr ShotArt kMissileShots[] = {{501, "01", "abc"}, {502, "02", "abc"}, {503, "03", "abc"}, {504, "04"},
                                     {505, "05"},        {506, "06"},        {507, "07"},        {508, "08"},
                                     {509, "09"},        {510, "10"},        {511, "11"},        {512, "12"},
                                     {513, "13"}};
// These borrow the pictures of ordinary shots through `displayId`: 8005 looks like missile 504.
// Their sounds are still named after their own ids.
constexpr ShotArt kEnergyProjectiles[] = {{8000, "01"}, {8001, "02"}, {8002, "03"}};
constexpr ShotArt kMissileProjectiles[] = {{8003, "01"}, {8004, "02"}, {8005, "04"}};

constexpr BombLook kBombs[] = {
    {601, BombKind::plain, "goldbomb_projectile"},
    {602, BombKind::cluster, "multilauncher_projectile"},
    {603, BombKind::big, "redbomb_projectile"},
    {605, BombKind::big, "FatDevil_projectile"},
    {606, BombKind::big, "EMPBomb_projectile"},
    {607, BombKind::big, "HealBomb_projectile"},
    {608, BombKind::plain, "nano_projectile"},
    {609, BombKind::cluster, "EMPBomb_projectile"},
    {610, BombKind::cluster, "HealBomb_projectile"},
    {611, BombKind::cluster, "goldbomb_projectile"},
    {EffectId::bioBomb, BombKind::big, "BioNuke_projectile", "fx_alien_explosion05"},
    {EffectId::unstealthBomb, BombKind::big, "UnstealthNuke_projectile"},
};

// A mined shard reuses the asteroid's picture at 0.6 of the size. ChunkThrow starts it when a
// chunk breaks off.
constexpr DestructionLook kDestructions[] = {
    {EffectId::destruction, "fx_explosion05"},
    {EffectId::asteroidDestruction, "Asteroid_Explode_"},
    {.id = EffectId::minedShard, .picture = "Asteroid_Explode_", .scale = 0.6f, .silent = true},
    {EffectId::alienDestruction, "fx_alien_explosion05"},
    {EffectId::alienAsteroidDestruction, "Alien_Asteroid_Explode"},
    {EffectId::cocoonDestruction, "cocoon_explosion"},
};

constexpr BoosterLook kBoosters[] = {
    {EffectId::speedBoost, "icon_boost-speed-boost", "booster_speed"},
    {EffectId::shieldBoost, "icon_boost-shield-boost", "booster_shield"},
    {EffectId::cloakBoost, "icon_tool-invisible-boost", "booster_invisible"},
    {EffectId::repairBoost, "icon_boost-shieldreg-boost", "booster_shieldreg"},
    {EffectId::damageBoost, "icon_boost-damage-boost", "booster_damage"},
    {EffectId::unicornBoost, "icon_boost-unicorn-boost", nullptr},
    {EffectId::cooldownBoost, "icon_boost-cooldown-boost", "booster_cooldown"},
    {EffectId::slugBoost, "icon_boost-slugrolloff-boost", "booster_slugrolloff"},
};

void preloadShot(const EffectRow& row, int weaponLevel, int /*grade*/) {
  // Static, so that loading isn't tied to an effect that may end first. The callback is empty
  // because the frames are only wanted in the library. The grade has no part in the choice, since
  // pictures differ by level alone.
  static Scope loading;
  Global::textures->createAtlas(loading, row.shotPicture(weaponLevel), [](const FramesPtr&) {});
}

EffectRow shotRow(const ShotArt& art, std::string_view kind, void (*build)(ActionEffect&)) {
  EffectRow row{.id = std::to_string(art.id),
                .build = build,
                .needsTarget = false,
                .kind = std::string(kind),
                .displayId = art.displayId,
                .sound = fmt::format("weapon_{}_{}", kind, art.id),
                .preload = preloadShot};
  // Clamping the level's letter to the first and last of `letters` fills the levels that have no
  // picture of their own with the nearest one. "abc" gives a, b, c, c; "bcd" gives b, b, c, d; and
  // "b" gives b four times. This works only while `letters` is an unbroken run in ascending order.
  for (size_t level = 0; level < row.pictures.size(); ++level)
    row.pictures[level] = fmt::format("fx_weapon_{}{}{}", kind, art.displayId,
                                      std::clamp("abcd"[level], art.letters.front(), art.letters.back()));
  return row;
}

}  // namespace

// Shots and projectiles of the same kind differ in their builder only; `kind` is also what
// isMissile() compares, so the word has to be spelt exactly like this.
void addEffectRows(Features& features) {
  const auto addShots = [&](const auto& arts, const char* kind, void (*build)(ActionEffect&)) {
    for (const ShotArt& art : arts) features.add(shotRow(art, kind, build));
  };
  addShots(kEnergyShots, "energy", buildShot);
  addShots(kMissileShots, "missile", buildShot);
  addShots(kEnergyProjectiles, "energy", buildProjectile);
  addShots(kMissileProjectiles, "missile", buildProjectile);

  // `build` is kept by value, but `look` by reference. That holds for the tables above, which live
  // as long as the program; a table local to this function would be gone when the effect is built.
  const auto addLooks = [&](const auto& looks, auto build, bool needsTarget) {
    for (const auto& look : looks)
      features.add(EffectRow{std::to_string(look.id),
                             [&look, build](ActionEffect& effect) { build(effect, look); }, needsTarget});
  };
  addLooks(kBombs, buildBomb, false);
  addLooks(kDestructions, buildDestruction, true);
  addLooks(kBoosters, buildBooster, true);

  // Takes a Value because ids are numbers in EffectId but may be names in Rewards; text() brings
  // both into the form of EffectRow::id.
  const auto add = [&](const Value& id, void (*build)(ActionEffect&), bool needsTarget = true) {
    features.add(EffectRow{id.text(), build, needsTarget});
  };
  add(EffectId::projectorImpact, buildProjectileImpact);
  add(EffectId::impact, buildImpact);
  add(EffectId::flamethrower, buildFlamethrower, false);
  add(EffectId::kamikaze, buildKamikaze);
  add(EffectId::shockwave, buildShockwave);
  add(EffectId::miningLaser, buildMiningLaser);
  // Both mining ids share one builder, so they look the same.
  add(EffectId::miningLaserOld, buildMiningLaser);
  add(EffectId::repairLaser, buildRepairLaser);
  add(EffectId::tractorBeam, buildTractorBeam);
  add(EffectId::repairKit, buildRepairKit);
  add(EffectId::infection, buildInfection);
  add(EffectId::combatText, buildCombatText);
  add(EffectId::cargoText, buildCargoText);
  add(EffectId::talkBubble, buildTalkBubble);
  add(EffectId::groupShare, buildGroupShare);
  // The ids with and without DP share a builder too, which has to tell them apart by the action if
  // at all.
  add(EffectId::groupFullShare, buildGroupFullShare);
  add(EffectId::groupFullShareWithDP, buildGroupFullShare);
  add(EffectId::dominationReward, buildDominationReward);
  add(Rewards::CREDITS, buildCreditsReward);
  add(Rewards::XP, buildXPReward);
  add(Rewards::DP, buildDPReward);
  add(Rewards::GROUP_CREDITS, buildGroupCredits);
  add(Rewards::DROP_ITEM, buildDropItem);
  add(Rewards::DROPBOX_ITEM, buildDropBoxItem);
}

// Compares text, so an id has to be written just as the row has it: "0401" doesn't find "401". If
// two rows had the same id, the one added first would win.
const EffectRow* getEffectData(std::string_view effectId) {
  for (const EffectRow& row : Global::features->rows<EffectRow>())
    if (row.id == effectId) return &row;
  return nullptr;
}

}  // namespace quennary
