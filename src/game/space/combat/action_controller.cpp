#include "game/space/combat/action_controller.h"

#include <fmt/format.h>

#include <algorithm>

#include "controls/theme.h"
#include "display/engine.h"
#include "game/assets/sound/music_stream.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/angles.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/space/objects/sector_objects.h"
#include "game/space/ships/ships.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr int kRepairs = 9, kMines = 13;
constexpr Duration kPeaceAfter = 25s;

/// The pictures of shots are numbered with gaps.
SectorEffects::Shot shotOf(int effect, int level) {
  constexpr int kEnergy[] = {1, 2, 3, 4, 5, 7, 8, 9, 10, 13, 16, 17, 19};
  const char letter = "abcd"[std::clamp(level, 0, 2)];
  if (effect > 400 && effect <= 400 + int(std::size(kEnergy)))
    return {fmt::format("fx_weapon_energy{:02}{}", kEnergy[effect - 401], effect == 411 ? 'b' : letter), 650};
  if (effect > 500 && effect <= 513)
    return {fmt::format("fx_weapon_missile{:02}{}", effect - 500, letter), 800};
  return {"", 0};
}

/// numberFormat() lines columns up; here a single digit stands by itself.
std::string amountOf(int amount) {
  return amount < 10 ? std::to_string(amount) : Utils::numberFormat(amount);
}

constexpr std::pair<int, const char*> kBombs[] = {
    {602, "multilauncher_projectile"}, {603, "redbomb_projectile"},  {605, "FatDevil_projectile"},
    {606, "EMPBomb_projectile"},       {607, "HealBomb_projectile"}, {608, "nano_projectile"},
    {609, "EMPBomb_projectile"},       {610, "HealBomb_projectile"}, {6668, "BioNuke_projectile"},
    {6669, "UnstealthNuke_projectile"}};

double volumeAt(Vector2D place) {
  const Point from = place.toPoint() - Global::world->camera.position();
  return Global::sounds->spaceVolume(from.length());
}

}  // namespace

ActionController::ActionController(Engine& engine, SectorEffects& effects)
    : engine_(engine), effects_(effects) {
  Global::server->setActionCallback(scope_, [this](const Value& action) { act(action); });
}

void ActionController::changeLevel() {
  effects_.clear();
  peace_.reset();
  fighting_ = false;
}

void ActionController::act(const Value& action) {
  GameWorld& world = *Global::world;
  const Value &by = action["targeter_values"], &on = action["target_values"];
  Entity* const shooter = world.entities.getEntity(action["targeter"].number(-1));
  Entity* const target = world.entities.getEntity(action["target"].number(-1));
  if (shooter && shooter == world.player.get()) world.player->weapons.fired(by);
  if (shooter && by.has("missed_shoot")) return miss(action, *shooter);
  if (shooter && on.has("explosionTime")) return throwBomb(action, *shooter);
  if (!target) return;
  if (on.has("booster_start")) {
    auto* const ship = dynamic_cast<SpaceShip*>(target);
    if (ship) on["booster_start"].number() == 1 ? ship->mods.add(on) : ship->mods.remove(on["name"].text());
    return;
  }

  // Others may look at it before the shot is there.
  const int before = target->getCurrentShield(), now = std::max(0, on["shield"].number(before)),
            lost = before - now;
  target->keepShield(now);
  const int from = shooter ? shooter->getId() : -1, to = target->getId();
  const auto hit = [this, action, from, to, lost](Vector2D place) { arrive(action, from, to, lost, place); };
  if (lost > 0 && action["action_id"].number() != kMines) fight();

  const int effect = on["effectId"].number();
  const SectorEffects::Shot shot = shotOf(effect, by["weapon_level"].number());
  if (shooter && !shot.picture.empty() && (shooter->isInView() || target->isInView())) {
    const bool missile = effect > 500;
    Global::sounds->play(fmt::format("weapon_{}_{}", missile ? "missile" : "energy", effect),
                         volumeAt(shooter->position));
    return effects_.shoot(shot, shooter->position, to, hit);
  }
  if (shooter && action["action_id"].number() == kMines) {
    effects_.beam("mininglaser", from, to, 1.2);
    Global::sounds->play("31_mining-laser_abbau", volumeAt(shooter->position));
  } else if (action["action_id"].number() == kRepairs) {
    effects_.burst("HEALING_", target->position, 1, 30, 0, Blend::screen);
    Global::sounds->play("21_repairkit_klein", volumeAt(target->position));
  }
  hit(target->position);
}

