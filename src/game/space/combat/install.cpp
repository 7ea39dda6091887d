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
#include "platform/device.h"
#include "platform/window.h"

namespace quennary {
namespace {

Player* ownShip() { return Global::world ? Global::world->player.get() : nullptr; }

/// Flies to the nearest pirate and holds the pointer towards it, as a player does, until one has fallen.
/// Where there is a pad to fire with, that is where the finger pulls.
class Hunt {
 public:
  Hunt(DisplayObjectPtr pad, double seconds) : pad_(std::move(pad)), left_(seconds) {}

  std::optional<Console::Result> operator()(double seconds) {
    Player* const ship = ownShip();
    const Entity* const prey = ship ? nearest(*ship) : nullptr;
    const bool won = held_ && ship && !Global::world->entities.isListed(prey_);
    left_ -= seconds;
    const bool ends = won || left_ <= 0 || !ship;
    if (prey && !ends) {
      const Vector2D way = prey->position - ship->position;
      const Point own = pad_ ? pad_->toStage({}) : ship->getScreenPosition();
      place_ = own + way.getNormalized().toPoint() * (pad_ ? kPull : kAway);
      prey_ = prey->getId();
      if (way.length() < ship->crosshair().currentMaxRange() * 0.8) {
        if (ship->movement().isMoving()) ship->movement().stop();
        point(std::exchange(held_, true) ? PointerInput::Phase::moved : PointerInput::Phase::began);
        return std::nullopt;
      }
      ship->steer(FrameAngle::radToFrame(way.toRotation()));
      ship->thrust();
    }
    if (std::exchange(held_, false)) point(PointerInput::Phase::ended);
    if (!ends) return std::nullopt;
    if (ship) ship->movement().stop();
    return won ? Console::Result{} : Console::Result{"no pirate has fallen", false};
  }

 private:
  static constexpr float kAway = 110;  // pixels from the own ship, where no window is
  static constexpr float kPull = 40;   // the same from the pad's middle, still on it

  static const Entity* nearest(const Player& ship) {
    const Entity* best = nullptr;
    for (const Entity* one : Global::world->entities.getEntitylistByKind(EntityKind::npc))
      if (!best || one->position.distanceTo(ship.position) < best->position.distanceTo(ship.position))
        best = one;
    return best;
  }
  void point(PointerInput::Phase phase) {
    Global::engine->window->inject(PointerInput{Device::current().touch ? 1 : 0, phase, place_.x, place_.y});
  }

  const DisplayObjectPtr pad_;
  double left_;
  Point place_;
  int prey_ = -1;
  bool held_ = false;
};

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
  console.add("hunt [SECONDS]", [&console](const Console::Words& words) -> Console::Job {
    return Hunt(console.find("firing/stick"), words.empty() ? 30 : Value(words[0]).real());
  });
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
