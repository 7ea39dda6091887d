#include "game/core/features.h"
#include "game/social/ranking/ranking_list.h"
#include "game/social/ranking/ranking_popup.h"
#include "game/windows/popups/popup_manager.h"

namespace quennary {
namespace {

void openRanking(bool isPVP) {
  if (!PopupManager::getPopupByClass<RankingPVPPopup>()) PopupManager::open<RankingPVPPopup>(isPVP);
}

Value describedRanking() {
  const auto popup = PopupManager::getPopupByClass<RankingPVPPopup>();
  return popup && popup->table() ? popup->table()->described() : Value();
}

}  // namespace

void installRanking(Features& features) {
  features.add(
      PopupRow{PopupsEnum::RANKINIG_PVP, [](const Value& view) { openRanking(view.view() == "leagues"); }});
  features.add(ConsoleValue{"ranking", describedRanking});
  features.add(Sample{"ranking.pilots", [] { openRanking(false); }});
  features.add(Sample{"ranking.leagues", [] { openRanking(true); }});
}

}  // namespace quennary
