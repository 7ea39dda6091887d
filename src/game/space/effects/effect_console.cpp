/*
 * Lets effects be tried out from the console, without a server that sends their actions.
 * playSample() turns an id and some option words into an action from the own ship and hands it to
 * the sector's effects. TableWalk does this for the whole table: it starts effects through
 * playSample(), hears of their end through `ended`, and gives a result once its last one is over.
 * The code reads the player and the world from Global, so the commands look for a ship before they
 * do anything else.
 */
#include "game/space/effects/effect_console.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <deque>
#include <set>

#include "base/json.h"
#include "display/console.h"
#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/space/effects/combat_text_manager.h"
#include "game/space/effects/sector_effects.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"
#include "rules/effect_samples.h"

namespace quennary {
namespace {

constexpr char kSparringName[] = "Sparring partner";
constexpr Vector2D kSparringPlace{380, 0};  // from the own ship

/// A pirate that only this client knows.
Entity& sparringPartner(const Player& own) {
  EntityController& entities = Global::world->entities;
  // The partner is found again by its nick, so that repeated samples share one pirate. A new one
  // appears only when none is listed, 380 to the right of where the ship is then.
  for (Entity* const one : entities.getEntitylistByKind(EntityKind::npc))
    if (one->getValue("nick").view() == kSparringName) return *one;
  const Vector2D place = own.position + kSparringPlace;
  return *entities.addFromData(Value::object({{"npc", 1},
                                              {"server_uid", entities.makeUpId()},
                                              {"typ", "npc"},
                                              {"type", "NPC_Raider"},
                                              {"nick", kSparringName},
                                              {"faction", 3},
                                              {"shield", 100},
                                              {"maxshield", 100},
                                              {"angle", 24},
                                              {"x", place.x},
                                              {"y", place.y},
                                              {"posx", place.x},
                                              {"posy", place.y}}));
}

/// Plays every row and waits for them all to end: at once, the guns at each level and in each way, or in turn
/// and under their ids, to be looked at. Art or sounds that are missing are reported by their libraries.
class TableWalk {
 public:
  // In turn, this only queues the ids and advance() plays them. Otherwise everything starts right
  // here, before the first advance(). An energy or missile row is then played 1 + 4 + 1 + 1 = 7
  // times, any other row once.
  explicit TableWalk(bool inTurn) {
    for (const EffectRow& row : Global::features->rows<EffectRow>()) {
      if (inTurn) {
        waiting_.push_back(row.id);
        continue;
      }
      play(row.id, {});
      if (!EffectId::isEnergy(Value(row.id).number()) && !EffectId::isMissile(Value(row.id).number()))
        continue;
      // Level 3 is the first to use the last picture of a row. The grades run 0, 1, 2, 0, so each
      // comes up at least once.
      for (int level = 0; level <= 3; ++level)
        play(row.id, {fmt::format("weapon_level={}", level), fmt::format("ammo_grade={}", level % 3)});
      play(row.id, {"missed"});
      play(row.id, {"projectile", "projectile_id=2"});
    }
  }

  /// None until the last one has ended.
  std::optional<Console::Result> advance() {
    // This has to come before the look at the queue: it is what makes the next id wait until the
    // one before has ended.
    if (running_ > 0) return std::nullopt;
    if (!waiting_.empty()) {
      Player* const own = Global::getPlayer();
      // The ship can be lost between two calls, and playSample() uses the player without a check.
      if (!own) return Console::Result{"the ship is gone", false};
      own->alerter().cargoNotification(waiting_.front());
      play(waiting_.front(), {});
      waiting_.pop_front();
      return std::nullopt;
    }
    if (failed_.empty()) return Console::Result{fmt::format("{} effects have ended", played_)};
    // `failed_` is a set, so a gun that failed in several ways is named once.
    return Console::Result{fmt::format("these showed nothing or did not end: {}", fmt::join(failed_, " ")),
                           false};
  }

