#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/progress/achievements/achievement_banner.h"
#include "game/progress/achievements/achievement_victory.h"
#include "game/progress/achievements/achievements.h"
#include "game/progress/achievements/achievements_popup.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/roots/interface_rows.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr std::string_view kSampleAchievement = "fight_kill_pirates_50";

Value describeAchievements() {
  if (!Global::basePlayer) return {};
  const Achievements& model = Achievements::get();
  return Value::object(
      {{"collected", model.numCompletedAchievements()}, {"goal", model.getAchievementGoal().name()}});
}

}  // namespace

void installAchievements(Features& features) {
  features.add(playerPart<Achievements>());
  features.add(dialog<AchievementBanner>());
  features.add(
      PopupRow{PopupsEnum::ACHIEVEMENTS, [](const Value&) { PopupManager::open<AchievementsPopup>(); }});
  features.add(ConsoleValue{"achievements", describeAchievements});

  features.add(Sample{"achievements.list", [] { PopupManager::open<AchievementsPopup>(); }});
  features.add(Sample{"achievements.banner", [] {
                        Global::gpuUI->get<AchievementBanner>().celebrate(
                            Achievements::get().getByName(kSampleAchievement));
                      }});
  features.add(Sample{"achievements.victory",
                      [] { Global::gpuUI->get<UIAchievementVictory>().show(kSampleAchievement); }});
  features.add(
      Sample{"achievements.skip", [] { Achievements::get().skipAchievement("fight_kill_pirates_5000"); }});
}

}  // namespace quennary
