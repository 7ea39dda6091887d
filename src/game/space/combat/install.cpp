#include "display/console.h"
#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/core/angles.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/space/combat/action_controller.h"
#include "game/space/effects/sector_effects.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

Player* ownShip() { return Global::world ? Global::world->player.get() : nullptr; }

/// Counts what was fought and shown, for the console's value `fight`: `fight.hits`, `fight.effects.9000`.
class FightLog {
 public:
  explicit FightLog(GameWorld& world) {
    world.part<ActionController>().applied.connect(scope_, [this](const Action& action) {
      const int damage = action.damageToShield;
      if (action.missed || action.isMissed()) add(values, "misses", 1);
      if (damage == 0) return;
      add(values, damage > 0 ? "hits" : "repairs", 1);
      values.set(damage > 0 ? "damage" : "repaired", std::abs(damage));
    });
    world.effects->started.connect(scope_, [this](const ActionEffect& effect) {
      add(values.entry("effects"), effect.row.id, 1);
      if (const Value* const alert = effect.action->target.find("alert"))
        values.set("text", (*alert)["value"]);
    });
  }

  Value values = Value::object({{"hits", 0}, {"misses", 0}, {"repairs", 0}, {"effects", Value::object()}});

 private:
  static void add(Value& counts, std::string_view key, int amount) {
    counts.set(key, counts[key].integer() + amount);
  }

  Scope scope_;
};

void addCommands(Console& console) {
  const auto command = [&console](const char* usage, void (*act)(Player&, const Console::Words&)) {
    console.addQuick(usage, [act](const Console::Words& words) -> Console::Result {
      if (!ownShip() || words.empty()) return {"this needs a ship in space and a value", false};
      act(*ownShip(), words);
      return {};
    });
  };
  command("aim DEGREES|off", [](Player& ship, const Console::Words& words) {
    if (words[0] == "off") return ship.crosshair().hide();
    ship.crosshair().setRotation(ShipCrosshair::stepOf(Value(words[0]).real() * MathUtils::DEG_TO_RAD));
    ship.crosshair().show();
  });
  command("use SLOT [DX DY]", [](Player& ship, const Console::Words& words) {
    const int slot = Value(words[0]).number();
    if (words.size() < 3) return Global::requests->fire(slot);
    const Vector2D place = ship.position + Vector2D{Value(words[1]).real(), Value(words[2]).real()};
    Global::requests->doActionOnXY(slot, int(place.x), int(place.y));
  });
}

}  // namespace

void installCombat(Features& features) {
  features.add(worldPart<ActionController>());
  features.add(worldPart<FightLog>());
  features.add(
      ConsoleValue{"fight", [] { return Global::world ? Global::world->part<FightLog>().values : Value(); }});
  features.add(ConsoleCommands{addCommands});
}

}  // namespace quennary
