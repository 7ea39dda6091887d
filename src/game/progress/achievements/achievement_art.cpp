#include "game/progress/achievements/achievement_art.h"

#include "game/assets/models/gpu_display_library.h"
#include "game/assets/pictures/pictures.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/progress/achievements/achievements.h"

namespace quennary {
namespace {

int knownRank(int rank) { return std::clamp(rank, 0, int(Achievements::RANKS.size()) - 1); }

std::string medalCategory(const Achievement& achievement) {
  const std::string category = achievement.category();
  return category == "fight" || category == "crafting" || category == "domination" ? category : "general";
}

void showCentred(Container& holder, std::string_view folder, const std::string& file, float size) {
  holder.clear();
  const auto picture = holder.add(make<LoaderImage>(folder, file));
  picture->setFit(ImageLoader::Fit::inside);
  picture->setSize(size, size);
  picture->moveTo(-size / 2, -size / 2);
}

}  // namespace

std::string achievementTitle(const Achievement& achievement) {
  return Global::_ln("achievement." + achievement.name() + ".name");
}

std::string achievementDescription(const Achievement& achievement) {
  const std::string key = "achievement." + achievement.name() + ".text";
  const std::string own = fmt::format("{}.faction{}", key, Global::basePlayer->getFactionId());
  return Global::_ln(Global::_lnCheck(own) ? own : key);
}

void showMedal(Container& holder, const Achievement& achievement, float size) {
  showCentred(holder, "achievements",
              fmt::format("ico_achieve_{}_{}", medalCategory(achievement),
                          achievement.isComplete() ? "active" : "norm"),
              size);
}

std::string medalOf(const Achievement& achievement) { return "medal_" + medalCategory(achievement); }

void showGoalSign(Container& holder, const Achievement& goal, Rgb tint) {
  const std::string category = goal.isTutorial() ? "tutorial" : medalCategory(goal);
  holder.clear();
  const auto sign = holder.add(Global::models->getDisplay("ICON_" + category + "_mission_big_white"));
  sign->centrePivot();
  sign->tint = tint;
}

std::string rankName(int rank) {
  return Global::_ln(fmt::format("achievements.rank{}.name", knownRank(rank)));
}

void showRankEmblem(Container& holder, int rank, float size) {
  showCentred(holder, "ranks", fmt::format("{}_small", knownRank(rank)), size);
}

}  // namespace quennary
