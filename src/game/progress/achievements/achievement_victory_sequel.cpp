#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/blueprints.h"
#include "game/progress/achievements/achievement_art.h"
#include "game/progress/achievements/achievement_victory.h"
#include "game/progress/levels/celebration.h"

// What follows the card of the victory sequence: the next goal, the new rank and the unlocked item.
namespace quennary {
namespace {

constexpr Rgb kRankRays = 0x00598C, kUnlockRays = 0x2E5896, kGoalBlue = 0x00C4FF;
constexpr int kRankTicks = 100, kIngredients = 4;
constexpr double kOffScreen = 1400;
constexpr float kVictoryEmblem = 200;

std::string goalCard(int slot) { return fmt::format("newmissionavailable/mission{}", slot); }

}  // namespace

void UIAchievementVictory::leaveCard() {
  Global::sounds->play("SFX_SWIFT");
  tween("starbar", 0.5).to("x", ui->part("starbar")->x - kOffScreen).ease(Ease::linear);
  tween("achievement/display", 0.3).to("x", -kOffScreen).to("alpha", 0).ease(Ease::linear).delay(0.2);
  tween("achievement/completetitle", 0.3).to("y", -100).to("alpha", 0).ease(Ease::linear);
  if (!goal_.isActiveMission()) return leaveGoals();
  goal_.deactivate();
  after(0.8, [this] { changeGoal(); });
}

void UIAchievementVictory::changeGoal() {
  const Achievements::Goals& goals = Achievements::get().getGoals();
  const int left = Achievements::get().getPreviousGoalNumber(goal_.name());
  if (left == 0 || !goals[size_t(left - 1)]) return isRankUp() ? rankUp() : finish(achievementTitle(goal_));
  setVisible("newmissionavailable", true);
  int last = int(goals.size());
  while (!goals[size_t(last - 1)]) --last;
  ui->part("newmissionavailable")->y +=
      0.6f * ui->part(goalCard(last))->height() * float(int(goals.size()) - last);
  for (int slot = 1; slot <= int(goals.size()); ++slot) {
    const Achievement goal = goals[size_t(slot - 1)];
    const auto card = ui->clip(goalCard(slot));
    card->visible = bool(goal);
    if (!goal) continue;
    card->part("newlabel")->visible = false;
    fillCard(*card, slot == left ? goal_ : goal);
    showGoalSign(*card->clip("icon"), slot == left ? goal_ : goal, slot == left ? kWhite : kGoalBlue);
    tween(goalCard(slot), 0.5).from("x", kOffScreen).ease(Ease::backOut).delay(slot * 0.1);
    if (slot == left) after(0.85, [=, this] { replaceGoal(goalCard(slot), goal); });
  }
}

void UIAchievementVictory::replaceGoal(const std::string& path, const Achievement& successor) {
  const auto card = ui->clip(path);
  Global::sounds->play("SFX_AMBOS", 1, 0.5);
  tween(path, 0.3).to("x", -kOffScreen).then([=, this] {
    fillCard(*card, successor);
    showGoalSign(*card->clip("icon"), successor, kGoalBlue);
    tween(path, 0.5).from("x", kOffScreen).to("x", 0).ease(Ease::backOut);
  });
  after(0.4, [=, this] {
    const DisplayObjectPtr label = card->part("newlabel");
    label->visible = true;
    tween(path + "/newlabel", 0.5).from("scale", 1.5).from("alpha", 0).ease(Ease::backOut);
    burstAt(step_, *card, {label->x, label->y}, 10, 9);
  });
  after(1, [this] {
    offer([this] {
      if (!unlocks()) Global::sounds->play("SFX_SWIFT");
      leaveGoals();
    });
  });
}

void UIAchievementVictory::leaveGoals() {
  if (!isRankUp()) return finish(rankLabel(rank()));
  Global::sounds->play("SFX_SWIFT");
  for (int slot = 1; slot <= int(Achievements::Goals().size()); ++slot)
    tween(goalCard(slot), 0.5).to("x", kOffScreen).ease(Ease::backIn).delay(slot * 0.1);
  tween("newmissionavailable/title", 0.5).to("alpha", 0);
  after(1.5, [this] { rankUp(); });
}

void UIAchievementVictory::rankUp() {
  const double rest = ui->part("starbar")->x + kOffScreen;
  tween("starbar", 0.3).to("x", rest).ease(Ease::linear).delay(0.3);
  setVisible("newrank", true);
  setVisible("newrank/title", false);
  showRankEmblem(*ui->clip("newrank/ranksymbol"), rank() - 1, kVictoryEmblem);
  Global::sounds->play("SFX_SWIFT", 1, 0.3);
  tween("newrank", 0.5).from("alpha", 0).ease(Ease::linear).delay(0.7);
  tween("newrank/ranksymbol", 0.5).from("scale", 1.4).ease(Ease::backOut).delay(0.9);
  for (int place = 1; place <= Achievements::kStarsPerRank; ++place)
    after(0.9 + 0.4 * place, [this, place] {
      Global::sounds->play("SFX_AMBOS");
      showStars(*ui->clip("starbar"), place, "levelupstaricon");
      tween(fmt::format("starbar/levelupstaricon{}", place), 0.3).from("scale", 1.5).from("alpha", 0);
    });
  after(3.05, [this, rest] {
    Global::sounds->play("SFX_SWIFT");
    tween("starbar", 0.5).to("x", rest - kOffScreen).ease(Ease::linear);
    tween("newrank/ranksymbol", 0.8).to("y", 0).to("alpha", 0).ease(Ease::linear);
    after(1, [this] { showNewRank(); });
  });
}

void UIAchievementVictory::showNewRank() {
  const auto symbol = ui->clip("newrank/newranksymbol");
  showRankEmblem(*symbol, rank(), kVictoryEmblem);
  Global::sounds->play("SFX_GOD");
  burstAt(step_, *symbol->parent(), {symbol->x, symbol->y}, 60);
  tween("newrank/newranksymbol", 0.5).from("scale", 2.5).ease(Ease::backOut);
  setVisible("newrank/title", true);
  tween("newrank/title", 0.5).from("y", -300).from("alpha", 0).ease(Ease::linear).delay(1.5);
  ui->part("starbar")->x += float(kOffScreen);
  tween("starbar", 0.5).from("y", screenSize().y).from("alpha", 0).ease(Ease::linear).delay(1.5);
  setText("starbar/rankname", rankLabel(rank()));
  showStarsOfRank(0);
  showStars(*ui->clip("starbar"), 0, "levelupstaricon");
  showRankEmblem(*ui->clip("topcorner/status/goalbar/rankicon"), rank(), kPanelEmblem);
  showRays(*ui->clip("newrank/sunanimation"), kRankRays, 1.4f);
  tween("newrank/sunanimation", 0.5).from("scale", 0).ease(Ease::backOut).delay(0.2);
  after(1, [this] { showRankReward(); });
}

void UIAchievementVictory::showRankReward() {
  const auto goOn = [this] { offer([this] { finish(rankLabel(rank())); }, rankLabel(rank())); };
  const auto display = showReward("newrank", 0);
  Global::engine->motion.tween(step_, display, 0.5).from("alpha", 0);
  if (unlocks()) return after(1, goOn);
  tween("topcorner/status", 0.5).to("alpha", 1).delay(0.5);
  after(1, [=, this] { countCredits(display, 1, kRankTicks, [=, this] { after(1.25, goOn); }); });
}

void UIAchievementVictory::finish(const std::string& shared) {
  if (Global::basePlayer->getItems().find(currentReward_.unlockReward))
    showUnlock(shared);
  else
    hide();
}

void UIAchievementVictory::showUnlock(const std::string& shared) {
  const int item = currentReward_.unlockReward;
  step_.reset();
  setArt("UI_SPACE_UNLOCK_ITEM_SCREEN");
  wireButtons();
  showScene(*ui->clip("bgbg"), Scene::treasure);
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
  after(1.75, [this, shared] { offer([this] { hide(); }, shared); });
}

}  // namespace quennary
