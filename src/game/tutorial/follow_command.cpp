#include "game/tutorial/follow_command.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <map>

#include "display/console.h"
#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/progress/achievements/achievements.h"
#include "game/progress/missions/mission_controller.h"
#include "game/space/outposts/outpost.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/ships/player.h"
#include "game/space/travel/arrows.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/script/entity_guide.h"
#include "game/tutorial/script/outpost_guide.h"
#include "game/windows/ui_window.h"
#include "rules/combat.h"

namespace quennary {
namespace {

/// Holds keys, mouse button and fingers, and lets them go when it has no more use for them.
class Hands {
 public:
  explicit Hands(Console& console)
      : steering_(console.find("steering/stick")), firing_(console.find("firing/stick")) {}

  /// Directions have the length 1; none lets go.
  void steer(std::optional<Point> way) {
    if (steering_) return hold(1, steering_->toStage({}), kPull, way);
    const Point to = way.value_or(Point{});
    press('W', to.y < -kDiagonal);
    press('S', to.y > kDiagonal);
    press('A', to.x < -kDiagonal);
    press('D', to.x > kDiagonal);
  }

  void aim(Point ship, std::optional<Point> way) {
    if (firing_) return hold(2, firing_->toStage({}), kPull, way);
    // A press on a menu fires nothing, so the button goes down over open space and the mouse moves on.
    if (way && !pointers_.contains(kMouse)) hold(kMouse, ship, kFarAway, openSpace(ship));
    if (!way || pointers_.contains(kMouse)) hold(kMouse, ship, kAway, way);
  }

 private:
  static constexpr float kDiagonal = 0.38f, kPull = 40, kAway = 70, kFarAway = 200;
  static constexpr int kMouse = 0;

  static std::optional<Point> openSpace(Point ship) {
    Stage& stage = *Global::engine->stage;
    for (const Point way : {Point{0, 1}, {-1, 0}, {1, 0}, {0, -1}})
      if (stage.hit(ship + way * kFarAway) == stage.scene().get()) return way;
    return std::nullopt;
  }

  void press(char letter, bool down) {
    if (std::exchange(keys_[letter], down) == down) return;
    KeyInput input{Key(letter)};
    input.down = down;
    Global::engine->window->inject(input);
  }

  void hold(int pointer, Point middle, float reach, std::optional<Point> way) {
    using Phase = PointerInput::Phase;
    const bool held = pointers_.contains(pointer);
    if (!way && !held) return;
    const Point place = way ? middle + *way * reach : pointers_[pointer];
    pointers_[pointer] = place;
    if (!way) pointers_.erase(pointer);
    // A short click would open the profile of a pilot who flies past.
    const Phase release = pointer == kMouse ? Phase::cancelled : Phase::ended;
    const Phase phase = !way ? release : held ? Phase::moved : Phase::began;
    Global::engine->window->inject(PointerInput{pointer, phase, place.x, place.y});
  }

  const DisplayObjectPtr steering_, firing_;
  std::map<char, bool> keys_;
  std::map<int, Point> pointers_;
};

/// What a flight is after. `ship` is none while the game loads, `left` are the seconds that it may still
/// take.
struct Task {
  std::function<const Entity*(const Player& ship)> target;
  std::function<bool(const Player* ship, const Entity* target, double left)> isDone;
  bool fires = true;
};

/// Flies to the target, and shoots at it if the task says so. It takes a repair kit when the shield is low.
class Flight {
 public:
  Flight(Console& console, Task task, double seconds)
      : hands_(console), task_(std::move(task)), left_(seconds) {}

  std::optional<Console::Result> operator()(double seconds) {
    const Player* const ship = EntityGuide::flyingShip();
    const Entity* const target = ship ? task_.target(*ship) : nullptr;
    const bool inReach = task_.fires && target && EntityGuide::distanceTo(*target) < kReach;
    const bool done = task_.isDone(ship, target, left_);
    // Loading a sector takes its real time, however fast the frames count.
    const bool ends = done || (left_ -= ship ? seconds : seconds / kLoadingPatience) <= 0;
    std::optional<Point> way;
    if (target && !ends) way = (target->position - ship->position).getNormalized().toPoint();
    // Keys that were pressed while the game had them locked only count when they are pressed again.
    const bool regrips = (sinceGrip_ += seconds) > 1;
    if (regrips) sinceGrip_ = 0;
    hands_.steer(inReach || regrips ? std::nullopt : way);
    hands_.aim(ship ? ship->getScreenPosition() : Point{},
               inReach && target->getFaction() != ship->getFaction() ? way : std::nullopt);
    if (task_.fires && ship && ship->hasLowShield() && (untilRepair_ -= seconds) <= 0) {
      untilRepair_ = kRepairPause;
      Global::requests->fire(WeaponSlot::DEVICE_REPAIRKIT);
    }
    if (!ends) return std::nullopt;
    if (done) return Console::Result{};
    if (!target) return Console::Result{"there is nothing to fly to", false};
    return Console::Result{fmt::format("{} is still {} away and has a shield of {}", target->getName(),
                                       EntityGuide::distanceTo(*target), target->getCurrentShield()),
                           false};
  }

