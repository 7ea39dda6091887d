#include <fmt/format.h>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/pictures/pictures.h"
#include "game/core/device_size.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/rented_packs.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/effects/pieces/builders.h"
#include "game/space/effects/pieces/effect_gpu.h"
#include "game/space/effects/pieces/world_text.h"
#include "game/space/effects/reward_targets.h"
#include "game/space/robots/client_entity_controller.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "game/windows/toolkit/rotators.h"

// Rewards only show what the server has granted. They change no balance.
namespace quennary {
namespace {

constexpr double kLootDelay = 0.3;       // seconds, in which the explosion has the stage
constexpr double kBetweenRewards = 0.4;  // of one kill, which would lie over each other
// The first three lanes are those of RewardKind.
constexpr int kPartLane = 3, kBoxLane = 4;
constexpr double kLootLane = 2 * std::numbers::pi / 5;
constexpr double kGoldenAngle = 2.39996;  // turns the fan of each wreck another way

/// What pops out of a wreck and then flies over the screen. Each step of its way is a tween that starts the
/// next one.
class Loot : public GroupEffect {
 protected:
  using Step = std::function<void()>;

  explicit Loot(ActionEffect& owner) : GroupEffect(owner, EffectLayer::labels) {
    hasImpact = false;
    display->touchable = false;
    delay = kLootDelay;
  }

  void start() override {
    playSpawnSound(owner, "13_geld_werfen");
    moveTo(owner.target.position());
  }
  Tween tween(double seconds) {
    return owner.engine.motion.tween(scope, display, seconds).ease(Ease::linear);
  }

  /// Hops this far. What comes out of one wreck fans out, each in its own lane, so that all can be read.
  void bounce(double distance, int lane, Step next) {
    const double turn = owner.target.id() * kGoldenAngle + lane * kLootLane + effectChance().real(-0.1, 0.1);
    const Vector2D way = Vector2D::rotToHeading(turn) * distance;
    hopTo((position + Vector2D{way.x, way.y * 0.7}).toPoint(), std::move(next));
  }
  void hopTo(Point landing, Step next) {
    tween(1).along({landing - Point{0, 100}, landing}).then(std::move(next));
    tween(0.3).to("scale", 1.2).repeat(2).yoyo();
  }
  /// Leaves the world for the HUD's layer, where it is seen, and returns that layer.
  Container& liftOntoHud() {
    Container& hud = Global::gpuUI->layer(UILayer::hud);
    display->moveInto(hud);
    return hud;
  }
  static float hudScale() { return Global::resizer->scaleOf(SCALEGROUP_HUD); }
  void shrink(double alpha, Step next) {
    tween(0.5).to("alpha", alpha).to("scale", display->scaleX * 0.4).ease(Ease::backIn).then(std::move(next));
  }
};

struct RewardLook {
  const char* icon;
  Rgb light;  ///< in which it lands
};
/// By RewardKind.
constexpr RewardLook kRewardLooks[] = {
    {"ICON_ziduvivari", 0xD8E8FF}, {"ICON_xp", theme::kAccent}, {"ICON_dp", theme::kGold}};

struct Gain {
  int amount = 0;
  int packBonus = 0;        ///< the part that the rented pack has earned
  int fightgroupBonus = 0;  ///< percent
};

/// An icon with an amount, which flies into the HUD.
class Reward : public Loot {
 public:
  Reward(ActionEffect& owner, RewardKind kind, const Gain& gain)
      : Loot(owner), kind_(kind), text_(gainText(gain.amount)) {
    group.add(Global::models->getDisplay(kRewardLooks[size_t(kind)].icon));
    amount_ = appendText(group, text_, 40);
    if (gain.packBonus > 0)
      appendText(group, gainText(gain.packBonus), 32, Rentables::PREMIUM_COLOR);
    else if (gain.fightgroupBonus > 0)
      appendText(group, "(+" + percentText(gain.fightgroupBonus) + ")", 30);
    // Their order differs from wreck to wreck.
    delay += kBetweenRewards * double((size_t(kind) + size_t(owner.target.id())) % std::size(kRewardLooks));
  }