 private:
  void play(const std::string& id, const Console::Words& options) {
    ActionEffect* const effect = playSample(id, options);
    if (!effect) {
      failed_.insert(id);
      return;
    }
    ++played_;
    ++running_;
    // The tractor beam lasts until its chunk has arrived.
    if (Value(id).number() == EffectId::tractorBeam)
      effect->engine.clock.after(effect->scope, 1s, [effect] { effect->flipTarget(); });
    // The limit is fixed when the effect starts. One that ends only at kLifetime or later is taken
    // as not having ended by itself and is listed as failed, but it still lowers `running_`, so
    // that the walk goes on.
    effect->ended.connect(scope_,
                          [this, effect, limit = effect->engine.clock.now() + ActionEffect::kLifetime] {
                            --running_;
                            if (effect->engine.clock.now() >= limit) failed_.insert(effect->row.id);
                          });
  }

  std::deque<std::string> waiting_;
  std::set<std::string> failed_;
  // `played_` counts what has started, `running_` what has not yet ended. An id that showed
  // nothing is in neither.
  int played_ = 0, running_ = 0;
  // Stands last so that it goes first: the handlers connected through it write to the fields
  // above.
  Scope scope_;
};

}  // namespace

// The options change the message, so they are applied before the Action is made from it. Only the
// miss is set on the finished action.
ActionEffect* playSample(const std::string& id, const std::vector<std::string>& options) {
  const auto has = [&](std::string_view word) { return std::ranges::count(options, word) > 0; };
  const Player& own = *Global::getPlayer();
  // With "self" the right side isn't evaluated, so no pirate is made.
  const Entity& target = has("self") ? static_cast<const Entity&>(own) : sparringPartner(own);
  Value message =
      sampleAction(id, {own.getId(), target.getId(), own.position.x, own.position.y, target.position.x,
                        target.position.y, int64_t(Global::server->getServerTime())});
  if (has("projectile")) message.set("action_id", ActionId::projectile);
  for (const std::string& option : options) {
    const size_t sign = option.find('=');
    // Plain words are passed over here, and so is the id, which the `effect` command leaves among
    // the options.
    if (sign == option.npos) continue;
    const std::string key = option.substr(0, sign), text = option.substr(sign + 1);
    // What isn't valid JSON is taken as text: "weapon_level=2" sets the number 2, "type=abc" the
    // string "abc".
    const Value value = parseJson(text).value_or(text);
    message.entry("targeter_values").set(key, value);
    message.entry("target_values").set(key, value);
    message.entry("target_values").entry("alert").set(key, value);
  }
  const auto action = std::make_shared<Action>(message);
  action->missed = has("missed");
  action->missedFreeAngle = -40;
  return Global::world->effects->add(action);
}

void addEffectCommands(Console& console) {
  const Console::Result noShip{"this needs a ship in space", false};
  console.addQuick("effect ID [missed|projectile|self] [KEY=JSON...]",
                   [noShip](const Console::Words& words) -> Console::Result {
                     if (!Global::getPlayer()) return noShip;
                     if (words.empty() || !playSample(words[0], words)) return {"that shows nothing", false};
                     return {};
                   });
  console.addQuick("mark X Y", [noShip](const Console::Words& words) -> Console::Result {
    if (!Global::getPlayer()) return noShip;
    if (words.size() < 2) return {"this needs a place in the sector", false};
    Global::world->effects->addPositionMarker({Value(words[0]).real(), Value(words[1]).real()}, kWhite);
    return {};
  });
  console.add("all-effects [in-turn]", [noShip](const Console::Words& words) -> Console::Job {
    if (!Global::getPlayer()) return [noShip](double) { return noShip; };
    // Shared, because the job below outlives this function and has to keep the walk, with its
    // counts and connections, from one call to the next.
    const auto walk = std::make_shared<TableWalk>(std::ranges::count(words, "in-turn") > 0);
    return [walk](double) { return walk->advance(); };
  });
}

}  // namespace quennary
