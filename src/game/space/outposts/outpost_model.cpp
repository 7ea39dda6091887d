/*
 * Answers questions about an outpost from the server's raw record, and edits that record in place
 * as upgrades start, speed up and end. Whether something is being built or upgraded is worked out
 * on each call from a flag and an end time against the server's clock. Of the methods here only
 * update() emits `updated`.
 */
#include "game/space/outposts/outpost_model.h"

#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/space/world/game_world.h"

namespace quennary {

void OutpostModel::update(Value record, const Entity* entity) {
  // The name is read from the old record, so this has to come before the move replaces it.
  record.set("sector", getSector());
  data = std::move(record);
  if (entity) entityId_ = entity->getId();
  updated();
}

Entity* OutpostModel::getEntity() const {
  const SectorPtr here = Global::world ? Global::world->sector.getCurrent() : nullptr;
  return here && here->getName() == getSector() ? Global::world->entities.getEntity(entityId_) : nullptr;
}

int OutpostModel::getOwnerFaction() const {
  const int faction = data["outpost_faction"].number();
  return faction == 0 && getPreviousClaimFaction() == kPirates ? kPirates : faction;
}

bool OutpostModel::isUnderConstruction() const {
  // A missing flag reads as -1 and leaves the decision to the end time; 0 means no and 1 means
  // yes, whatever the time.
  const int flag = data["under_construction"].number(-1);
  return flag == 1 || (flag != 0 && double(getConstructionTime()) > Global::server->getServerTime());
}

bool OutpostModel::isUnderUpgrading() const {
  return data["under_upgrading"].number() != 0 && double(getUpgradeTime()) >= Global::server->getServerTime();
}

void OutpostModel::startUpgrading(int64_t end, int level) {
  data.set("upgrade_started", int64_t(Global::server->getServerTime()));
  data.set("upgrade_finished", end);
  data.set("under_upgrading", 1);
  data.set("outpost_level", level);
  upgradeFinishedBeforeSpeedUpEnd_ = false;
}

void OutpostModel::speedUpUpgrading(int64_t end, int times) {
  // The last speed-up may be reported after the end that it brought about.
  if (!upgradeFinishedBeforeSpeedUpEnd_) upgradeSpeedUpTimes_ = times;
  data.set("upgrade_finished", end);
}

void OutpostModel::endUpgrading(int level) {
  data.set("outpost_level", level);
  data.set("under_upgrading", 0);
  // Keeps a late speed-up report from setting the count that is cleared here.
  upgradeFinishedBeforeSpeedUpEnd_ = true;
  upgradeSpeedUpTimes_ = 0;
}

}  // namespace quennary