 protected:
  virtual void onBounced() {
    const DisplayObjectPtr icon = rewardTarget(kind_);
    if (!icon || !icon->onStage()) return vanish(0);
    const Rect goal = icon->boundsIn(&liftOntoHud());
    tween(1)
        .to("x", goal.x + goal.width / 2)
        .to("y", goal.y + goal.height / 2)
        .to("scale", hudScale())
        .then([this] {
          flash();
          vanish(0);
        });
  }
  void vanish(double alpha) {
    amount_->visible = false;
    shrink(alpha, [this] { impact(); });
  }

 private:
  void flash() {
    const FramesPtr light = Global::textures->getCollection("fx_blast_flash");
    if (!light) return;
    const auto image = make<Image>(light->front());
    image->centrePivot();
    image->tint = kRewardLooks[size_t(kind_)].light;
    group.insert(image, 0);
    owner.engine.motion.tween(scope, image, 0.4).from("scale", 0.4).to("scale", 2.2).to("alpha", 0);
  }
  void start() override {
    Loot::start();
    const Entity* const ship = kind_ == RewardKind::xp ? owner.targeter.get() : nullptr;
    const ClientRobot* const brain = ship ? clientEntities().freeDrone(*ship, RobotKind::brain) : nullptr;
    if (!brain) return bounce(170, int(kind_), [this] { onBounced(); });
    clientEntities().doRobotAction(*ship, RobotAction::catchXP, {.pos = brain->position, .text = text_});
    hopTo(brain->position.toPoint(), [this] { onBounced(); });
  }

  const RewardKind kind_;
  const std::string text_;
  std::shared_ptr<TextField> amount_;
};

/// Credits that fly to the ship that has earned them, and stay in the world.
class GroupCredits : public Reward {
 public:
  using Reward::Reward;

 private:
  void onBounced() override {
    owner.flipTarget();
    if (const Entity* const ship = owner.target.get(); !ship || !ship->isRendered()) return impact();
    flight_ = TimedPath{{display->x, display->y}};
  }
  void step() override {
    if (!flight_) return;
    Pose pose;
    const bool arrived = flight_->step(pose, {owner.target.position()});
    moveTo(pose.position);
    if (!arrived) return;
    flight_.reset();
    vanish(0.5);
  }

  std::optional<TimedPath> flight_;
};

/// An item before turning rays. It sinks into the own ship, and rises from it again with its name.
class ItemLoot : public Loot {
 protected:
  ItemLoot(ActionEffect& owner, Rgb sunTint, float sunScale, std::string text)
      : Loot(owner), sun_(group.add(make<SunRotator>(sunTint))), text_(std::move(text)) {
    sun_->setScale(sunScale);
    group.add(icon_);
  }

  /// Where the own ship is seen, on the HUD's layer.
  Point shipIn(const Container& hud) const {
    const Entity* const ship = owner.targeter.get();
    return ship ? hud.fromStage(ship->getScreenPosition()) : Point{display->x, display->y};
  }
  void rise(float scale, float sunScale, double seconds, double fadeSeconds) {
    sun_->setScale(sunScale);
    icon_->setScale(0.6f);
    appendText(group, text_, 22);
    display->pivotX = display->localBounds().right() / 2;
    display->setScale(scale);
    display->alpha = 1;
    tween(seconds).to("y", display->y - 160 * hudScale());
    tween(fadeSeconds).to("alpha", 0).delay(seconds - fadeSeconds).then([this] { impact(); });
  }

  const std::shared_ptr<Container> icon_ = make<Container>();

