#include "game/core/features.h"
#include "game/station/factory/factory_screen.h"
#include "game/station/frame/screen_ids.h"
#include "game/tutorial/lessons/lessons.h"
#include "game/tutorial/script/station_marks.h"
#include "game/tutorial/script/tutorial_script.h"

namespace quennary {
namespace {

/// Leads from wherever the player is to the factory's refining slots. The screens show their arrows
/// themselves: the hub points at whatever its slot needs next, be it material, a speed-up or collecting.
class RefineSpeedUpMoonstone : public StationScript {
 protected:
  void onStationScreen(StationUI& station, BasicStationScreen& screen, std::string_view id) override {
    if (markOnlyFactory(station, screen, id)) return;
    if (id == ScreenId::FACTORY) {
      static_cast<FactoryScreenUI&>(screen).setClickTabBar(false);
      screen.tutorialEvent({id, "markRefiningBtn"});
    } else if (!id.starts_with("factory_")) {
      markWayOut(station);
    }
  }
};

/// Also leads through the screens behind the factory's hub.
class RefineMoonstone final : public RefineSpeedUpMoonstone {
  void onStationScreen(StationUI& station, BasicStationScreen& screen, std::string_view id) override {
    RefineSpeedUpMoonstone::onStationScreen(station, screen, id);
    markInFactory(screen, id);
  }
};

}  // namespace

void addRefiningLessons(Features& features) {
  features.add(tutorialStep<RefineMoonstone>("tutorial_refine_moonstone_30"));
  features.add(tutorialStep<RefineSpeedUpMoonstone>("tutorial_speed_up_refine"));
}

}  // namespace quennary
