/*
 * Offers the state of the world to the console as named values, and adds two commands for trying
 * out looks and the turning of the aim. Each value is read from the live world when it is asked
 * for, and is empty while there is no world. describe gives what all entities have in common; the
 * readers for the own ship and for the nearest entities build on it.
 */
#include <fmt/format.h>

#include <cmath>

#include "display/console.h"
#include "game/core/angles.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/space/flight/crosshair_commands.h"
#include "game/space/hud/radar/minimap_marker.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

/// The names of what is seen around its art: "plate", "target_mark", "bubble", "impact", "jam", "flame".
std::string shownParts(const Container& holder, std::string names = {}) {
  // Goes through the tree depth first. A named part is listed and not searched further, while a
  // nameless group only passes on the names inside it. A hidden or fully transparent part is
  // skipped with all that it holds.
  for (const DisplayObjectPtr& part : holder.children()) {
    if (!part->visible || part->alpha <= 0) continue;
    if (part->name != Name())
      names.append(names.empty() ? "" : ",").append(part->name.text());
    else if (const auto* const group = dynamic_cast<const Container*>(part.get()))
      names = shownParts(*group, std::move(names));
  }
  return names;
}

Value describe(Entity& entity) {
  Value values = Value::object({{"id", entity.getId()},
                                {"kind", nameOf(entity.kind())},
                                {"name", entity.getName()},
                                {"x", int(entity.position.x)},
                                {"y", int(entity.position.y)},
                                {"shield", entity.getCurrentShield()},
                                {"maxshield", entity.getMaximumShield()},
                                {"seen", entity.presence().alpha > 0},
                                {"shown", shownParts(*entity.display().getLayerContainer())},
                                {"radar", entity.presence().radar > 0},
                                {"marker", entity.marker() ? entity.marker()->type : ""},
                                {"target", entity.currentTargetID}});
  const SpaceShip* const ship = entity.asShip();
  // The values below exist only for ships, so a missing "heading" tells that this is something
  // else.
  if (!ship) return values;
  // A frame just below kFrames rounds up to kFrames, which is the same heading as 0; the remainder
  // brings it back into the range.
  values.set("heading", int(std::lround(ship->display().frame())) % FrameAngle::kFrames);
  values.set("moving", ship->movement().isMoving());
  values.set("speed", ship->serverSpeed());
  values.set("ready", ship->getReadyState());
  values.set("modifiers", ship->mods.names());
  return values;
}

Value describeOwnShip(GameWorld& world) {
  Player* const ship = world.player.get();
  if (!ship) return {};
  Value values = describe(*ship);
  const Entity* const target = ship->targeter.getTarget();
  // Replaces the "target" that describe has set from currentTargetID by what the targeter really
  // holds, or -1 if it holds nothing.
  values.set("target", target ? target->getId() : -1);
  values.set("aim", int(ship->crosshair().currentRotation()));
  values.set("fires", ship->targeter.fireEnabled());
  values.set("weapon", ship->weapons.currentAutoFireType());
  values.set("cargo", ship->cargo.getUsedCargoSpace());
  Value slots = Value::object();
  // Slots count from 1, and kLast is one of them. A slot that is missing or has no active ammo
  // gets no entry, so its number is absent from the result.
  for (int index = 1; index <= WeaponSlot::kLast; ++index) {
    const DActionSlot* const slot = ship->weapons.getSlot(index);
    const DAmmoType* const ammo = slot ? slot->getActiveAmmo() : nullptr;
    if (ammo)
      slots.set(std::to_string(index),
                Value::object({{"grade", ammo->grade},
                               {"ammo", ammo->amount()},
                               {"level", ship->data()[fmt::format("slot{}_level", index)]},
                               {"cooling", ship->weapons.cooling(index) > 0}}));
  }
  values.set("slots", slots);
  for (const char* fitted : {"generators", "robots"}) values.set(fitted, ship->data()[fitted]);
  return values;
}

Value countAround(GameWorld& world) {
  // Each count takes exactly one kind. The own ship is therefore not among the "players", nor are
  // mission NPCs or target dummies among the "pirates".
  const auto count = [&](EntityKind kind) { return world.entities.getEntitylistByKind(kind).size(); };
  return Value::object({{"players", count(EntityKind::netPlayer)},
                        {"pirates", count(EntityKind::npc)},
                        {"asteroids", count(EntityKind::asteroid)},
                        {"boxes", count(EntityKind::dropBox)},
                        {"stations", count(EntityKind::station)},
                        {"gates", count(EntityKind::jumpgate)}});
}

/// The entity of each kind that is nearest to the own ship: `nearest.netPlayer.shield`.
Value describeNearest(GameWorld& world) {
  Value nearest = Value::object();
  for (const auto& entity : world.entities.getEntityList()) {
    // Without an own ship every distance is 0, so the first entity of each kind stays. Distances
    // are cut to whole units before they are compared: 120.9 and 120.2 both become 120, and the
    // one listed earlier is kept.
    const int distance = world.player ? int(entity->position.distanceTo(world.player->position)) : 0;
    const std::string_view kind = nameOf(entity->kind());
    if (nearest.has(kind) && nearest[kind]["distance"].number() <= distance) continue;
    Value values = describe(*entity);
    values.set("distance", distance);
    nearest.set(kind, values);
  }
  return nearest;
}

Value sectorName(GameWorld& world) { return world.sector.getCurrent()->getName(); }

/// For looking at what play shows rarely or never.
void addDisplayCommands(Console& console) {
  console.addQuick("look flame|MODIFIER [off]", [](const Console::Words& words) -> Console::Result {
    if (!Global::getPlayer() || words.empty()) return {"this needs a ship in space and a look", false};
    ShipDisplayGpu& display = Global::getPlayer()->display();
    // Any second word switches the look off, whatever it says.
    const bool on = words.size() < 2;
    if (words[0] != "flame") {
      display.showModifier(words[0], on);
    } else if (on) {
      display.activateFlame();
      display.displayFlame();
    } else {
      display.hideFlame();
    }
    return {};
  });
  console.addQuick("turn-aim -1|1|off", [](const Console::Words& words) -> Console::Result {
    using Command = CrosshairCommandEvent;
    // Zero stands for stopping: a missing word gives it, and so does "off", which is no number.
    const int direction = words.empty() ? 0 : Value(words[0]).number();
    Global::dispatcher->dispatch(direction ? Command::TURNCROSSHAIR_COMMAND : Command::STOPCROSSHAIR_COMMAND,
                                 {direction});
    return {};
  });
}

}  // namespace

void installWorld(Features& features) {
  features.add(ConsoleCommands{addDisplayCommands});
  const auto offer = [&](const char* name, Value (*read)(GameWorld&)) {
    // The world is looked up at each reading, because it may not exist yet when the features are
    // installed. The function pointer is captured by value, as this lambda outlives the call of
    // offer.
    features.add(ConsoleValue{name, [read] { return Global::world ? read(*Global::world) : Value(); }});
  };
  offer("camera", [](GameWorld& world) {
    // A zoom scale of 0.75 is shown as 75.
    return Value::object(
        {{"percent", int(std::lround(100 * world.camera.zoomScale()))}, {"step", world.camera.zoomStep()}});
  });
  offer("sector", sectorName);
  offer("ship", describeOwnShip);
  offer("around", countAround);
  offer("nearest", describeNearest);
}

}  // namespace quennary
