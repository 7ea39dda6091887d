#include "game/social/groups/special_unit_controller.h"

#include "display/engine.h"
#include "game/core/global.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/ships/player.h"
#include "game/space/travel/arrows.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

using Arrows = ArrowsGpuManager;

// Parts of the shield.
constexpr double kOrangeBelow = 0.75, kRedForSupport = 0.25, kRedForFighter = 0.35;
/// By the member's class.
constexpr struct {
  std::string_view red, orange;
} kMemberArrows[] = {{Arrows::RED, Arrows::ORANGE},
                     {Arrows::TANK_RED, Arrows::TANK_ORANGE},
                     {Arrows::SUPPORT_RED, Arrows::SUPPORT_ORANGE},
                     {Arrows::FIGHTER_RED, Arrows::FIGHTER_ORANGE}};

}  // namespace

SpecialUnitController::SpecialUnitController(Player& ship) : ship_(ship) {
  ship.engine().clock.every(ship.lifetime(), 1s, [this] { updateArrows(); });
}

void SpecialUnitController::updateArrows() const {
  const GroupPtr& group = Global::getGroupController()->getCurrentGroup();
  const int own = ship_.getClassType();
  const bool helps = group && (own == UnitClass::support || own == UnitClass::damage);
  const double redBelow = own == UnitClass::support ? kRedForSupport : kRedForFighter;
  Arrows& arrows = ship_.part<Arrows>();
  for (const auto& pilot : Global::world->entities.getEntityList()) {
    if (!pilot->is(EntityKind::netPlayer)) continue;
    const double shield = pilot->getCurrentShield(), most = pilot->getMaximumShield();
    if (!helps || !group->isMember(pilot->getId()) || shield >= most * kOrangeBelow) {
      arrows.removeEntity(*pilot);
      continue;
    }
    const auto type = size_t(pilot->asShip()->getClassType());
    const auto& art = kMemberArrows[type < std::size(kMemberArrows) ? type : 0];
    arrows.addEntity(*pilot, shield < most * redBelow ? art.red : art.orange);
  }
}

}  // namespace quennary
