#include "game/progress/achievements/achievement_art.h"

#include "game/assets/models/gpu_display_library.h"
#include "game/assets/pictures/pictures.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/progress/achievements/achievements.h"

namespace quennary {
namespace {

constexpr Rgb kUnearned = 0x5A6A7C;
constexpr float kMedalShare = 0.46f, kMedalCorner = 0.34f;  // of the picture's size

int knownRank(int rank) { return std::clamp(rank, 0, int(Achievements::RANKS.size()) - 1); }

std::string medalCategory(const Achievement& achievement) {
  const std::string category = achievement.category();
  return category == "fight" || category == "crafting" || category == "domination" ? category : "general";
}

/// What it is about; "fight_kill_pirates" for "fight_kill_pirates_50".
std::string deedOf(const Achievement& achievement) {
  const std::string name = achievement.name();
  const size_t last = name.find_last_not_of("0123456789");
  return last != name.npos && name[last] == '_' && last + 1 < name.size() ? name.substr(0, last) : name;
}

DisplayObjectPtr addCentred(Container& holder, std::string_view folder, const std::string& file, float size,
                            Point middle = {}) {
  const auto picture = holder.add(make<LoaderImage>(folder, file));
  picture->setFit(ImageLoader::Fit::inside);
  picture->setSize(size, size);
  picture->moveTo(middle.x - size / 2, middle.y - size / 2);
  return picture;
}

}  // namespace

std::string achievementTitle(const Achievement& achievement) {
  return Global::_ln("achievement." + achievement.name() + ".name");
}

std::string achievementDescription(const Achievement& achievement) {
  return Global::_ln(Global::basePlayer->factionKey("achievement." + achievement.name() + ".text"));
}

void showMedal(Container& holder, const Achievement& achievement, float size) {
  holder.clear();
  const bool done = achievement.isComplete();
  const DisplayObjectPtr deed = addCentred(holder, "achievements", deedOf(achievement), size);
  if (!done) deed->tint = kUnearned;
  const float corner = size * kMedalCorner;
  addCentred(holder, "achievements",
             fmt::format("ico_achieve_{}_{}", medalCategory(achievement), done ? "active" : "norm"),
             size * kMedalShare, {corner, corner});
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
  holder.clear();
  addCentred(holder, "ranks", fmt::format("{}_small", knownRank(rank)), size);
}

}  // namespace quennary
