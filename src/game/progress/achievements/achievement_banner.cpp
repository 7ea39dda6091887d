#include "game/progress/achievements/achievement_banner.h"

#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/progress/achievements/achievement_art.h"
#include "game/progress/achievements/achievements.h"
#include "game/progress/levels/celebration.h"
#include "game/windows/banners/banner.h"

namespace quennary {
namespace {

constexpr float kBannerMedal = 150;
constexpr double kStarLands = 1.1, kPromotionAt = 2.2, kAchievementStays = 4.6;

class EarnedAchievement final : public Banner {
 public:
  /// `stars`: collected achievements, this one included.
  EarnedAchievement(const Achievement& achievement, int stars)
      : Banner({.name = "achieved",
                .art = "UI_ACHIEVEMENT_BANNER",
                .atlas = "achievements_dynamic",
                .stays = kAchievementStays + (stars % Achievements::kStarsPerRank == 0 ? kPromotionAt : 0),
                .every = true}),
        achievement_(achievement),
        stars_(stars) {}

 private:
  void build() override {
    FrameClock& motion = Global::engine->motion;
    const int slot = (stars_ - 1) % Achievements::kStarsPerRank + 1;
    setText("words/title", achievementTitle(achievement_));
    setText("words/info", achievementDescription(achievement_));
    showWorldPicture(shown_, *ui->clip("medal"), medalOf(achievement_), kBannerMedal, true);
    landEmblem(shown_, ui->part("medal"), *ui->clip("light"), kVictoryLight, 0.62f);
    showStars(*ui->clip("words/stars"), slot - 1);
    Global::sounds->play("SFX_GOD", SoundManager::FULL_VOLUME);
    countUp(
        shown_, achievement_.getSolarReward(),
        [this](double solar) { setText("words/reward", gainText(solar)); }, 0.4);
    motion.after(shown_, kStarLands, [this, slot] {
      showStars(*ui->clip("words/stars"), slot);
      springIn(shown_, ui->part(fmt::format("words/stars/star{}", slot)), 3, 0.35);
      Global::sounds->play("SFX_ZONG");
    });
    if (slot == Achievements::kStarsPerRank) motion.after(shown_, kPromotionAt, [this] { promote(); });
  }

  void promote() {
    const int rank = stars_ / Achievements::kStarsPerRank;
    setText("words/heading", Global::_ln("achievements.new_rank.title"));
    setText("words/title", rankName(rank));
    setText("words/info", Global::_ln("achievements.new_rank.text"));
    showRankEmblem(*ui->clip("medal"), rank, kBannerMedal);
    landEmblem(shown_, ui->part("medal"), *ui->clip("light"), kVictoryLight, 0.62f);
    Global::sounds->play("SFX_AMBOS", 1, 0.2);
  }

  const Achievement achievement_;
  const int stars_;
};

}  // namespace

AchievementBanner::AchievementBanner() {
  name = "achievement-banners";
  Global::dispatcher->addEventListener(
      scope_, AchievementEvent::COLLECT,
      [this](const AchievementEvent& event) { celebrate(*event.achievement); });
}

void AchievementBanner::celebrate(const Achievement& achievement) {
  make<EarnedAchievement>(achievement, std::max(Achievements::get().numCompletedAchievements(), 1))
      ->announce();
}

}  // namespace quennary