void ActionController::throwBomb(const Value& action, const Entity& by) {
  const Value& about = action["target_values"];
  const int effect = about["effectId"].number();
  const char* picture = "goldbomb_projectile";
  for (const auto& [id, name] : kBombs)
    if (id == effect) picture = name;
  const Vector2D place{about["x"].real(), about["y"].real()};
  const double seconds =
      std::max(0.1, (about["explosionTime"].real() - Global::server->getServerTime()) / 1000);
  Global::sounds->play(fmt::format("weapon_missile_{}", effect), volumeAt(by.position));
  effects_.bomb(picture, by.position, place, seconds, [this, place, effect] {
    effects_.burst(effect == 6668 ? "fx_alien_explosion05" : "fx_explosion05", place, 3);
    effects_.shockwave(place, 240);
    Global::sounds->play(fmt::format("fx_spezial_explosion_{}", effect), volumeAt(place));
    if (const Player* own = Global::world->player.get())
      Global::world->camera.shake((place - own->position).toPoint(), 50, 1.2);
  });
}

void ActionController::miss(const Value& action, const Entity& by) {
  const Value& about = action["targeter_values"];
  const SectorEffects::Shot shot =
      shotOf(action["target_values"]["effectId"].number(), about["weapon_level"].number());
  if (shot.picture.empty() || !by.isInView()) return;
  const double range = by.data()["slot" + about["slotId"].text()]["max_range_base"].real(400);
  effects_.shootAhead(shot, by.position, about["missed_shoot_angle"].real() * MathUtils::DEG_TO_RAD, range);
}

void ActionController::arrive(const Value& action, int by, int on, int lost, Vector2D from) {
  GameWorld& world = *Global::world;
  Entity* const target = world.entities.getEntity(on);
  if (!target) return;
  const Value& about = action["targeter_values"];
  const bool own = world.player && (by == world.player->getId() || on == world.player->getId());
  const bool critical = about["critical"].number() == 1, rock = dynamic_cast<Asteroid*>(target);
  const float width = target->display().rect().width;

  target->showShield(critical);
  if (lost > 0 && !rock) {
    const float side = float((from - target->position).toRotation());
    effects_.burst("shield_wave01", target->position, (width + 15) / 160, 30, side + 1.5707963f,
                   Blend::screen);
  }
  if (own && lost != 0 && !rock)
    effects_.text(fmt::format("{}{}", lost > 0 ? "-" : "+", amountOf(std::abs(lost))), target->position,
                  lost < 0                      ? theme::kFaction2
                  : on == world.player->getId() ? theme::kDanger
                  : critical                    ? theme::kGold
                                                : theme::kText,
                  critical ? 30 : 22);
  if (about["raided"].number() > 0 && own)
    effects_.text("+" + about["raided"].text(), target->position, theme::kGold);
  if (!action["target_values"].has("shield") || target->getCurrentShield() > 0) return;

  const Vector2D place = target->position;
  effects_.burst(rock ? "Asteroid_Explode_" : "fx_explosion05", place, std::clamp(width / 110, 0.8f, 3.f));
  Global::sounds->play(rock          ? "SFX_astroid_explosion"
                       : width < 120 ? "23_explosion_klein_01"
                                     : "25_explosion_mittel_01",
                       volumeAt(place));
  if (world.player && by == world.player->getId()) showReward(about, place);
  if (target != world.player.get()) return world.entities.remove(on);
  effects_.text(Global::_ln("deathstats.title"), place, theme::kDanger, 36, 0.5);
  world.loseShip();
}

void ActionController::showReward(const Value& reward, Vector2D place) {
  const struct {
    const char *key, *words;
    Rgb color;
  } kinds[] = {{"credits_ship_reward", "credits", theme::kText},
               {"xp_ship_reward", "XP", theme::kAccent},
               {"domination_points_ship_reward", "DP", theme::kGold}};
  double delay = 0.4;
  for (const auto& [key, words, color] : kinds)
    if (const int amount = reward[key].number(); amount > 0) {
      effects_.text(fmt::format("+{} {}", amountOf(amount), words), place, color, 20, delay);
      delay += 0.35;
    }
}

void ActionController::fight() {
  const SectorPtr sector = Global::world->sector.getCurrent();
  if (!std::exchange(fighting_, true))
    Global::music->fade(sector->isInstanceSector() ? MusicStream::FIGHT_INSTANCE : MusicStream::FIGHT);
  peace_.reset();
  engine_.clock.after(peace_, kPeaceAfter, [this, sector] {
    fighting_ = false;
    Global::music->fade(sector->getOwnerFaction() == 0 ? MusicStream::PVP : MusicStream::NEUTRAL);
  });
}

}  // namespace quennary
