#include "game/progress/achievements/achievement_banner.h"

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/progress/achievements/achievement_art.h"
#include "game/progress/achievements/achievements.h"
#include "game/progress/levels/celebration.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr Point kBannerOffset{0, -170};
constexpr float kBannerMedal = 150;
constexpr double kStarLands = 1.3, kPromotionAt = 2.6, kBannerStays = 4;

}  // namespace

AchievementBanner::AchievementBanner() {
  name = "achieved";
  touchable = false;
  Global::dispatcher->addEventListener(
      scope_, AchievementEvent::COLLECT,
      [this](const AchievementEvent& event) { celebrate(*event.achievement); });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] {
    waiting_.clear();
    playNext();
  });
}

void AchievementBanner::celebrate(const Achievement& achievement) {
  waiting_.push_back({achievement, std::max(Achievements::get().numCompletedAchievements(), 1)});
  if (waiting_.size() == 1) playNext();
}

void AchievementBanner::playNext() {
  playing_.reset();
  clear();
  if (waiting_.empty()) return;
  Global::models->loadDynamicTexture(playing_, "achievements_dynamic", [this] { play(waiting_.front()); });
}

void AchievementBanner::play(const Earned& earned) {
  Global::gpuUI->layer(UILayer::jump).add(shared_from_this());
  Global::resizer->registerElementGpu(shared_from_this(),
                                      {ALIGN_BOTTOM_CENTER, kBannerOffset, SCALEGROUP_HUD, Point{}});
  FrameClock& motion = Global::engine->motion;
  const auto art = add(Global::models->getClip("UI_ACHIEVEMENT_BANNER"));
  const auto medal = art->clip("medal");
  const int rank = (earned.stars - 1) / Achievements::kStarsPerRank;
  const int slot = earned.stars - rank * Achievements::kStarsPerRank;
  art->text("title")->setText(achievementTitle(earned.achievement));
  art->text("info")->setText(achievementDescription(earned.achievement));
  showMedal(*medal, earned.achievement, kBannerMedal);
  showRays(*art->clip("suncontainer"), kUpgradeRays, 0.7f);
  showStars(*art, slot - 1);

  Global::sounds->play("SFX_GOD", SoundManager::FULL_VOLUME);
  motion.tween(playing_, art, 0.35).from("y", 60).from("alpha", 0).ease(Ease::backOut);
  const auto land = [this, art, medal] {
    Global::engine->motion.tween(playing_, medal, 0.4)
        .from("scale", 3)
        .from("alpha", 0)
        .ease(Ease::quadIn)
        .then([this, art, medal] {
          burstAt(playing_, *art, {medal->x, medal->y});
        });
  };
  land();
  motion.tween(playing_, 1).change(0, earned.achievement.getSolarReward(), [art](double solar) {
    art->text("reward")->setText("+" + amountOf(std::ceil(solar)));
  });
  motion.after(playing_, kStarLands, [this, art, slot] {
    const DisplayObjectPtr star = art->part(fmt::format("star{}", slot));
    showStars(*art, slot);
    springIn(playing_, star, 3, 0.7);
    burstAt(playing_, *art, {star->x, star->y}, 10, 4);
    Global::sounds->play("SFX_ZONG");
  });

  const bool promoted = slot == Achievements::kStarsPerRank;
  if (promoted)
    motion.after(playing_, kPromotionAt, [art, medal, land, rank] {
      art->text("heading")->setText(Global::_ln("achievements.new_rank.title"));
      art->text("title")->setText(rankName(rank + 1));
      art->text("info")->setText(Global::_ln("achievements.new_rank.text"));
      showRankEmblem(*medal, rank + 1, kBannerMedal);
      Global::sounds->play("SFX_AMBOS", 1, 0.4);
      land();
    });
  motion.after(playing_, kBannerStays + (promoted ? kPromotionAt : 0), [this, art] {
    Global::engine->motion.tween(playing_, art, 0.3).to("alpha", 0).to("y", 30).then([this] {
      waiting_.pop_front();
      playNext();
    });
  });
}

}  // namespace quennary