 private:
  const std::shared_ptr<SunRotator> sun_;
  const std::string text_;
};

class DroppedItem : public ItemLoot {
 public:
  DroppedItem(ActionEffect& owner, const ItemType& item) : ItemLoot(owner, 0x65B2FA, 0.25f, nameOf(item)) {
    if (Global::textures->atlasOf(item.name).empty()) return;
    Global::textures->createAtlas(scope, item.name, [this](const FramesPtr& frames) {
      icon_->add(make<Image>(frames->front()))->centrePivot();
    });
  }

 private:
  static std::string nameOf(const ItemType& item) {
    const std::string name = Global::_ln(item.name + ".name"), category = item.sub1Category + ".name";
    return Global::_lnCheck(category) ? fmt::format("{} ({})", name, Global::_ln(category)) : name;
  }
  void start() override {
    Loot::start();
    bounce(140, owner.action->dropReward == owner.action->dropRewardBox ? kBoxLane : kPartLane, [this] {
      const Point ship = shipIn(liftOntoHud());
      tween(1).to("x", ship.x).to("y", ship.y).ease(Ease::backIn).then([this] {
        shrink(0, [this] { rise(hudScale(), 0.15f, 2, 1); });
      });
    });
  }
};

class BoxItem : public ItemLoot {
 public:
  BoxItem(ActionEffect& owner, const ItemType& item, int amount)
      : ItemLoot(owner, kWhite, 0.6f, countText(amount, Global::_ln(item.name + ".name"))) {
    icon_->add(make<LoaderImage>("station/default", item.name, true));
    icon_->setScale(0.8f);
  }

 private:
  void start() override {
    Loot::start();
    const Point ship = shipIn(liftOntoHud());
    display->moveTo(ship.x, ship.y);
    display->setScale(hudScale());
    const bool tablet = Device::current().touch && deviceSize() == 4;
    shrink(0, [this, tablet] { rise(tablet ? 2 : hudScale(), 0.4f, 3, 0.5); });
  }
};

/// With the pirate hunter's pack, `bonusPart` of a reward is shown as its gift.
Gain splitByPack(int amount, double bonusPart) {
  if (!Global::basePlayer->part<RentController>().isActive(Rentables::PIRATE_HUNTER)) return {amount};
  return {int(amount * (1 - bonusPart)), int(amount * bonusPart)};
}

}  // namespace

void buildCreditsReward(ActionEffect& effect) {
  Gain gain = splitByPack(effect.action->creditsReward, 0.5);
  const GroupPtr& group = Global::getGroupController()->getCurrentGroup();
  if (group && group->getMemberCount() > 1) gain.fightgroupBonus = group->getGroupBonusFloat();
  effect.add<Reward>(RewardKind::credits, gain);
}

void buildXPReward(ActionEffect& effect) {
  effect.add<Reward>(RewardKind::xp, splitByPack(effect.action->xpReward, 0.25));
}

void buildDPReward(ActionEffect& effect) {
  effect.add<Reward>(RewardKind::dp, Gain{effect.action->dpReward});
}

void buildGroupCredits(ActionEffect& effect) {
  effect.add<GroupCredits>(RewardKind::credits, Gain{effect.action->creditsReward});
}

void buildDropItem(ActionEffect& effect) {
  const ItemType& item = Global::basePlayer->getItemType(effect.action->dropReward);
  if (!item) return;
  effect.add<DroppedItem>(item);
  const bool mined = effect.target.get()->is(EntityKind::asteroid);
  AmplitudeTracker::send(mined ? AmplitudeTracker::EVENT_MINING_DROP : AmplitudeTracker::EVENT_ENEMY_DROP);
  AmplitudeTracker::sendWithPlayer(AmplitudeTracker::EVENT_ENEMY_DROP,
                                   AmplitudeTracker::partProperty(item.name));
}

void buildDropBoxItem(ActionEffect& effect) {
  if (const ItemType& item = Global::basePlayer->getItemType(effect.action->dropReward))
    effect.add<BoxItem>(item, effect.action->target["amountReward"].number());
}

}  // namespace quennary
