#include "display/ease.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/space/effects/pieces/blast_debris.h"
#include "game/space/effects/pieces/builders.h"
#include "game/space/effects/pieces/effect_gpu.h"
#include "game/space/effects/pieces/tails.h"
#include "game/space/effects/sector_effects.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr double kExplosionRate = 20;  // frames a second
constexpr float kExplosionScale = 1.5f;
constexpr float kBombShake = 110;
constexpr double kBombShakeSeconds = 1.2;

class Explosion : public PictureEffect {
 public:
  /// An empty `sound` is none.
  Explosion(ActionEffect& owner, std::string_view picture, Vector2D place, float scale, std::string sound)
      : PictureEffect(owner, EffectLayer::blasts, picture, {kExplosionRate, false}),
        sound_(std::move(sound)) {
    moveTo(place);
    display->setScale(scale * kExplosionScale);
    display->rotation = float(effectChance().real(0, 4 * kQuarterTurn));
  }

 private:
  void start() override {
    if (!sound_.empty()) playSpawnSound(owner, sound_);
  }
  const std::string sound_;
};

/// Enlarged, a texture's edge blends with the emptiness around it, which would show as seams in the ring.
TexturePtr withoutBorder(const Texture& texture) {
  const Rect& all = texture.region();
  return std::make_shared<const Texture>(
      texture.page(), Rect{all.x + 1, all.y + 1, all.width - 1, all.height - 1}, Rect{}, texture.scale());
}

/// The ring of a bomb, made of four quarters. A larger one grows for longer.
class ShockwaveRing : public GroupEffect {
 public:
  ShockwaveRing(ActionEffect& owner, Vector2D place, double size, double alpha)
      : GroupEffect(owner), size_(size), alpha_(alpha) {
    moveTo(place);
    Global::textures->createAtlas(scope, "shockwavepart", [this](const FramesPtr& frames) {
      const TexturePtr quarter = withoutBorder(*frames->front());
      for (int i = 0; i < 4; ++i) group.add(make<Image>(quarter))->rotation = float(i) * kQuarterTurn;
    });
  }

 private:
  void step() override {
    const double grown = partOf(0, 2 * size_);
    if (grown >= 1) return impact();
    display->setScale(float(8 * size_ * Ease::quadOut(grown)));
    display->alpha = float(alpha_ * (1 - Ease::quadOut(partOf(1.9 * size_, 0.3 * size_))));
  }
  const double size_, alpha_;
};

std::string oneOf(std::initializer_list<const char*> sounds) {
  return sounds.begin()[effectChance().whole(0, int(sounds.size()) - 1)];
}

/// By what explodes, or by who has rammed it.
std::string explosionSound(const ActionEffect& effect) {
  const Entity &target = *effect.target.get(), *const targeter = effect.targeter.get();
  const auto looksLike = [](const Entity& entity, std::initializer_list<std::string_view> pictures) {
    return std::ranges::count(pictures, entity.display().currentDisplay()) > 0;
  };
  if (target.is(EntityKind::asteroid)) return "SFX_astroid_explosion";
  const bool rammed =
      targeter && targeter->is(EntityKind::npc) && targeter->getValue("standard_tactic").view() == "kamikaze";
  if (rammed && !looksLike(*targeter, {"hivelingkamikaze", "biorocket"})) return "27_explosion_kamikaze";
  if (rammed || looksLike(target, {"hivelingspark", "hivelingkamikaze", "biorocket"}))
    return oneOf({"bio_explosion_small_01", "bio_explosion_small_02"});
  if (looksLike(target, {"spawnbiorocket", "spawnspread", "spawnspark"}))
    return oneOf({"bio_explosion_large_01", "bio_explosion_large_02"});
  if (looksLike(target, {"hivelordboss", "hivelord"})) return "fx_spezial_explosion_6668";
  if (looksLike(target, {"cocoon"})) return "explosion_cocoon";
  return oneOf(
      {"23_explosion_klein_01", "24_explosion_klein_02", "25_explosion_mittel_01", "26_explosion_mittel_02"});
}

