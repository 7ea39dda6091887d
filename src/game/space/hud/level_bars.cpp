#include "game/space/hud/level_bars.h"

#include <algorithm>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/space/effects/reward_targets.h"

namespace quennary {
namespace {

constexpr float kExperience = 143, kDay = 123;  // how long the bars are when full
constexpr double kSwing = 14;

PointCounter::Level experienceLevel(const PlayerUpdateEvent& player) {
  return {player.xpLevel, player.xpOfThisLevel, player.xpOfNextLevel};
}
PointCounter::Level dominationLevel(const PlayerUpdateEvent& player) {
  return {player.dpLevel, player.dpOfThisLevel, player.dpOfNextLevel};
}

void fill(const ClipSprite& art, float length, int reached, int most) {
  art.clip("bar")->setClipWidth(most > 0 ? length * std::clamp(float(reached) / float(most), 0.f, 1.f)
                                         : length);
}

std::string ofMost(int reached, int most) {
  return Utils::numberFormat(reached) + " / " + Utils::numberFormat(most);
}

void playRise(std::string_view sound) { Global::sounds->play(sound, SoundManager::MID_VOLUME); }

}  // namespace

UIXPBar::UIXPBar()
    : art_(add(Global::models->getClip("UI_XPBAR"))),
      experience_([this] { show(); }, [] { playRise("Space_11"); }) {
  name = "xpbar";
  setRewardTarget(RewardKind::xp, art_->part("icon"));
  const auto begin = [this] {
    const auto player = Global::dispatcher->request<PlayerUpdateEvent>();
    experience_.set(player.xp, experienceLevel(player));
  };
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::REINIT, begin);
  Global::dispatcher->addEventListener(
      scope_, PlayerUpdateEvent::EXP_UPDATE,
      [this](const PlayerUpdateEvent& player) { experience_.countTo(player.xp, experienceLevel(player)); });
  begin();
}

void UIXPBar::show() {
  const PointCounter::Level& level = experience_.level();
  const int reached = experience_.points() - level.begins, most = level.ends - level.begins;
  art_->text("level")->setText(std::to_string(level.number));
  art_->text("amount")->setText(most > 0 ? ofMost(reached, most) : Global::_ln("maximum_short.text"));
  fill(*art_, kExperience, reached, most);
}

UIDPBar::UIDPBar()
    : art_(add(Global::models->getClip("UI_DPBAR"))),
      domination_([this] { art_->text("level")->setText(std::to_string(domination_.level().number)); },
                  [] { playRise("Space_10"); }),
      day_([this] { showDay(); }) {
  name = "dpbar";
  setRewardTarget(RewardKind::dp, art_->part("icon"));
  hideFlags();
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::REINIT, [this] { begin(); });
  for (const auto notice : {PlayerUpdateEvent::DP_UPDATE, PlayerUpdateEvent::DAILY_DP_UPDATE})
    Global::dispatcher->addEventListener(scope_, notice,
                                         [this](const PlayerUpdateEvent& player) { update(player); });
  Global::dispatcher->addEventListener(scope_, DominationFlagEvent::SHOW,
                                       [this](const DominationFlagEvent& notice) { showFlag(notice); });
  Global::engine->clock.every(scope_, 1s, [this] { showTimeLeft(); });
  begin();
}

void UIDPBar::begin() {
  const auto player = Global::dispatcher->request<PlayerUpdateEvent>();
  domination_.set(player.dp, dominationLevel(player));
  day_.set(player.dailyDp);
  update(player);
  showTimeLeft();
}

void UIDPBar::update(const PlayerUpdateEvent& player) {
  visible = player.dp != 0;
  mostOfDay_ = player.mostDailyDp;
  dayEnds_ = double(player.dailyDpEnd);
  domination_.countTo(player.dp, dominationLevel(player));
  player.clear ? day_.set(player.dailyDp) : day_.countTo(player.dailyDp);
}

void UIDPBar::showDay() {
  const int reached = day_.points();
  const bool complete = reached > 0 && reached >= mostOfDay_;
  art_->text("amount")->setText(complete ? Global::_ln("dailydp_bar_complete.text")
                                         : ofMost(reached, mostOfDay_));
  fill(*art_, kDay, reached, std::max(mostOfDay_, 1));
}

void UIDPBar::showTimeLeft() {
  const double left = dayEnds_ - Global::server->getServerTime();
  art_->text("timeleft")->setText(Utils::timeToCountDown(left));
  const char* const reminder = Utils::isFullHour(left)      ? "space.daily_dp_fullhour_left.text"
                               : Utils::is30MinBefore(left) ? "space.daily_dp_30min_left.text"
                               : Utils::is15MinBefore(left) ? "space.daily_dp_15min_left.text"
                               : Utils::is5MinBefore(left)  ? "space.daily_dp_5min_left.text"
                                                            : nullptr;
  if (reminder) showFlag({.type = 2, .text = Global::_ln(reminder)});
}

void UIDPBar::showFlag(const DominationFlagEvent& notice) {
  hideFlags();
  const bool earned = notice.type == 1;
  const auto flag = art_->clip(earned ? "flag1" : "flag2");
  flag->visible = true;
  flag->text("label")->setText(notice.text);
  if (earned) flag->text("dpamount")->setText("+" + std::to_string(notice.amount));
  FrameClock& motion = Global::engine->motion;
  motion.tween(flag_, flag).from(&DisplayObject::pivotX, 0).to(&DisplayObject::pivotX, kSwing).yoyo();
  motion.after(flag_, notice.seconds, [this] { hideFlags(); });
}

void UIDPBar::hideFlags() {
  flag_.reset();
  for (const char* name : {"flag1", "flag2"}) {
    const auto flag = art_->clip(name);
    flag->visible = false;
    flag->pivotX = 0;
  }
}

}  // namespace quennary
