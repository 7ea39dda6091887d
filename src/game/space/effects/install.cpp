#include <fmt/format.h>

#include <algorithm>

#include "controls/theme.h"
#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/angles.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/space/effects/action_effect.h"
#include "game/space/effects/combat_text_manager.h"
#include "game/space/effects/effect_table.h"
#include "game/space/ships/space_ship.h"
#include "game/space/world/game_world.h"

// TODO(space/effects): the full pieces, paths and rows in place of these first ones.
namespace quennary {
namespace {

constexpr double kFramesPerSecond = 60;
constexpr float kQuarterTurn = 1.5707963f;

void play(std::string_view sound, Vector2D place) {
  const Point from = place.toPoint() - Global::world->camera.position();
  Global::sounds->play(sound, Global::sounds->spaceVolume(from.length()));
}

/// A piece that shows the frames of one texture name.
struct ArtPiece : IEffect {
  ArtPiece(ActionEffect& effect, const std::string& name, double perSecond = 20, bool loops = true)
      : IEffect(effect) {
    Global::textures->createAtlas(scope, name, [=, this](const FramesPtr& frames) {
      const auto clip = display->add(make<FrameClip>(*frames, perSecond, loops));
      clip->centrePivot();
      owner.engine.motion.add(clip);
      if (!loops) clip->on(scope, "complete", [this](Event&) { impact(); });
    });
  }
  void moveTo(Vector2D place) {
    position = place;
    display->moveTo(float(place.x), float(place.y));
  }
};

/// Flies after its target, or to a fixed place. Shots are drawn pointing up.
struct Flight : ArtPiece {
  Flight(ActionEffect& effect, const std::string& name, double speed, std::optional<Vector2D> goal = {})
      : ArtPiece(effect, name), step(speed / kFramesPerSecond), goal(goal) {
    Flight::update(false);
  }
  void update(bool) override {
    const Vector2D way = goal.value_or(owner.targetPosition()) - position;
    if (way.length() <= step) return impact();
    moveTo(position + way.getNormalized() * step);
    display->rotation = float(way.toRotation()) + kQuarterTurn;
  }
  const double step;
  const std::optional<Vector2D> goal;
};

struct Beam : ArtPiece {
  Beam(ActionEffect& effect, const std::string& name) : ArtPiece(effect, name) {
    owner.engine.clock.after(scope, 1s, [this] { impact(); });
    Beam::update(false);
  }
  void update(bool) override {
    const Vector2D from = owner.startPosition(), way = owner.targetPosition() - from;
    moveTo(from + way * 0.5);
    display->rotation = float(way.toRotation());
    display->scaleX = float(way.length()) / std::max(1.f, display->localBounds().width);
  }
};

struct RisingText : IEffect {
  RisingText(ActionEffect& effect, const std::string& words, Rgb color, float size, double delay = 0)
      : IEffect(effect) {
    TextStyle style = theme::heading(size, color);
    style.wrap = false;
    display->add(make<TextField>(0.f, 0.f, words, style))->centrePivot();
    position = owner.targetPosition();
    display->moveTo(float(position.x) + float(Utils::rand(-20, 20)), float(position.y));
    display->alpha = 0;
    FrameClock& motion = owner.engine.motion;
    motion.tween(scope, display, 0.15).from("scale", 0.5).to("scale", 1).delay(delay).ease(Ease::backOut);
    motion.tween(scope, display, 0.1).to("alpha", 1).delay(delay);
    motion.tween(scope, display, 1.1).to("y", display->y - 160).delay(delay);
    motion.tween(scope, display, 0.35).to("alpha", 0).delay(delay + 0.75).then([this] { impact(); });
  }
};

IEffect& burst(ActionEffect& effect, const char* name, Vector2D place, float size, std::string_view sound) {
  auto& piece = effect.add<ArtPiece>(name, 20, false);
  piece.moveTo(place);
  piece.display->setScale(size);
  play(sound, place);
  return piece;
}

void shot(ActionEffect& effect) {
  const Action& action = *effect.action;
  const EffectRow& row = effect.row;
  const char letter = row.id == "411" ? 'b' : "abc"[std::clamp(action.weapon_level, 0, 2)];
  const std::string art = fmt::format("fx_weapon_{}{}{}", row.kind, row.displayId, letter);
  std::optional<Vector2D> goal;
  if (action.missed) {
    const SpaceShip* const ship = Global::world->entities.getSpaceShip(action.targeterId);
    const int range = ship && ship->currentRange().max > 0 ? ship->currentRange().max : 400;
    goal = effect.startPosition() +
           Vector2D::rotToHeading(action.missedFreeAngle * MathUtils::DEG_TO_RAD) * range;
  }
  effect.add<Flight>(art, row.kind == "missile" ? 800 : 650, goal).hasImpact = !action.missed;
  play(fmt::format("weapon_{}_{}", row.kind, row.id), effect.startPosition());
}

Vector2D pointOf(const Action& action) { return {action.target["x"].real(), action.target["y"].real()}; }

void bomb(ActionEffect& effect, const char* art) {
  const Vector2D place = pointOf(*effect.action);
  const double left = effect.action->target["explosionTime"].real() - Global::server->getServerTime();
  const double speed = std::max(1.0, place.distanceTo(effect.startPosition())) / std::max(0.1, left / 1000);
  effect.add<Flight>(art, speed, place).isBlast = true;
  effect.completed.connect(effect.scope, [&effect, place] {
    burst(effect, "fx_explosion05", place, 3, "fx_spezial_explosion_" + effect.row.id).hasImpact = false;
  });
  play("weapon_missile_" + effect.row.id, effect.startPosition());
}

void explosion(ActionEffect& effect, const char* art, const char* sound) {
  const float size = std::clamp(float(effect.target.get()->width()) / 110, 0.8f, 3.f);
  burst(effect, art, effect.targetPosition(), size, sound);
}

void combatText(ActionEffect& effect) {
  constexpr Rgb kColors[] = {theme::kDanger, theme::kFaction2, theme::kWarning, theme::kGold, theme::kGold};
  const Value& alert = effect.action->target["alert"];
  const size_t type = size_t(alert["type"].number() - DText::DAMAGE);
  effect.add<RisingText>(alert["value"].text(), type < std::size(kColors) ? kColors[type] : theme::kText, 22);
}

}  // namespace

void installEffects(Features& features) {
  const auto row = [&](const Value& id, std::function<void(ActionEffect&)> build) {
    features.add(EffectRow{id.text(), std::move(build)});
  };
  constexpr int kEnergyArt[] = {1, 2, 3, 4, 5, 7, 8, 9, 10, 13, 16, 17, 19};
  for (int i = 0; i < int(std::size(kEnergyArt)); ++i) {
    features.add(
        EffectRow{std::to_string(401 + i), shot, false, "energy", fmt::format("{:02}", kEnergyArt[i])});
    features.add(EffectRow{std::to_string(501 + i), shot, false, "missile", fmt::format("{:02}", i + 1)});
  }
  constexpr std::pair<int, const char*> kBombs[] = {
      {601, "goldbomb_projectile"}, {602, "multilauncher_projectile"}, {603, "redbomb_projectile"},
      {605, "FatDevil_projectile"}, {606, "EMPBomb_projectile"},       {607, "HealBomb_projectile"},
      {608, "nano_projectile"},     {609, "EMPBomb_projectile"},       {610, "HealBomb_projectile"},
      {611, "goldbomb_projectile"}, {6668, "BioNuke_projectile"},      {6669, "UnstealthNuke_projectile"}};
  for (const auto& entry : kBombs)
    row(entry.first, [entry](ActionEffect& effect) { bomb(effect, entry.second); });
  row(EffectId::shockwave, [](ActionEffect& effect) {
    burst(effect, "fx_explosion05", effect.targetPosition(), 0.6f, "23_explosion_klein_01");
  });

  for (const int id : {EffectId::miningLaser, EffectId::miningLaserOld})
    row(id, [](ActionEffect& effect) {
      effect.add<Beam>("mininglaser");
      play("31_mining-laser_abbau", effect.startPosition());
    });
  row(EffectId::repairKit, [](ActionEffect& effect) {
    burst(effect, "HEALING_", effect.targetPosition(), 1, "21_repairkit_klein");
  });
  for (const int id : {EffectId::destruction, EffectId::alienDestruction, EffectId::cocoonDestruction})
    row(id, [](ActionEffect& effect) { explosion(effect, "fx_explosion05", "23_explosion_klein_01"); });
  for (const int id : {EffectId::asteroidDestruction, EffectId::alienAsteroidDestruction})
    row(id, [](ActionEffect& effect) { explosion(effect, "Asteroid_Explode_", "SFX_astroid_explosion"); });

  row(EffectId::combatText, combatText);
  const auto reward = [&](std::string_view id, const char* textKey, Rgb color, double delay) {
    row(id, [=](ActionEffect& effect) {
      const std::string amount = effect.action->targeter[id].text();
      effect.add<RisingText>(Global::_lnR(textKey, "<AMOUNT>", amount), color, 20, delay);
    });
  };
  reward(Rewards::CREDITS, "combat.reward.credits", theme::kText, 0.4);
  reward(Rewards::XP, "combat.reward.xp", theme::kAccent, 0.75);
  reward(Rewards::DP, "combat.reward.dp", theme::kGold, 1.1);
}

}  // namespace quennary
