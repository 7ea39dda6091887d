#include "game/space/outposts/outpost_levels.h"

#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/space/outposts/outpost_model.h"

namespace quennary {

OutpostUpgradeBlueprints::OutpostUpgradeBlueprints(BasePlayer& player) {
  player.informed.connect(
      scope_, [this](const Value& information) { levels_ = information["outpost_upgrade_blueprints"]; });
}

OutpostUpgradeLevel OutpostUpgradeBlueprints::getUpgradeLevel(int type, int level) const {
  OutpostUpgradeLevel found;
  levels_.each([&](const Value& row) {
    if (row["type"].number() == type && row["level"].number() == level) found = OutpostUpgradeLevel(row);
  });
  return found;
}

OutpostUpgradeLevel OutpostUpgradeBlueprints::of(const OutpostModel& outpost, int above) {
  return Global::basePlayer->part<OutpostUpgradeBlueprints>().getUpgradeLevel(outpost.getType(),
                                                                              outpost.getLevel() + above);
}

}  // namespace quennary