 private:
  /// Asteroids drift, and the mining laser must still reach them when the ship has stopped.
  static constexpr int kReach = 240;
  static constexpr double kRepairPause = 5, kLoadingPatience = 6;

  Hands hands_;
  Task task_;
  double left_, untilRepair_ = 0, sinceGrip_ = 0;
};

const Entity* arrowTarget(const Player& ship) { return ship.part<ArrowsGpuManager>().getTarget(); }

/// Patrols come back without end, so where waves attack only these count.
const Entity* nearestPirate(bool ofWave) {
  std::vector<Entity*> pirates = Global::world->entities.getEntitylistByKind(EntityKind::npc);
  if (ofWave) std::erase_if(pirates, [](const Entity* one) { return !one->getValue("in_wave").flag(); });
  return EntityGuide::nearest(pirates);
}

bool hasModalWindow() {
  return std::ranges::any_of(UIWindow::openWindows(), [](const auto& open) { return open->options.modal; });
}

/// The goal for which the arrow was first seen.
class ArrowGoal {
 public:
  void note(const Entity* target) {
    if (target && name_.empty()) name_ = now();
  }
  bool isKnown() const { return !name_.empty(); }
  bool isOver() const { return isKnown() && name_ != now(); }

 private:
  static std::string now() { return Achievements::get().getGoals()[0].name(); }
  std::string name_;
};

/// To the arrow's target, until its menu is marked or the goal changes.
Task follow(const Console& console) {
  const auto isDone = [&console, goal = ArrowGoal()](const Player* ship, const Entity* target,
                                                     double) mutable {
    constexpr int kBeside = 200;
    goal.note(target);
    return goal.isOver() || (target && EntityGuide::distanceTo(*target) < kBeside) ||
           (ship && console.find("gameui/pointer_arrow"));
  };
  return {arrowTarget, isDone, false};
}

bool isSiteHere() {
  return OutpostGuide::current() && OutpostGuide::current()->getModel().isUnderConstruction();
}

/// From target to target, until the goal changes, a window opens or the target is a wreck. Where no arrow
/// leads, it is after the pirates. The pilot's group may build before the wreck was seen.
Task followFire(const Console&) {
  const auto isDone = [goal = ArrowGoal(), siteBefore = isSiteHere()](const Player* ship,
                                                                      const Entity* target, double) mutable {
    goal.note(target);
    return goal.isKnown() && (!ship || goal.isOver() || hasModalWindow() || (!siteBefore && isSiteHere()) ||
                              (target && target->is(EntityKind::outpost) && target->getCurrentShield() <= 0));
  };
  const auto target = [](const Player& ship) {
    const Entity* const shown = arrowTarget(ship);
    return shown ? shown : nearestPirate(false);
  };
  return {target, isDone};
}

/// Until the construction site is none any more.
Task defend(const Console&) {
  const auto target = [](const Player&) -> const Entity* {
    const Entity* const attacker = nearestPirate(true);
    return attacker ? attacker : OutpostGuide::current();
  };
  return {target, [](const Player* ship, const Entity*, double) { return !ship || !isSiteHere(); }};
}

bool isMining() {
  const Player* const ship = EntityGuide::flyingShip();
  return ship && ship->weapons.currentAutoFireType() == WeaponSlot::DEVICE_MINING;
}

/// The pirates that have fallen, and the tasks that are done.
int deeds() {
  int done = Global::basePlayer->getNPCKills();
  for (const MissionPtr& mission : MissionController::get().getMissions())
    done += mission->getNumTaskCompleted();
  return done;
}

/// Until a pirate has fallen or, with the mining laser on, a task is done. No task may want what is mined, so
/// the end of the time will do as well.
Task hunt(const Console&) {
  const auto target = [](const Player&) {
    return EntityGuide::nearest(
        Global::world->entities.getEntitylistByKind(isMining() ? EntityKind::asteroid : EntityKind::npc));
  };
  return {target, [before = deeds()](const Player*, const Entity*, double left) {
            return deeds() > before || (left < 1 && isMining());
          }};
}

}  // namespace

void addFollowCommands(Console& console) {
  constexpr std::pair<const char*, Task (*)(const Console&)> kCommands[] = {
      {"follow [SECONDS]", follow},
      {"follow-fire [SECONDS]", followFire},
      {"defend [SECONDS]", defend},
      {"hunt [SECONDS]", hunt}};
  for (const auto& [usage, task] : kCommands)
    console.add(usage, [&console, begin = task](const Console::Words& words) -> Console::Job {
      return Flight(console, begin(console), words.empty() ? 120 : Value(words[0]).real());
    });
}

}  // namespace quennary