/// The bomb is at its point, and explodes, when the server's time says so.
void launchBomb(ActionEffect& effect, const BombLook& look) {
  const Action& action = *effect.action;
  const Entity* const thrower = effect.targeter.get();
  if (!thrower) return;
  const Vector2D from = action.startPos.value_or(thrower->position);
  const Vector2D point{action.target["x"].real(), action.target["y"].real()};
  const double seconds =
      std::max(0.0, (action.target["explosionTime"].real() - Global::server->getServerTime()) / 1000);

  const bool cluster = look.kind == BombKind::cluster;
  const TimedPath path =
      cluster ? TimedPath::lobbed(from, point, seconds, effectChance()) : TimedPath{from, seconds, point};
  auto& bomb = effect.add<Flying<TimedPath>>(EffectLayer::missiles, look.projectile, from, path);
  bomb.isBlast = true;
  addSmokeTail(bomb, cluster ? 60 : look.kind == BombKind::big ? 20 : 70);
  const std::string sound = "weapon_missile_" + effect.row.id;
  Global::sounds->stop(sound);
  playSpawnSound(effect, sound);

  addBlastDebris(effect, look.explosion, point, cluster ? 0.9f : 1.7f).delay = seconds;
  auto& explosion = effect.add<Explosion>(look.explosion, point, 2, "fx_spezial_explosion_" + effect.row.id);
  explosion.isBlast = true;
  explosion.delay = seconds;
  const auto addRing = [&](double size, double delay, double alpha) {
    auto& ring = effect.add<ShockwaveRing>(point, size, alpha);
    ring.isBlast = true;
    ring.delay = seconds + delay;
    ring.display->tint = thrower->getLevelColorSlot(action.targeter["slot"].number());
  };
  if (cluster)
    addRing(0.15, effectChance().real(0, 0.1), 0.3);
  else
    addRing(1, 0, 0.8);
  if (look.kind == BombKind::big) addRing(0.5, 0.1, 0.4);
  effect.add<Cue>(seconds, [point](Cue&) {
    if (const Player* const own = Global::getPlayer())
      Global::world->camera.shake((point - own->position).toPoint(), kBombShake, kBombShakeSeconds);
  });
}

}  // namespace

void buildBomb(ActionEffect& effect, const BombLook& look) {
  const Action& action = *effect.action;
  const Entity* const thrower = effect.targeter.get();
  if (!thrower || !action.target.has("x") || !action.target.has("y")) return;
  bool waits = false;
  if (thrower->isPlayer()) Global::world->effects->ownBombReady(action.targeter["slotId"].number(), waits);
  if (!waits) return launchBomb(effect, look);
  IEffect& waiting = effect.add<IEffect>();
  waiting.hasImpact = false;
  effect.continueSpawn = [&effect, &look, &waiting] {
    launchBomb(effect, look);
    waiting.impact();
  };
}

void buildDestruction(ActionEffect& effect, const DestructionLook& look) {
  if (!look.silent) addBlastDebris(effect, look.picture, effect.target.position(), look.scale);
  effect.add<Explosion>(look.picture, effect.target.position(), look.scale,
                        look.silent ? "" : explosionSound(effect));
}

void buildShockwave(ActionEffect& effect) {
  Random& chance = effectChance();
  for (const int radius : {300, 200, 200, 100, 100}) {
    const Vector2D place = effect.target.position() + randomDirection(radius * chance.real(0.3, 1));
    effect.add<Explosion>("fx_explosion05", place, float(chance.real(0.2, 0.5)), explosionSound(effect))
        .delay = chance.real(0, 0.4);
  }
}

void buildKamikaze(ActionEffect& effect) {
  const bool aliens = Global::world->sector.getCurrent()->isInstanceSector();
  const Vector2D place = effect.target.position();
  const char* const picture = aliens ? "fx_alien_explosion05" : "fx_explosion05";
  addBlastDebris(effect, picture, place, 0.8f);
  // The hit and its result are shown while the explosion still plays.
  effect.add<Explosion>(picture, place, 1, explosionSound(effect)).hasImpact = false;
  Cue& hit = effect.add<Cue>(0.02);
  hit.position = place;
  hit.hasImpact = true;
}

}  // namespace quennary
