#include "game/progress/levels/level_up_windows.h"

#include "controls/layout_group.h"
#include "controls/scroll_box.h"
#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/pictures/pictures.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/requests.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/offers/deals/bundle_windows.h"
#include "game/player/base_player.h"
#include "game/progress/levels/celebration.h"
#include "game/progress/levels/level_up_rewards.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/services/analytics/analytics_events.h"
#include "game/windows/roots/interface_rows.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr int kLevelsWithPack[] = {17, 29, 34, 38, 42};
struct KitOfLevel {
  int level;
  const char* kit;
  Duration delay;
  bool lastChance = false;
};
constexpr KitOfLevel kKitsOfLevels[] = {
    {5, "starter_kit_1", 2s}, {8, "starter_kit_1", 5s, true}, {12, "starter_kit_2", 2s}};
constexpr float kPictureMargin = 16, kPictureHeight = 118;
constexpr size_t kMostInView = 4;
constexpr float kCrowdedGap = 5;

/// How the unlocked items stand in their row and come in.
struct UnlockRow {
  float gap, gapOfThree;
  double delay;  // of the first, in seconds
  Curve ease;
};

std::vector<LevelUpReward> rewardsOfLevel(int level) {
  return Global::basePlayer->part<LevelUpRewards>().getLevelRewards(level);
}

void reportLevel(int level) {
  const BasePlayer& player = *Global::basePlayer;
  Value event = AmplitudeTracker::CreateEventData("level_up");
  AmplitudeTracker::AddPlayerData(event);
  const std::pair<const char*, int64_t> properties[] = {{"player_level", level},
                                                        {"xp_level", player.getXP()},
                                                        {"game_time", int64_t(player.getPlayTime())},
                                                        {"solar_balance", player.getSolar()},
                                                        {"credits_balance", player.getCredits()}};
  for (const auto& [key, value] : properties)
    AmplitudeTracker::AddUserData(event, key, std::to_string(value));
  AmplitudeTracker::SendTrackingEvent(event);
}

/// The crest with the number springs in before its rays.
void celebrateLevel(Scope& scope, const std::shared_ptr<ClipSprite>& art, int level, Rgb rays,
                    float raysScale) {
  const auto crest = art->clip("crest");
  crest->text("level")->setText(std::to_string(level));
  showRays(*art->clip("suncontainer"), rays, raysScale);
  springIn(scope, crest, 0.4, 1);
  burstAt(scope, *art, {crest->x, crest->y});
  // The window isn't modal, so its base doesn't make room for it.
  Global::dispatcher->dispatch(InterfaceEvent::ELEMENT_ADDED);
}

/// What doesn't fit scrolls into view once the last item has appeared.
void listUnlocks(Scope& scope, ClipSprite& holder, const std::vector<int>& items, const UnlockRow& style) {
  if (items.empty()) return;
  FrameClock& motion = Global::engine->motion;
  const Rect room = holder.localBounds();
  const auto row = make<LayoutGroup>();
  const bool crowded = items.size() >= kMostInView;
  const float gap = crowded ? kCrowdedGap : items.size() == 3 ? style.gapOfThree : style.gap;
  const char* const model = crowded ? "UI_LEVEL_UP_ITEM_NARROW" : "UI_LEVEL_UP_ITEM";
  float end = 0;
  double delay = style.delay;
  for (const int item : items) {
    const auto cell = row->add(make<Container>())->add(Global::models->getClip(model));
    const float width = cell->width();
    cell->moveTo(end + width / 2, room.height / 2);
    end += width + gap;
    cell->text("name")->setText(itemName(item));
    showItem(*cell->clip("picture"), item, {width - kPictureMargin, kPictureHeight});
    motion.tween(scope, cell, 0.8).from("scale", 0.1).ease(style.ease).delay(delay);
    motion.tween(scope, cell, 0.4).from("alpha", 0).delay(delay);
    motion.after(scope, delay, [] { Global::sounds->play("SFX_ZONG", SoundManager::LOW_VOLUME); });
    delay += 0.2;
  }
  row->setSize(end - gap, room.height);
  if (items.size() <= kMostInView) {
    holder.add(row)->x = (room.width - end + gap) / 2;
    return;
  }
  const auto list = holder.add(make<ScrollBox>(ScrollBox::Ways::across));
  list->setSize(room.width, room.height);
  list->setContent(row);
  const double seconds = 3 * double(items.size() - kMostInView - 1);
  motion.after(scope, delay + 1.6, [list, seconds] { list->scrollTo(list->mostPosition(), seconds); });
}

