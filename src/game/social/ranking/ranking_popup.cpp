#include "game/social/ranking/ranking_popup.h"

#include <fmt/format.h>

#include "controls/theme.h"
#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/services/analytics/simplest_tracker.h"
#include "game/social/ranking/ranking_list.h"
#include "game/windows/toolkit/art.h"

namespace quennary {
namespace {

using EntryKind = RankingEntry::Kind;

constexpr Duration kSettleTime = 500ms;
constexpr const char* kRegularPeriods[] = {"day", "week", "month", "alltime", "alliance_week"};
constexpr size_t kAllianceTab = 4;
constexpr const char* kLeagueModes[] = {"starter", "assault", "battle", "capital"};
constexpr const char* kTeamSizes[] = {"1x1", "3x3", "5x5"};
constexpr const char* kLeaguePeriods[] = {"lp_day", "lp_week", "lp_month", "lp_total"};
constexpr const char* kLeaguePeriodValues[] = {"lpDay", "lpWeek", "lpMonth", "lpTotal"};
constexpr void (SFSExtensionSender::*kRegularRequests[])() = {
    &SFSExtensionSender::getDailyRanking, &SFSExtensionSender::getWeekRanking,
    &SFSExtensionSender::getMonthRanking, &SFSExtensionSender::getGlobalRanking,
    &SFSExtensionSender::getAllianceWeekRanking};

}  // namespace

RankingPVPPopup::RankingPVPPopup(bool isPVP) : isPVP_(isPVP) {
  options.name = "ranking";
  loadPopupAssets("rankingpvppopup");
}

void RankingPVPPopup::addToggles(const char* scriptName, std::string_view keyStem,
                                 std::span<const char* const> values) {
  std::vector<std::string> labels;
  for (const char* value : values) labels.push_back(Global::_ln(fmt::format("{}.{}", keyStem, value)));
  const auto bar = toggles_.emplace_back(container->add(theme::tabs(labels, accentColor())));
  bar->name = Name(scriptName);
  for (size_t i = 0; i < values.size(); ++i) bar->tab(i)->name = Name(values[i]);
  bar->setStretched(true);
  bar->setSize(RankingList::kWidth, isPVP_ ? 46 : 58);
  bar->onChanged(whileOpen_, [this] {
    settling_.reset();
    Global::engine->clock.after(settling_, kSettleTime, [this] {
      if (isOpen()) checkTogglesState();
    });
  });
}

void RankingPVPPopup::createTopMenu() {
  if (!isPVP_) return addToggles("periods", "rankinglist.menu", kRegularPeriods);
  addToggles("leagues", "rankinglist_pvp.toggletitle", kLeagueModes);
  addToggles("sizes", "rankinglist_pvp.toggletitle", kTeamSizes);
  addToggles("periods", "rankinglist_pvp.toggletitle", kLeaguePeriods);
  const auto badge = toggles_.front()->tab(0)->add(widgetImage("ranking_popup_unicorn_vovirevura"));
  badge->y = -badge->localBounds().height / 3;
  badge->touchable = false;
}

void RankingPVPPopup::createContent() {
  rankingList_ = container->add(make<RankingList>(isPVP_, isPVP_ ? 324 : 400));
  footerLabel_ =
      container->add(theme::label("", theme::text(21, theme::kText, Align::centre), RankingList::kWidth));
  footerDescription_ =
      container->add(theme::label("", theme::text(18, theme::kQuiet, Align::centre), RankingList::kWidth));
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

bool RankingPVPPopup::showsAlliances() const { return !isPVP_ && toggles_[0]->selected() == kAllianceTab; }

void RankingPVPPopup::checkTogglesState() {
  if (isPVP_)
    Global::requests->getLeaguesRanking(kLeagueModes[toggles_[0]->selected()],
                                        kTeamSizes[toggles_[1]->selected()],
                                        kLeaguePeriodValues[toggles_[2]->selected()]);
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
