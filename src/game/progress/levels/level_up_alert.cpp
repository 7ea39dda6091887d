#include "game/progress/levels/level_up_alert.h"

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/progress/levels/celebration.h"
#include "game/progress/levels/level_up_windows.h"
#include "game/progress/levels/upgrade_windows.h"
#include "game/progress/missions/heads/mission_heads.h"
#include "game/space/effects/reward_targets.h"
#include "game/space/hud/status/player_status.h"
#include "game/space/outposts/waves/wave_display.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr struct SplashKind {
  const char *name, *atlas, *model, *sound;
  Rgb rays;
  float raysScale;
  double hold;  // seconds between growing and flying
} kSplashKinds[] = {
    {"xp", "xpup_dynamic", "UI_LEVEL_UP_SPLASH", "05_level_up_xp", kExperienceRays, 1.9f, 1},
    {"dp", "dpup_dynamic", "UI_DP_LEVEL_UP_SPLASH", "04_level_up_dp", kDominationRays, 1.9f, 1},
    {"ship", "level_up_splash_dynamic", "UI_SHIP_UPGRADE_SPLASH", "06_level_up_sm", kUpgradeRays, 1.2f, 2},
    {"weapon", "level_up_splash_dynamic", "UI_WEAPON_UPGRADE_SPLASH", "06_level_up_wm", kUpgradeRays, 1.2f,
     2},
    {"daily", "dailyreward_dynamic", "UI_DAILY_DP_REWARD", "06_level_up_wm", kWhite, 1, 3},
};
constexpr double kSplashGrowth = 1, kSplashFlight = 0.6, kSplashDistance = 400;
constexpr Point kSplashPicture{250, 176};
constexpr Point kSplashOffset{0, -70};  // leaves room for the banner of an achievement

bool isFlying() { return Global::gamestate->isInState(GAMESTATE_SPACE); }

}  // namespace

UILevelUpAlert::UILevelUpAlert() {
  name = "levelupalert";
  Dispatcher& dispatcher = *Global::dispatcher;
  dispatcher.addEventListener(scope_, DailyRewardEvent::AWARDED,
                              [this](const DailyRewardEvent& reward) { showDailyDp(reward.itemTypeId); });
  dispatcher.addEventListener(scope_, ReadyEvent::CLIENT_READY, [this] {
    if (const auto addHead = std::exchange(waitingHead_, {})) addHead();
  });
  dispatcher.addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] {
    waitingHead_ = {};
    for (int kind = 0; kind < kKinds; ++kind) end(Kind(kind));
  });
}

void UILevelUpAlert::showXP(int level) {
  show(
      kXp, [level](ClipSprite& art) { art.text("level")->setText(std::to_string(level)); },
      [level] {
        if (UIMissionHeads* const heads = UIMissionHeads::current())
          heads->addLevelUpHead(level, [level] { Global::gpuUI->get<UILevelUPComplete>().show(level); });
      });
}

void UILevelUpAlert::showDP(int level) {
  show(
      kDp, [level](ClipSprite& art) { art.text("level")->setText(std::to_string(level)); },
      [level] {
        if (UIMissionHeads* const heads = UIMissionHeads::current())
          heads->addDPLevelUpHead(level, [level] { Global::gpuUI->get<UILevelUPDPComplete>().show(level); });
      });
}

void UILevelUpAlert::showShip(int level, int itemTypeId) {
  const auto fill = [=](ClipSprite& art) {
    showStars(art, level);
    showItem(*art.clip("icon"), itemTypeId, kSplashPicture);
  };
  show(kShip, fill, [itemTypeId] {
    if (UIMissionHeads* const heads = UIMissionHeads::current())
      heads->addShipLevelUpHead(make<ItemPicture>(ItemPicture::SMALL, itemTypeId),
                                [] { Global::gpuUI->get<UIShipUpgrade>().show(); });
  });
}

void UILevelUpAlert::showWeapon(int level, int itemTypeId) {
  const auto fill = [=](ClipSprite& art) {
    showStars(art, level);
    showItem(*art.clip("icon"), itemTypeId, kSplashPicture);
  };
  show(kWeapon, fill, [itemTypeId] {
    if (UIMissionHeads* const heads = UIMissionHeads::current())
      heads->addWeaponLevelUp(make<ItemPicture>(ItemPicture::SMALL, itemTypeId),
                              [itemTypeId] { Global::gpuUI->get<UIWeaponUpgrade>().show(itemTypeId); });
  });
}

