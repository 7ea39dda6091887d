#include "game/tutorial/follow_command.h"

#include <fmt/format.h>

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
#include "platform/device.h"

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

/// Without `fires` it ends beside the arrow's target, when its menu is marked or the goal changes. With it,
/// it goes on from target to target until the goal changes, a window opens or the target is a wreck. It takes
/// a repair kit when the shield is low. A defender needs no arrow: it fights until the construction site is
/// none any more. Nor does a hunter: it fights until a pirate has fallen or, with the mining laser on, mines
/// for some time or until a task of a mission is done.
class Follow {
 public:
  enum Manner { flies, fires, defends, hunts };
  Follow(Console& console, Manner manner, double seconds)
      : console_(console),
        hands_(console),
        fires_(manner != flies),
        defends_(manner == defends),
        hunts_(manner == hunts),
        left_(seconds) {}

  std::optional<Console::Result> operator()(double seconds) {
    const Player* const ship = EntityGuide::flyingShip();
    const Entity* const target = ship ? targetOf(*ship) : nullptr;
    const bool near = target && EntityGuide::distanceTo(*target) < (fires_ ? kNear : kBeside);
    if (target && goal_.empty()) goal_ = goalNow();
    const bool reachesGoal = !goal_.empty() && goal_ != goalNow();
    const bool fired = !ship || reachesGoal || EntityGuide::isInterrupted() ||
                       (!siteBefore_ && isSiteHere()) ||
                       (target && target->is(EntityKind::outpost) && target->getCurrentShield() <= 0);
    const bool followed = fires_ ? !goal_.empty() && fired
                                 : near || reachesGoal || (ship && console_.find("gameui/pointer_arrow"));
    const bool arrived = defends_ ? !ship || !isSiteHere()
                         : hunts_ ? deeds() > deedsBefore_ || hasMined()
                                  : followed;
    // Loading a sector takes its real time, however fast the frames count.
    const bool ends = arrived || (left_ -= ship ? seconds : seconds / kLoadingPatience) <= 0;
    std::optional<Point> way;
    if (target && !ends) way = (target->position - ship->position).getNormalized().toPoint();
    // Keys that were pressed while the game had them locked only count when they are pressed again.
    const bool regrips = (sinceGrip_ += seconds) > 1;
    if (regrips) sinceGrip_ = 0;
    hands_.steer(near || regrips ? std::nullopt : way);
    hands_.aim(ship ? ship->getScreenPosition() : Point{},
               near && fires_ && target->getFaction() != ship->getFaction() ? way : std::nullopt);
    if (fires_ && ship && ship->hasLowShield() && (untilRepair_ -= seconds) <= 0) {
      untilRepair_ = kRepairPause;
      Global::requests->fire(kRepairKit);
    }
    if (!ends) return std::nullopt;
    if (arrived) return Console::Result{};
    if (!target) return Console::Result{hunts_ ? "nobody is here to hunt" : "no arrow is shown", false};
    return Console::Result{
        fmt::format("the arrow still points at {}, which is {} away and has a shield of {}",
                    target->getName(), EntityGuide::distanceTo(*target), target->getCurrentShield()),
        false};
  }

 private:
  /// Asteroids drift, and the mining laser must still reach them when the ship has stopped.
  static constexpr int kNear = 240, kBeside = 200, kRepairKit = 6;
  static constexpr double kRepairPause = 5, kLoadingPatience = 6;
  static std::string goalNow() { return Achievements::get().getGoals()[0].name(); }

  static bool isSiteHere() {
    return OutpostGuide::current() && OutpostGuide::current()->getModel().isUnderConstruction();
  }
  /// The pirates that have fallen, and the tasks that are done.
  static int deeds() {
    int done = Global::basePlayer->getNPCKills();
    for (const MissionPtr& mission : MissionController::get().getMissions())
      done += mission->getNumTaskCompleted();
    return done;
  }
  static bool isMining() {
    const Player* const ship = EntityGuide::flyingShip();
    return ship && ship->weapons.currentAutoFireType() == WeaponSlot::DEVICE_MINING;
  }
  /// No task may want what is mined.
  bool hasMined() const { return left_ < 1 && isMining(); }
  const Entity* targetOf(const Player& ship) const {
    if (hunts_)
      return EntityGuide::nearest(
          Global::world->entities.getEntitylistByKind(isMining() ? EntityKind::asteroid : EntityKind::npc));
    if (!defends_) return ship.part<ArrowsGpuManager>().getTarget();
    const Entity* const attacker = OutpostGuide::nearestAttacker();
    return attacker ? attacker : OutpostGuide::current();
  }

  const Console& console_;
  Hands hands_;
  const bool fires_, defends_, hunts_;
  const int deedsBefore_ = deeds();
  const bool siteBefore_ = isSiteHere();  // the pilot's group may build before the wreck was seen
  double left_, untilRepair_ = 0, sinceGrip_ = 0;
  std::string goal_;  // when the arrow was first seen
};

}  // namespace

void addFollowCommands(Console& console) {
  for (const auto& [usage, manner] :
       {std::pair{"follow [SECONDS]", Follow::flies}, std::pair{"follow-fire [SECONDS]", Follow::fires},
        std::pair{"defend [SECONDS]", Follow::defends}, std::pair{"hunt [SECONDS]", Follow::hunts}})
    console.add(usage, [&console, how = manner](const Console::Words& words) -> Console::Job {
      return Follow(console, how, words.empty() ? 120 : Value(words[0]).real());
    });
}

}  // namespace quennary
