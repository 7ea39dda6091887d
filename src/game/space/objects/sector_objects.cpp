#include "game/space/objects/sector_objects.h"

#include <fmt/format.h>

#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/space/world/sector_controller.h"

namespace quennary {
namespace {

std::string outpostMarker(int kind, int faction) {
  if (kind == 3 || kind == 7) return "pirate_outpost";
  if (faction != 1 && faction != 2) return kind == 5 ? "blue_battlestar" : "outpost_blue";
  return fmt::format("{}_{}", faction == 1 ? "red" : "green", kind == 5 ? "battlestar" : "outpost");
}

}  // namespace

OutPost::OutPost(Engine& engine, Value data) : Entity(engine, std::move(data), EntityKind::outpost) {
  setState();
}

std::string OutPost::picture() const {
  const int kind = data_["outpost_type"].number(), level = std::max(1, data_["level"].number());
  const bool red = getFaction() == 1, broken = getCurrentShield() <= 0;
  const bool building =
      data_.has("under_construction")
          ? data_["under_construction"].number() == 1
          : data_["construction_finished"].real() > (Global::server ? Global::server->getServerTime() : 0);
  const char* const colour = red ? "red" : "green";
  switch (kind) {
    case 3:
      return broken                                        ? "pirateoutpost_broken"
             : getCurrentShield() * 2 < getMaximumShield() ? "pirateoutpost_burning"
                                                           : "pirateoutpost_ok";
    case 7:
      return broken ? "refinery_broken" : "refinery_clean";
    case 1:
    case 2:
      if (building) return fmt::format("outpost_construction_{}", colour);
      if (broken) return fmt::format("outpost_broken_{}", colour);
      return fmt::format("simple_outpost-{}_{}", std::min(level, 2), colour);
    case 5: {
      const SectorController* const sectors = Global::getSector();
      const bool small = sectors && sectors->getCurrent() && sectors->getCurrent()->getMaxSize() == 2;
      const char size = small ? 'B' : 'A', side = red ? 'R' : 'G';
      if (broken) return fmt::format("{}_StarDestroyed_{}", size, side);
      if (building) return fmt::format("{}_StarConstruct_{}", size, side);
      return fmt::format("{}_Star0{}_{}", size, std::min(level, 4), side);
    }
    default:
      if (broken) return fmt::format("factionoutpost_broken_{}", colour);
      return fmt::format("factionoutpost_level{}_{}", building ? 0 : std::min(level, 3), colour);
  }
}

void OutPost::setState() {
  using Plate = ShipInfoDisplay;
  display().setDisplay(picture());
  const int kind = data_["outpost_type"].number(), faction = getFaction();
  setMarker(outpostMarker(kind, faction));
  const std::string builder = data_["builder_name"].text();
  Plate::Words words{.alliance = getAllianceName()};
  words.style = kind == 3      ? Plate::PIRATE_OUTPOST
                : kind == 7    ? Plate::HIVESPAWN_REFINERY
                : faction == 1 ? Plate::FACTION_OUTPOST_RED
                : faction == 2 ? Plate::FACTION_OUTPOST_GREEN
                               : Plate::FACTION_OUTPOST_OWN;
  words.name = kind == 3                 ? "Pirate Outpost"
               : kind == 7               ? "Hivespawn Refinery"
               : getCurrentShield() <= 0 ? Global::_ln("destroyedoutpost.name")
               : kind == 1 || builder.empty()
                   ? builder
                   : fmt::format("{}'s Outpost Level {}", builder, data_["level"].number());
  display().getInfoHud().setName(words);
}

void OutPost::setShield(int shield) {
  Entity::setShield(shield);
  setState();
  Global::dispatcher->dispatch(OutpostEvent::SHIELD_UPDATE, {});
}

}  // namespace quennary