void showExperienceLevel(Scope& scope, const std::shared_ptr<ClipSprite>& art, int level,
                         const UnlockRow& style) {
  celebrateLevel(scope, art, level, kExperienceRays, 1.3f);
  int credits = 0;
  std::vector<int> items;
  for (const LevelUpReward& reward : rewardsOfLevel(level)) {
    credits += reward.creditsReward();
    if (Global::basePlayer->getItems().find(reward.unlockReward())) items.push_back(reward.unlockReward());
  }
  art->part("label")->visible = !items.empty();
  art->part("nothing")->visible = items.empty();
  art->part("credits")->visible = credits > 0;
  Global::engine->motion.tween(scope, 0.9).change(0, credits, [art](double counted) {
    art->text("credits/amount")->setText("+" + amountOf(std::round(counted)));
  });
  listUnlocks(scope, *art->clip("unlockrow"), items, style);
}

void startOfferOfLevel(int level) {
  for (const KitOfLevel& offer : kKitsOfLevels) {
    if (offer.level == level)
      Global::gpuUI->get<UIStarterKit>().showAfter(offer.delay, offer.kit, offer.lastChance);
  }
  if (std::ranges::count(kLevelsWithPack, level)) Global::requests->startLevelUpPack(level);
}

}  // namespace

UILevelUPComplete::UILevelUPComplete()
    : UIWindow({.name = "levelup", .art = "UI_LEVEL_UP", .atlas = "xpup_complete_dynamic", .modal = false}) {}

void UILevelUPComplete::show(int level) {
  level_ = level;
  const std::vector<LevelUpReward> rewards = rewardsOfLevel(level);
  LevelUpAnalyticsEvent::instance().track(
      AnalyticsParams::levelUp(level, rewards.empty() ? Value() : Value(rewards[0].creditsReward())));
  reportLevel(level);
  open();
}

void UILevelUPComplete::build() {
  showExperienceLevel(whileOpen_, ui, level_, {20, 20, 0.3, Ease::elasticInOut});
  springOpen(whileOpen_, ui, 1);
  mainButton("sharebtn", [this] { close(); });
}

void UILevelUPComplete::dismissed() { startOfferOfLevel(level_); }

LevelUPCompletePopup::LevelUPCompletePopup(int level) : level_(level) {
  options.name = "leveluppopup";
  options.art = "UI_LEVEL_UP";
  options.atlas = "xpup_complete_dynamic";
  options.frame = Frame::none;
}

void LevelUPCompletePopup::initPopup() {
  showExperienceLevel(whileOpen_, ui, level_, {90, 25, 0.8, Ease::elasticOut});
  ground_ = ui->part("ground")->boundsIn(this);
  springOpen(whileOpen_, ui, 0.8);
  reportLevel(level_);
  mainButton("sharebtn", [this] { close(); });
}

void LevelUPCompletePopup::dismissed() { startOfferOfLevel(level_); }

UILevelUPDPComplete::UILevelUPDPComplete()
    : UIWindow(
          {.name = "dplevelup", .art = "UI_DP_LEVELUP", .atlas = "dpup_complete_dynamic", .modal = false}) {}

void UILevelUPDPComplete::show(int level) {
  level_ = level;
  Value event = AmplitudeTracker::CreateEventData("dp_level_reached");
  AmplitudeTracker::AddUserData(event, "dp_level", std::to_string(level));
  AmplitudeTracker::SendTrackingEvent(event);
  open();
}

void UILevelUPDPComplete::build() {
  celebrateLevel(whileOpen_, ui, level_, kDominationRays, 1.2f);
  springOpen(whileOpen_, ui, 1);
  const BasePlayer& player = *Global::basePlayer;
  setText("bonusamount", fmt::format("+{}%", player.getDPGroupBonus()));
  const auto holder = ui->clip("leader");
  const Rect room = holder->localBounds();
  const auto leader =
      holder->add(make<LoaderImage>("people", player.getFactionId() == 1 ? "char_r" : "char_g"));
  leader->setFit(ImageLoader::Fit::inside);
  leader->setSize(room.width, room.height);
  mainButton("sharebtn", [this] { close(); });
}

}  // namespace quennary
