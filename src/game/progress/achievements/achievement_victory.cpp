#include "game/progress/achievements/achievement_victory.h"

#include "display/engine.h"
#include "game/account/account_authentication.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/blueprints.h"
#include "game/progress/achievements/achievement_art.h"
#include "game/progress/achievements/achievements.h"
#include "game/progress/levels/celebration.h"

namespace quennary {
namespace {

constexpr Rgb kRankRays = 0x00598C, kUnlockRays = 0x2E5896;
constexpr int kCardTicks = 50, kRankTicks = 100, kIngredients = 4;
constexpr double kTick = 0.02, kCoinFlight = 0.7, kOffScreen = 1400;
constexpr float kVictoryEmblem = 200;

void fillGoalCard(ClipSprite& card, const Achievement& goal, float medal) {
  card.text("title")->setText(achievementTitle(goal));
  card.text("info")->setText(achievementDescription(goal));
  showMedal(*card.clip("icon"), goal, medal);
}

}  // namespace

UIAchievementVictory::UIAchievementVictory()
    : UIWindow({.name = "victory",
                .art = "UI_SPACE_FULL_ACHIEVEMENTVICTORY",
                .atlas = "achievements_dynamic",
                .layer = UILayer::popups,
                .blackout = 0.97f}) {}

void UIAchievementVictory::show(std::string_view achievement) {
  const Achievements& model = Achievements::get();
  if (!model.getByName(achievement)) return;
  step_.reset();
  goal_ = model.getByName(achievement);
  numStars_ = model.numCompletedAchievements();
  currentReward_ = model.rewards.getRankReward(numStars_);
  creditsBefore_ = Global::basePlayer->getCredits() - std::max(currentReward_.creditsReward, 0);
  open();
}

bool UIAchievementVictory::isRankUp() const { return newStar() == Achievements::kStarsPerRank; }
int UIAchievementVictory::newStar() const {
  return (numStars_ + Achievements::kStarsPerRank - 1) % Achievements::kStarsPerRank + 1;
}

Tween UIAchievementVictory::tween(std::string_view part, double seconds) {
  return Global::engine->motion.tween(step_, ui->part(part), seconds);
}

void UIAchievementVictory::after(double seconds, std::function<void()> step) {
  Global::engine->motion.after(step_, seconds, std::move(step));
}

void UIAchievementVictory::wireButtons() {
  const auto hideButtons = [this] {
    setVisible("gobtn", false);
    setVisible("sharebtn", false);
  };
  hideButtons();
  mainButton("gobtn/btn", [this, hideButtons] {
    hideButtons();
    if (const auto next = std::exchange(next_, {})) next();
  });
  button("sharebtn/btn", [this] {
    Global::account->facebook.showFacebookAction(shared_);
    setVisible("sharebtn", false);
  });
}

void UIAchievementVictory::offer(std::function<void()> next, std::string shared, std::string_view label) {
  next_ = std::move(next);
  shared_ = std::move(shared);
  setText("gobtn/label", Global::_ln(label));
  setVisible("gobtn", true);
  setVisible("sharebtn", !shared_.empty() && Global::account->isFBAccount());
}

// The card, its star and its reward.

void UIAchievementVictory::build() {
  showCard();
  Global::sounds->play("SFX_GOD", 1, 0.2);
  tween("achievement", 0.5).from("scale", 3).from("alpha", 0).ease(Ease::linear).delay(0.7).then([this] {
    burstAt(step_, *ui, {ui->part("achievement")->x, ui->part("achievement")->y});
  });
  tween("starbar", 0.3).from("y", ui->part("starbar")->y + 200).from("alpha", 0).delay(1.5).then([this] {
    after(0.55, [this] {
      Global::sounds->play("SFX_STAR_START");
      tween("achievement/staricon2", 0.8).to("scale", 1.8).to("rotation", 2.5).then([this] { landStar(); });
    });
  });
  offer([this] { skip(); }, {}, "achievements.victory_skip.text");
}

void UIAchievementVictory::showCard() {
  const BasePlayer& player = *Global::basePlayer;
  wireButtons();
  for (const char* later : {"newmissionavailable", "newrank", "status", "achievement/reward_credits",
                            "achievement/reward_unlock", "newrank/reward_credits", "newrank/reward_unlock"})
    setVisible(later, false);
  fillGoalCard(*ui->clip("achievement"), goal_, 170);
  showRays(*ui->clip("achievement/suncontainer"), kUpgradeRays, 0.8f);
  setText("starbar/rankname", rankName((numStars_ - 1) / Achievements::kStarsPerRank));
  showStars(*ui->clip("starbar"), newStar() - 1);
  setText("status/creditsamount", amountOf(double(creditsBefore_)));
  setText("status/solaramount", amountOf(double(player.getSolar())));
  setText("status/dp_amount", amountOf(player.getDP()));
}

void UIAchievementVictory::landStar() {
  const DisplayObjectPtr star = ui->part(fmt::format("starbar/star{}", newStar()));
  showStars(*ui->clip("starbar"), newStar());
  Global::sounds->play("SFX_ZONG");
  burstAt(step_, *star->parent(), {star->x, star->y}, 10, 5);
  Global::engine->motion.tween(step_, star, 0.5).from("scale", 3).from("alpha", 0.3).ease(Ease::backOut);
  tween("achievement/staricon2", 0.5).to("alpha", 0);
  if (isRankUp()) return offer([this] { leaveCard(); }, achievementTitle(goal_));
  after(0.5, [this] { showCardReward(); });
}

void UIAchievementVictory::showCardReward() {
  showReward("achievement", true, kCardTicks,
             [this] { offer([this] { leaveCard(); }, achievementTitle(goal_)); });
}

/// New art is in its end state already.
void UIAchievementVictory::skip() {
  step_.reset();
  setArt(options.art);
  showCard();
  setVisible("achievement/staricon2", false);
  showStars(*ui->clip("starbar"), newStar());
  if (!isRankUp()) showReward("achievement", false, 0, {});
  offer([this] { leaveCard(); }, achievementTitle(goal_));
}

void UIAchievementVictory::showReward(const std::string& block, bool counted, int ticks,
                                      std::function<void()> done) {
  const int item = currentReward_.unlockReward;
  const std::string path = block + (item > 0 ? "/reward_unlock" : "/reward_credits");
  const auto display = ui->clip(path);
  display->visible = true;
  if (item > 0) {
    display->text("itemname")->setText(itemName(item));
    showItem(*display->clip("container"), item, {85, 60});
  } else {
    display->text("rewardamount")->setText("+" + amountOf(counted ? 0 : currentReward_.creditsReward));
  }
  if (!counted) return;
  tween(path, 0.3).from("alpha", 0);
  if (item > 0) return after(0.5, std::move(done));
  setVisible("status", true);
  tween("status", 0.5).from("alpha", 0);
  after(0.5, [=, this] {
    Global::sounds->loop("SFX_COINS_COUNTUP", 1, 3);
    countCredits(display, 1, ticks, done);
  });
}

void UIAchievementVictory::countCredits(const std::shared_ptr<ClipSprite>& display, int tick, int ticks,
                                        std::function<void()> done) {
  const double reached = std::ceil(double(currentReward_.creditsReward) * tick / ticks);
  display->text("rewardamount")->setText("+" + amountOf(reached));
  after(kCoinFlight,
        [=, this] { setText("status/creditsamount", amountOf(double(creditsBefore_) + reached)); });
  if (tick % 3 == 0) {
    const Rect from = display->part("cashicon")->boundsIn(ui.get()),
               to = ui->part("status/cashicon")->boundsIn(ui.get());
    const DisplayObjectPtr coin = ui->add(Global::models->getDisplay("UI_SPACE_CASHICON"));
    coin->moveTo(from.x, from.y);
    Global::engine->motion.tween(step_, coin, kCoinFlight)
        .to("x", to.x)
        .to("y", to.y)
        .to("scale", 0.6)
        .then([flown = coin.get()] { flown->removeFromParent(); });
  }
  if (tick < ticks) return after(kTick, [=, this] { countCredits(display, tick + 1, ticks, done); });
  tween("status", 0.5).to("alpha", 0).delay(1);
  done();
}

// What follows the card.

void UIAchievementVictory::leaveCard() {
  Global::sounds->play("SFX_SWIFT");
  tween("starbar", 0.4).to("alpha", 0);
  tween("achievement", 0.4).to("x", -kOffScreen).to("alpha", 0).ease(Ease::backIn);
  if (!goal_.isActiveMission()) return after(0.4, [this] { afterGoals(); });
  goal_.deactivate();
  after(0.8, [this] { changeGoal(); });
}

void UIAchievementVictory::changeGoal() {
  const Achievements& model = Achievements::get();
  const int left = model.getPreviousGoalNumber(goal_.name());
  if (left == 0 || !model.getGoals()[size_t(left - 1)]) return afterGoals();
  setVisible("newmissionavailable", true);
  for (int slot = 1; slot <= int(model.getGoals().size()); ++slot) {
    const Achievement goal = model.getGoals()[size_t(slot - 1)];
    const std::string path = fmt::format("newmissionavailable/mission{}", slot);
    const auto card = ui->clip(path);
    card->visible = bool(goal);
    if (!goal) continue;
    const float rest = card->x;
    card->part("newlabel")->visible = false;
    fillGoalCard(*card, slot == left ? goal_ : goal, 90);
    tween(path, 0.5).from("x", kOffScreen).ease(Ease::backOut).delay(slot * 0.1);
    if (slot != left) continue;
    after(0.85, [=, this] {
      tween(path, 0.3).to("x", -kOffScreen).then([=, this] {
        fillGoalCard(*card, goal, 90);
        card->part("newlabel")->visible = true;
        Global::sounds->play("SFX_AMBOS", 1, 0.2);
        tween(path, 0.5).from("x", kOffScreen).to("x", rest).ease(Ease::backOut);
        springIn(step_, card->part("newlabel"), 1.5, 0.5, 0.4);
      });
    });
  }
  after(1.85, [this] {
    offer([this] {
      Global::sounds->play("SFX_SWIFT");
      tween("newmissionavailable", 0.5).to("x", kOffScreen).to("alpha", 0).ease(Ease::backIn).then([this] {
        afterGoals();
      });
    });
  });
}

void UIAchievementVictory::afterGoals() {
  if (isRankUp())
    rankUp();
  else
    finish();
}

void UIAchievementVictory::rankUp() {
  setVisible("newrank", true);
  setVisible("newrank/title", false);
  showRankEmblem(*ui->clip("newrank/ranksymbol"), numStars_ / Achievements::kStarsPerRank - 1,
                 kVictoryEmblem);
  Global::sounds->play("SFX_SWIFT", 1, 0.3);
  tween("newrank", 0.5).from("alpha", 0).delay(0.3);
  tween("starbar", 0.3).to("alpha", 1).delay(0.3);
  for (int place = 1; place <= Achievements::kStarsPerRank; ++place)
    after(0.9 + 0.4 * place, [this, place] {
      Global::sounds->play("SFX_AMBOS");
      tween(fmt::format("starbar/star{}", place), 0.3).from("scale", 1.8).to("brightness", 1.6);
    });
  after(3.05, [this] {
    Global::sounds->play("SFX_SWIFT");
    tween("starbar", 0.5).to("alpha", 0);
    tween("newrank/ranksymbol", 0.8).to("alpha", 0).to("scale", 0.6);
    after(1, [this] { showNewRank(); });
  });
}

void UIAchievementVictory::showNewRank() {
  const int rank = numStars_ / Achievements::kStarsPerRank;
  const auto symbol = ui->clip("newrank/newranksymbol");
  showRankEmblem(*symbol, rank, kVictoryEmblem);
  showRays(*ui->clip("newrank/sunanimation"), kRankRays, 1.4f);
  showStars(*ui->clip("starbar"), 0);
  setText("starbar/rankname", rankName(rank));
  setVisible("newrank/title", true);
  Global::sounds->play("SFX_GOD");
  burstAt(step_, *symbol->parent(), {symbol->x, symbol->y}, 60);
  tween("newrank/newranksymbol", 0.5).from("scale", 2.5).ease(Ease::backOut);
  tween("newrank/sunanimation", 0.5).from("scale", 0).ease(Ease::backOut).delay(0.2);
  tween("newrank/title", 0.5).from("alpha", 0).delay(0.3);
  tween("starbar", 0.5).to("alpha", 1).delay(0.3);
  after(1, [this, rank] {
    showReward("newrank", true, kRankTicks, [this, rank] { offer([this] { finish(); }, rankName(rank)); });
  });
}

void UIAchievementVictory::finish() {
  if (Global::basePlayer->getItems().find(currentReward_.unlockReward))
    showUnlock();
  else
    hide();
}

void UIAchievementVictory::showUnlock() {
  const int item = currentReward_.unlockReward;
  step_.reset();
  setArt("UI_SPACE_UNLOCK_ITEM_SCREEN");
  wireButtons();
  setText("item/itemname", itemName(item));
  showItem(*ui->clip("item/container"), item, {300, 211});
  showRays(*ui->clip("item/sunanimation"), kUnlockRays);
  const auto blueprints = recordsOf<ProductionBlueprint>(Global::basePlayer->getProductionBlueprints());
  const std::vector<InventoryItem> needs =
      firstWith(blueprints, &ProductionBlueprint::itemTypeId, item).getItems();
  for (size_t index = 0; index < kIngredients; ++index) {
    const auto need = ui->clip(fmt::format("info/need{}", index + 1));
    need->visible = index < needs.size();
    if (!need->visible) continue;
    need->text("itemname")->setText(itemName(needs[index].id));
    need->text("progress")->setText(std::to_string(needs[index].amount));
    showItem(*need->clip("icon"), needs[index].id, {100, 70});
  }

  setVisible("item/unlocked", false);
  setVisible("info", false);
  tween("item/sunanimation", 0.5).from("scale", 0).to("scale", 0.4).ease(Ease::backOut);
  after(0.5, [this] {
    Global::sounds->play("SFX_ZONG");
    setVisible("item/locked", false);
    setVisible("item/unlocked", true);
    burstAt(step_, *ui->clip("item/container"), {});
    tween("item/unlocked", 1).to("y", ui->part("item/unlocked")->y - 100).to("alpha", 0).delay(1);
    tween("item/sunanimation", 0.5).to("scale", 1).ease(Ease::backOut);
  });
  if (!needs.empty())
    after(1.6, [this] {
      Global::sounds->play("SFX_SWIFT");
      setVisible("info", true);
      tween("item", 0.5).to("x", ui->part("item")->x - 195);
      tween("info", 0.5).from("alpha", 0).delay(0.5);
    });
  after(1.75, [this] { offer([this] { hide(); }, achievementTitle(goal_)); });
}

}  // namespace quennary
