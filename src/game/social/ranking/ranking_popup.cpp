#include "game/social/ranking/ranking_popup.h"

#include <fmt/format.h>

#include "controls/theme.h"
#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/services/analytics/simplest_tracker.h"
#include "game/social/ranking/ranking_list.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/toolkit/art.h"
#include "rules/matches.h"

namespace quennary {
namespace {

using EntryKind = RankingEntry::Kind;

constexpr Duration kSettleTime = 500ms;
constexpr const char* kRegularPeriods[] = {"day", "week", "month", "alltime", "alliance_week"};
constexpr size_t kAllianceTab = 4;
constexpr const char* kLeaguePeriods[] = {"lp_day", "lp_week", "lp_month", "lp_total"};
constexpr void (SFSExtensionSender::*kRegularRequests[])() = {
    &SFSExtensionSender::getDailyRanking, &SFSExtensionSender::getWeekRanking,
    &SFSExtensionSender::getMonthRanking, &SFSExtensionSender::getGlobalRanking,
    &SFSExtensionSender::getAllianceWeekRanking};
constexpr float kUsualWidth = 860, kWideWidth = 1240, kSectionGap = 20;

bool hasLowScreen() {
  const Resizer& screen = *Global::resizer;
  return screen.getHeight() < 500 && screen.getWidth() > 1.7 * screen.getHeight();
}

}  // namespace

RankingPVPPopup::RankingPVPPopup(bool isPVP)
    : isPVP_(isPVP), wide_(hasLowScreen()), width_(wide_ ? kWideWidth : kUsualWidth) {
  options.name = "ranking";
  loadPopupAssets("rankingpvppopup");
}

std::shared_ptr<LayoutGroup> RankingPVPPopup::addSection() {
  return container->add(wide_ ? make<LayoutGroup>(row(kSectionGap, {}, Vertical::middle))
                              : make<LayoutGroup>(column(6, {}, Align::centre)));
}

void RankingPVPPopup::createLabel() {
  GameSettingsPopup::createLabel();
  if (!wide_) return;
  // Title, subtitle and close button share one line.
  container->setLayout(column(8, {}, Align::centre));
  closeButtonLayoutData() = {.top = 0, .right = 0};
  const auto head = addSection();
  head->setSize(width_, 56);
  for (const auto& label : {popupLabel, popupDescription}) {
    TextStyle style = label->style();
    style.align = Align::left;
    style.vertical = Vertical::middle;
    head->add(label)->setStyle(style);
    label->setSize(label == popupLabel ? 380 : 560, 56);
  }
}

void RankingPVPPopup::addToggles(const char* scriptName, std::string_view keyStem,
                                 std::span<const char* const> values) {
  std::vector<std::string> labels;
  for (const char* value : values) labels.push_back(Global::_ln(fmt::format("{}.{}", keyStem, value)));
  const auto bar = toggles_.emplace_back(togglesLayoutGroup_->add(theme::tabs(labels, accentColor())));
  bar->name = Name(scriptName);
  for (size_t i = 0; i < values.size(); ++i) bar->tab(i)->name = Name(values[i]);
  if (!wide_ || !isPVP_) {
    bar->setStretched(true);
    bar->setSize(width_, isPVP_ ? 50 : 62);
  }
  bar->onChanged(whileOpen_, [this] {
    settling_.reset();
    Global::engine->clock.after(settling_, kSettleTime, [this] {
      if (isOpen()) checkTogglesState();
    });
  });
}

void RankingPVPPopup::createTopMenu() {
  togglesLayoutGroup_ = addSection();
  if (!isPVP_) return addToggles("periods", "rankinglist.menu", kRegularPeriods);
  addToggles("leagues", "rankinglist_pvp.toggletitle", match_rules::kLeagues);
  addToggles("sizes", "rankinglist_pvp.toggletitle", match_rules::kTeamSizes);
  addToggles("periods", "rankinglist_pvp.toggletitle", kLeaguePeriods);
  toggles_.front()->tab(0)->setIcon(widgetImage("ranking_popup_unicorn_vovirevura"));
  if (wide_) shareWidth();
}

/// Of the three bars in one line, those with long words get more room.
void RankingPVPPopup::shareWidth() {
  float wanted = 0;
  for (const auto& bar : toggles_) wanted += layoutSize(*bar).x;
  const float room = width_ - kSectionGap * float(toggles_.size() - 1);
  for (const auto& bar : toggles_) {
    const float width = room * layoutSize(*bar).x / wanted;
    bar->setStretched(true);
    bar->setSize(width, 62);
  }
}

void RankingPVPPopup::createContent() {
  rankingList_ = container->add(make<RankingList>(isPVP_, width_, isPVP_ && !wide_ ? 314 : 402));
  const auto footer = addSection();
  const float width = wide_ ? (width_ - kSectionGap) / 2 : width_;
  footerLabel_ = footer->add(theme::label("", theme::text(21, theme::kText, Align::centre), width));
  footerDescription_ = footer->add(theme::label("", theme::text(20, theme::kQuiet, Align::centre), width));
}

void RankingPVPPopup::initContent() {
  const auto hear = [this](ServerMessage message, std::function<void(const Value&)> handler) {
    Global::server->addExtensionListener(whileOpen_, message, std::move(handler));
  };
  RankingList* const table = rankingList_.get();
  if (isPVP_) {
    if (Global::tracker) Global::tracker->sendScreenview("RANKINGLIST_PVP");
    hear("onSendLeagueRanking", [table](const Value& news) {
      if (news.has("ranking"))
        table->updateData(news["ranking"], EntryKind::player);
      else if (news.has("league_ranking"))
        table->updateData(news["league_ranking"], EntryKind::league);
    });
    hear("onSendOwnLeagueRanking",
         [table](const Value& news) { table->updatePlayerData(news["player"], EntryKind::league); });
  } else {
    for (const ServerMessage message : std::initializer_list<ServerMessage>{
             "onSendDailyRanking", "onSendWeekRanking", "onSendMonthRanking", "onSendGlobalRanking"})
      hear(message, [table](const Value& news) { table->updateData(news["ranking"], EntryKind::player); });
    hear("onAllianceRankingWeekly",
         [table](const Value& news) { table->updateData(news["ranking"], EntryKind::alliance); });
    hear("onSendOwnRanking",
         [table](const Value& news) { table->updatePlayerData(news["player"], EntryKind::player); });
    hear("onOwnAllianceRanking", [this, table](const Value& news) {
      if (showsAlliances()) table->updatePlayerData(news["alliance"], EntryKind::alliance);
    });
  }
  checkTogglesState();
}

void RankingPVPPopup::closed() {
  // Rows that came into view while it fades would ask for pictures that have been released.
  if (rankingList_) rankingList_->stopScrolling();
  GameSettingsPopup::closed();
}

bool RankingPVPPopup::showsAlliances() const { return !isPVP_ && toggles_[0]->selected() == kAllianceTab; }

void RankingPVPPopup::checkTogglesState() {
  if (isPVP_)
    Global::requests->getLeaguesRanking(match_rules::kLeagues[toggles_[0]->selected()],
                                        match_rules::kTeamSizes[toggles_[1]->selected()],
                                        match_rules::kPeriods[toggles_[2]->selected()]);
  else
    std::invoke(kRegularRequests[toggles_[0]->selected()], *Global::requests);
  setPageLabels();
}

void RankingPVPPopup::setPageLabels() {
  const std::string stem = isPVP_ ? "rankinglist_pvp" : "rankinglist";
  popupLabel->setText(Global::_ln(stem + ".title"));
  popupDescription->setText(Global::_ln(stem + ".subtitle"));
  const std::string page = showsAlliances() ? "rankinglist_alliance_weekly" : stem;
  footerLabel_->setText(Global::_ln(page + ".desc"));
  footerDescription_->setText(Global::_ln(page + (isPVP_ ? ".desc_full" : "2.desc")));
}

}  // namespace quennary
