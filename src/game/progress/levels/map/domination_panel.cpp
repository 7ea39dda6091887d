#include "game/progress/levels/map/domination_panel.h"

#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/progress/levels/celebration.h"
#include "game/tutorial/tutorial.h"

namespace quennary {
namespace {

constexpr Point kStepPicture{88, 62};

const Value& dominationStatus(const std::string& group) {
  return Global::basePlayer->getValue(group + "_dp_status");
}

std::string countOf(int reached, int most) { return fmt::format("{}/{}", reached, most); }

}  // namespace

DominationPanel::DominationPanel() : UIElementGpu("MAP_UI") {
  name = "panel";
  const BasePlayer& player = *Global::basePlayer;
  for (const Tab tab : {Tab::personal, Tab::faction, Tab::alliance})
    button(fmt::format("b{}", int(tab)), [this, tab] {
      tab_ = tab;
      showTab();
    });
  button("infobtn", [] { UITutorial::get().show("daily_dp", true, true); });
  for (const char* part : {"a1", "a2", "a3", "personalicon", "faction1icon", "faction2icon", "allianceicon",
                           "word1", "word2", "word3"})
    ui->part(part)->touchable = false;
  for (const char* part : {"b3", "allianceicon", "word3"}) setVisible(part, player.isInAlliance());
  setVisible("faction1icon", player.getFactionId() == 1);
  setVisible("faction2icon", player.getFactionId() != 1);

  Global::dispatcher->addEventListener(scope_, PlayerUpdateEvent::DP_UPDATE, [this] { showLevel(); });
  Global::dispatcher->addEventListener(scope_, PlayerUpdateEvent::DAILY_DP_UPDATE, [this] { showTab(); });
  Global::server->addExtensionListener(scope_, "onDpStatuses", [this](const Value&) { showTab(); });
  Global::engine->clock.every(scope_, 1s, [this] { showTimeLeft(); });
  showLevel();
  showTab();
  Global::requests->getDpStatuses();
}

float DominationPanel::standOn(Point screen) {
  const Rect area = ui->part("ground")->boundsIn(this);
  moveTo((screen.x - area.width) / 2, screen.y - area.height);
  const DisplayObjectPtr edge = ui->image("edge");
  edge->x = -x;
  edge->setWidth(screen.x);
  return y;
}

void DominationPanel::showLevel() {
  const BasePlayer& player = *Global::basePlayer;
  const int reached = player.getDP() - player.getLastDPBarrier(),
            span = player.getDPBarrier() - player.getLastDPBarrier();
  setText("dpbar/level", std::to_string(player.getDPLevel()));
  setText("dpbar/amount", span > 0 ? countOf(reached, span) : Global::_ln("maximum_short.text"));
  fillBar(*ui->clip("dpbar/bar"), reached, span);
}

void DominationPanel::showTab() {
  for (const Tab tab : {Tab::personal, Tab::faction, Tab::alliance})
    setVisible(fmt::format("a{}", int(tab)), tab == tab_);
  for (const char* view : {"personal", "faction_in", "faction_out"}) setVisible(view, false);
  if (tab_ == Tab::personal)
    showPersonalDp();
  else
    showSharedGoal(tab_ == Tab::faction ? "faction" : "alliance");
  view_->visible = true;
  showTimeLeft();
}

void DominationPanel::showPersonalDp() {
  const Value& status = dominationStatus("personal");
  const int today = status["daily_dp"].number(), most = status["max_bar"].number();
  view_ = ui->clip("personal");
  endTime_ = status["daily_endtime"].real();
  std::optional<int> next;
  status["rewards"].each([&](const Value& step) {
    const int barrier = step["barrier"].number();
    if (barrier >= today && (!next || barrier < *next)) next = barrier;
    const auto tile = view_->child<ClipSprite>(Name(fmt::format("price{}", step["id"].number())));
    if (!tile) return;
    tile->part("enabled")->visible = barrier <= today;
    tile->text("barrier")->setText(std::to_string(barrier));
    tile->text("amount")->setText(step["amount"].number() > 1 ? countText(step["amount"].real()) : "");
    const auto icon = tile->clip("icon");
    const Value& item = step["reward_item_type_id"];
    if (std::exchange(icon->data, item) != item) showItem(*icon, item.number(), kStepPicture);
  });
  view_->part("nextreward")->visible = next.has_value();
  view_->text("nextreward/nextreward")->setText(countOf(today, next.value_or(0)));
  view_->text("todaystatus")
      ->setText(Global::_ln("levelmap.daily_dp_status.text") + " " + countOf(today, most));
  fillBar(*view_->clip("bar"), today, std::max(most, 1));
}

void DominationPanel::showSharedGoal(const std::string& group) {
  const Value &status = dominationStatus(group), &personal = dominationStatus("personal");
  const int share = personal[group + "_qualification_dp"].number(),
            needed = personal[group + "_qualification_max"].number();
  const int gathered = status[group + "_dp"].number(), goal = status["max_bar"].number();
  const bool qualified = share >= needed, complete = goal > 0 && gathered >= goal;
  const auto words = [&](std::string_view key) {
    return Global::_ln(fmt::format("levelmap.{}_{}.text", group, key));
  };
  view_ = ui->clip(qualified ? "faction_in" : "faction_out");
  endTime_ = status[group + "_endtime"].real();

  view_->text("title")->setText(words(qualified ? "qualified_title" : "qualification_title"));
  view_->text("subtitle")->setText(words(qualified ? "qualified_subtitle" : "qualification_subtitle"));
  view_->text("timeleftlabel")->setText(words("timeleft"));
  view_->text("rewardlabel")->setText(words("reward"));
  view_->text("amount")->setText(status["rewards"].at(0)["amount"].text());
  view_->text("todaystatus")->setText(words("dp_status") + " " + countOf(gathered, goal));
  view_->text("dpstatus")->setText(words("goal_complete"));
  for (const char* part : {"todaystatus", "bar", "bg"}) view_->part(part)->visible = !complete;
  view_->part("dpstatus")->visible = complete;
  fillBar(*view_->clip("bar"), gathered, std::max(goal, 1));
  if (qualified) return;
  view_->text("rewardunlock/rewardlabel")->setText(words("qualification_unlock"));
  view_->text("rewardunlock/rewardstatus")->setText(countOf(share, needed));
  fillBar(*view_->clip("rewardunlock/bar"), share, needed);
}

void DominationPanel::showTimeLeft() {
  view_->text("timeleft")->setText(Utils::timeToCountDown(endTime_ - Global::server->getServerTime()));
}

}  // namespace quennary
