#include "game/tutorial/lessons/lessons.h"

#include "game/core/global.h"
#include "game/space/world/game_world.h"
#include "game/station/frame/screen_ids.h"
#include "game/station/frame/station_ui.h"
#include "game/tutorial/script/entity_guide.h"

namespace quennary {

void leadToPirates(EntityGuide& guide) {
  if (!EntityGuide::flyingShip()) return guide.clear();
  std::vector<SectorPtr> sectors = Global::world->sector.getPirateSectors(1, true);
  std::erase(sectors, Global::world->sector.getCurrent());
  guide.toGate(sectors.empty() ? "" : sectors.front()->getName(), "tutorialarrow.select_pirate_sector.text");
}

void leadOutOfStation(StationUI& station, std::string_view screen) {
  station.enableBackBtn(true);
  station.markLeaveStationBtn(screen == ScreenId::MAIN ? "" : "tutorialarrow.backbutton.text");
}

void installLessons(Features& features) {
  addBombLesson(features);
  addJumpLessons(features);
  addOutpostLesson(features);
  addRefiningLessons(features);
  addTransferLessons(features);
}

}  // namespace quennary
