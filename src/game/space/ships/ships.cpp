#include "game/space/ships/ships.h"

#include "controls/theme.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/space/flight/server_movement.h"
#include "game/space/flight/timed_server2_movement.h"
#include "game/space/hud/radar/minimap_marker.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

using Plate = ShipInfoDisplay;

bool isTurret(const Value& data) { return data["type"].view().find("Turret") != std::string_view::npos; }

/// Pirates fly players' ships too, in the colours of a side.
std::string pictureOf(const NPC& ship) {
  const std::string type = ship.getType();
  const bool coloured = !type.starts_with("NPC") && (type.starts_with('A') || type.starts_with('B'));
  return coloured && !ship.getFactionColor().empty() ? ship.getDisplayName() : type;
}

}  // namespace

NetPlayer::NetPlayer(Engine& engine, Value data) : SpaceShip(engine, std::move(data), EntityKind::netPlayer) {
  movement_ = std::make_unique<TimedServer2Movement>(engine, *this);
  display().setDisplay(getDisplayName());
  setMarker(
      std::make_unique<MinimapMarker>("fightgroup", position, MinimapMarker::Options{.nickName = getName()}));
  label();
  initModulators();
}

void NetPlayer::label() {
  const Player* const own = Global::world->player.get();
  const bool friends = hasGroup() && own && own->getGroupName() == getGroupName();
  const bool red = getFaction() == 1;
  setMarker(friends ? "fightgroup" : red ? "red_netplayer" : "green_netplayer");
  marker()->setLabelColor(friends ? theme::kAccent : red ? theme::kFaction1 : theme::kFaction2);
  display().getInfoHud().setName({.name = getName(),
                                  .alliance = getAllianceName(),
                                  .group = getGroupName(),
                                  .style = friends             ? Plate::PLAYER_GROUP
                                           : getFaction() == 1 ? Plate::PLAYER_RED
                                                               : Plate::PLAYER_GREEN,
                                  .level = data_["dp_level"].number(),
                                  .admin = data_["admin"].number() > 0,
                                  .picture = pilotPicture()});
}

NPC::NPC(Engine& engine, const Value& data)
    : SpaceShip(engine, data, EntityKind::npc,
                isTurret(data) ? ShipDisplayGpu::turret : ShipDisplayGpu::ship) {
  movement_ = std::make_unique<ServerMovement>(*this);
  if (const int target = data_["target"].number(); target > 0) targeting(target);
  display().setDisplay(pictureOf(*this));
  display().hideTarget();
  setMarker("npc");
  if (isTurret(data_)) display().setPlatformDisplay("TurretPlatform_" + getFactionColor());
  Plate& plate = display().getInfoHud();
  plate.setName({.name = getName(), .style = Plate::NPC});
  if (const SectorPtr sector = Global::world->sector.getCurrent()) plate.showStars(sector->getDangerLevel());
}

void NPC::targeting(int id) {
  SpaceShip::targeting(id);
  movement_->lookAtTarget(id);
}

void NPC::untargeting(int id) {
  SpaceShip::untargeting(id);
  movement_->lookAtTarget(-1);
}

MissionNPC::MissionNPC(Engine& engine, Value data)
    : SpaceShip(engine, std::move(data), EntityKind::missionNpc) {
  movement_ = std::make_unique<ServerMovement>(*this);
  display().setDisplay("C_SuperMiner");
  setMarker("RADARMARKER_missionnpc");
  const std::string type = getType(), sign = type == "npc_kill" ? "kill" : type;
  if (sign != "mining" && sign != "kill" && sign != "transport" && sign != "pickup") return;
  Global::textures->createAtlas(scope_, "mission_" + sign, [this](const FramesPtr& frames) {
    const auto clip = make<FrameClip>(*frames, 12);
    clip->centrePivot();
    clip->y = -0.4f * clip->height();
    display().getLayer(EntityDisplayGpu::EXTRA_LAYER).add(clip);
    engine_.motion.add(clip);
  });
}

}  // namespace quennary
