#include "game/space/ships/npc.h"

#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/progress/achievements/achievements.h"
#include "game/space/flight/server_movement.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr char kFollowSound[] = "29_kamikaze_follow", kRocketSound[] = "bio_rocket_spawn";
constexpr double kTurnSpeed = 80;  // frames a second
constexpr char kMissionShip[] = "C_SuperMiner";
constexpr std::pair<std::string_view, const char*> kMissionSigns[] = {{"mining", "mission_mining"},
                                                                      {"npc_kill", "mission_kill"},
                                                                      {"transport", "mission_transport"},
                                                                      {"pickup", "mission_pickup"}};

bool isTurret(const Value& data) { return data["type"].view().find("Turret") != std::string_view::npos; }

/// All NPCs are there from the start, and their art has its size already.
Value asNpc(Value data) {
  data.set("ready", ReadyState::READY_STATE_NORMAL);
  data.set("size", 1);
  return data;
}

/// Guards fly players' ships, in the colours of their side.
std::string artOf(const NPC& ship) {
  const std::string type = ship.getType();
  const bool coloured = (type.starts_with('A') || type.starts_with('B')) && !ship.getFactionColor().empty();
  return coloured ? ship.getDisplayName() : type;
}

}  // namespace

NPC::NPC(Engine& engine, const Value& data)
    : SpaceShip(engine, asNpc(data), EntityKind::npc,
                isTurret(data) ? ShipDisplayGpu::turret : ShipDisplayGpu::ship) {
  movement_ = std::make_unique<ServerMovement>(*this);
  if (const int target = data_["target"].number(); target > 0) movement_->lookAtTarget(target);
  if (getTactic() == NPC_TACTIC_FLAMETHROWER) display().activateFlame();
  playSpawnSound();
  display().turnToSpeed(kTurnSpeed);
  display().setDisplay(artOf(*this));
  if (isTurret(data_)) display().setPlatformDisplay("TurretPlatform_" + getFactionColor());
  display().getInfoHud().setName({.name = getName(), .style = ShipInfoDisplay::NPC});
  showDangerStars();
  display().hideTarget();
  if (belongsToAnotherQuest())
    hide();
  else
    setMarker("npc");
  ended.connect(scope_, [this] {
    if (kamikazeActive_) Global::sounds->stop(kFollowSound);
  });
}

bool NPC::belongsToAnotherQuest() const {
  const int owner = data_["quest_owner"].number();
  return Global::basePlayer->isInTutorial() && Achievements::get().getAchievementGoal() && owner > 0 &&
         owner != Global::server->uid();
}

void NPC::playSpawnSound() const {
  if (getType() != "biorocket") return;
  Global::sounds->stop(kRocketSound);
  Global::sounds->play(kRocketSound, Global::sounds->spaceVolume(distanceToCamera()));
}

void NPC::showDangerStars() {
  display().getInfoHud().showStars(Global::world->sector.getCurrent()->shownLevel());
}

void NPC::targeting(int id) {
  if (!Global::world->entities.isListed(id)) return;
  SpaceShip::targeting(id);
  movement_->lookAtTarget(id);
  if (getTactic() != NPC_TACTIC_KAMIKAZE || belongsToAnotherQuest()) return;
  if (!std::exchange(kamikazeActive_, true)) Global::sounds->loop(kFollowSound, SoundManager::FULL_VOLUME, 2);
}

void NPC::untargeting(int id) {
  SpaceShip::untargeting(id);
  movement_->lookAtTarget(-1);
}

void NPC::update(bool slow) {
  // Whomever it aims at, it explodes at the first ship that it reaches.
  const Player* const own = kamikazeActive_ ? Global::world->player.get() : nullptr;
  if (own && position.distanceTo(own->position) < kKamikazeReach) {
    kamikazeActive_ = false;
    Global::sounds->stop(kFollowSound);
    Global::requests->explodeKamikaze(getId());
  }
  SpaceShip::update(slow);
}

MissionNPC::MissionNPC(Engine& engine, Value data)
    : SpaceShip(engine, std::move(data), EntityKind::missionNpc) {
  movement_ = std::make_unique<ServerMovement>(*this);
  display().setDisplay(kMissionShip);
  setMarker("RADARMARKER_missionnpc");
  for (const auto& [mission, sign] : kMissionSigns) {
    if (getType() != mission) continue;
    Global::textures->createAtlas(scope_, sign, [this](const FramesPtr& frames) {
      const auto clip = display().getLayer(EntityDisplayGpu::EXTRA_LAYER).add(make<FrameClip>(*frames, 12));
      clip->centrePivot();
      clip->y = -0.4f * clip->height();
      engine_.motion.add(clip);
    });
  }
  data_.set("type", kMissionShip);
}

}  // namespace quennary