void UILevelUpAlert::showDailyDp(int itemTypeId) {
  // A victory over the waves often brings the points for it, and has its own celebration first.
  if (const auto* const victory = Global::gpuUI->existing<UIWaveDisplay>(); victory && victory->isOpen()) {
    Global::engine->clock.after(splashes_[kDaily].scope, 500ms, [=, this] { showDailyDp(itemTypeId); });
    return;
  }
  show(kDaily, [itemTypeId](ClipSprite& art) {
    showItem(*art.clip("icon"), itemTypeId, kSplashPicture);
    art.text("plate/item")->setText(itemName(itemTypeId));
    fillBar(*art.clip("plate/bar"), Global::basePlayer->getDailyDP(),
            std::max(1, Global::basePlayer->getDailyDPBarrier()));
  });
}

void UILevelUpAlert::show(Kind kind, Fill fill, std::function<void()> addHead) {
  end(kind);
  Global::models->loadDynamicTexture(splashes_[kind].scope, kSplashKinds[kind].atlas,
                                     [=, this] { burst(kind, fill, addHead); });
}

void UILevelUpAlert::burst(Kind kind, const Fill& fill, std::function<void()> addHead) {
  const SplashKind& row = kSplashKinds[kind];
  Splash& splash = splashes_[kind];
  Global::gpuUI->layer(UILayer::jump).add(shared_from_this());
  Global::resizer->registerElementGpu(shared_from_this(),
                                      {ALIGN_CENTER, kSplashOffset, SCALEGROUP_HUD, Point{}});

  splash.art = add(Global::models->getClip(row.model));
  splash.art->name = Name(row.name);
  splash.art->touchable = kind == kShip || kind == kWeapon;
  showRays(*splash.art->clip("suncontainer"), row.rays, row.raysScale);
  fill(*splash.art);
  Global::sounds->play(row.sound, SoundManager::FULL_VOLUME);
  const DisplayObjectPtr sun = splash.art->part("suncontainer");
  burstAt(splash.scope, *splash.art, {sun->x, sun->y}, 60);
  springIn(splash.scope, splash.art, 0, kSplashGrowth);
  Global::engine->motion.after(splash.scope, kSplashGrowth + row.hold, [=, this] { fly(kind, addHead); });
  spread();
  if (UIMissionHeads* const heads = UIMissionHeads::current(); heads && addHead && isFlying())
    heads->hideAll();
}

void UILevelUpAlert::spread() {
  const auto stands = [](const Splash& splash) { return splash.art && !splash.flying; };
  double place = -double(std::ranges::count_if(splashes_, stands) - 1) / 2;
  for (Splash& splash : splashes_)
    if (stands(splash))
      Global::engine->motion.tween(splash.scope, splash.art, 0.3).to("x", place++ * kSplashDistance);
}

void UILevelUpAlert::fly(Kind kind, std::function<void()> addHead) {
  Splash& splash = splashes_[kind];
  splash.flying = true;
  if (kind == kDaily) splash.art->part("plate")->visible = false;
  const UIPlayerStatus* const status = Global::gpuUI->existing<UIPlayerStatus>();
  DisplayObjectPtr target;
  if (status && isFlying())
    target = kind == kDaily ? rewardTarget(RewardKind::dp) : status->getHeadContainer(1);
  const Point landing = target ? fromStage(target->toStage({})) : Point{splash.art->x, splash.art->y};
  Global::engine->motion.tween(splash.scope, splash.art, kSplashFlight)
      .to("x", landing.x)
      .to("y", landing.y)
      .to("scale", 0)
      .ease(Ease::linear)
      .then([=, this] {
        if (addHead && isFlying())
          addHead();
        else if (addHead)
          waitingHead_ = addHead;
        end(kind);
      });
}

void UILevelUpAlert::end(Kind kind) {
  Splash& splash = splashes_[kind];
  if (const auto art = std::exchange(splash.art, nullptr)) art->removeFromParent();
  splash.flying = false;
  splash.scope.reset();
}

}  // namespace quennary
