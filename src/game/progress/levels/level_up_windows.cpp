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
constexpr Point kUnlockPicture{168, 118};
constexpr float kUnlockGap = 12;

void reportLevel(int level, const std::vector<LevelUpReward>& rewards) {
  const BasePlayer& player = *Global::basePlayer;
  LevelUpAnalyticsEvent::instance().track(
      AnalyticsParams::levelUp(level, rewards.empty() ? Value() : Value(rewards[0].creditsReward())));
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
void celebrateLevel(Scope& scope, ClipSprite& art, int level, Rgb rays, float raysScale) {
  const auto crest = art.clip("crest");
  crest->text("level")->setText(std::to_string(level));
  showRays(*art.clip("suncontainer"), rays, raysScale);
  springIn(scope, crest, 0.4, 1);
  burstAt(scope, art, {crest->x, crest->y});
  // The window isn't modal, so its base doesn't make room for it.
  Global::dispatcher->dispatch(InterfaceEvent::ELEMENT_ADDED);
}

}  // namespace

UILevelUPComplete::UILevelUPComplete()
    : UIWindow({.name = "levelup", .art = "UI_LEVEL_UP", .atlas = "xpup_complete_dynamic", .modal = false}) {}

LevelUPCompletePopup::LevelUPCompletePopup() {
  options.layer = UILayer::popups;
  options.modal = true;
}

void UILevelUPComplete::show(int level) {
  level_ = level;
  reportLevel(level, Global::basePlayer->part<LevelUpRewards>().getLevelRewards(level));
  open();
}

void UILevelUPComplete::build() {
  celebrateLevel(whileOpen_, *ui, level_, kExperienceRays, 1.3f);
  mainButton("sharebtn", [this] { close(); });
  int credits = 0;
  std::vector<int> items;
  for (const LevelUpReward& reward : Global::basePlayer->part<LevelUpRewards>().getLevelRewards(level_)) {
    credits += reward.creditsReward();
    if (Global::basePlayer->getItems().find(reward.unlockReward())) items.push_back(reward.unlockReward());
  }
  setVisible("label", !items.empty());
  setVisible("nothing", items.empty());
  setVisible("credits", credits > 0);
  Global::engine->motion.tween(whileOpen_, 0.9).change(0, credits, [this](double counted) {
    setText("credits/amount", "+" + amountOf(std::round(counted)));
  });
  listUnlocks(items);
}

void UILevelUPComplete::listUnlocks(const std::vector<int>& items) {
  if (items.empty()) return;
  const Rect room = ui->part("unlockrow")->localBounds();
  const auto row = make<LayoutGroup>();
  float end = 0;
  double delay = 0.3;
  for (const int item : items) {
    const auto cell = row->add(make<Container>())->add(Global::models->getClip("UI_LEVEL_UP_ITEM"));
    const float width = cell->width();
    cell->moveTo(end + width / 2, room.height / 2);
    end += width + kUnlockGap;
    cell->text("name")->setText(itemName(item));
    showItem(*cell->clip("picture"), item, kUnlockPicture);
    springIn(whileOpen_, cell, 0.1, 0.8, delay);
    Global::engine->motion.after(whileOpen_, delay,
                                 [] { Global::sounds->play("SFX_ZONG", SoundManager::LOW_VOLUME); });
    delay += 0.2;
  }
  const float length = end - kUnlockGap;
  row->setSize(length, room.height);
  if (length <= room.width) {
    ui->clip("unlockrow")->add(row)->x = (room.width - length) / 2;
    return;
  }
  const auto list = ui->clip("unlockrow")->add(make<ScrollBox>(ScrollBox::Ways::across));
  list->setSize(room.width, room.height);
  list->setContent(row);
  const double seconds = 3 * double(length - room.width) * double(items.size()) / double(end);
  Global::engine->motion.after(whileOpen_, delay + 1.6,
                               [list, seconds] { list->scrollTo(list->mostPosition(), seconds); });
}

void UILevelUPComplete::dismissed() {
  for (const KitOfLevel& offer : kKitsOfLevels) {
    if (offer.level == level_)
      Global::gpuUI->get<UIStarterKit>().showAfter(offer.delay, offer.kit, offer.lastChance);
  }
  if (std::ranges::count(kLevelsWithPack, level_)) Global::requests->startLevelUpPack(level_);
}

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
  celebrateLevel(whileOpen_, *ui, level_, kDominationRays, 1.2f);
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
