#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/pvp/battle_log.h"
#include "game/social/pvp/quickmatch_create.h"
#include "game/social/pvp/quickmatch_search.h"
#include "game/social/pvp/start_countdown.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/roots/interface_rows.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

template <class Kind>
void showMatchWindow() {
  Global::gpuUI->get<Kind>().show();
}

void showLogSample(std::string_view reason) {
  PVPFightLogData log;
  log.yourTeam = {
      {"Tolan", "4", "36", "4"}, {Global::basePlayer->getName(), "3", "33", "4"}, {"Sable", "2", "30", "4"}};
  log.enemyTeam = {{"Castor", "3", "11", "0"}, {"Indra", "1", "5", "0"}, {"Keto", "0", "2", "0"}};
  Global::gpuUI->get<UIPVPBattleLog>().show(reason, log);
}

}  // namespace

void installPvp(Features& features) {
  features.add(dialog<UIPVPQuickmatchSearch>());
  features.add(dialog<UIPVPBattleLog>());
  features.add(Sample{"pvp.create", showMatchWindow<UIPVPQuickmatchCreate2>});
  features.add(Sample{"pvp.custom", showMatchWindow<UIPVPQuickmatchCreate>});
  features.add(Sample{"pvp.search", showMatchWindow<UIPVPQuickmatchSearch>});
  features.add(Sample{"pvp.stopped", showMatchWindow<UIPVPQuickmatchSearchStop>});
  features.add(Sample{"pvp.found", [] { Global::gpuUI->get<UIPVPQuickmatchFounded>().show(3, ""); }});
  features.add(Sample{"pvp.countdown", [] { PopupManager::open<PVPCountDownStartPopup>(10); }});
  features.add(Sample{"pvp.victory", [] { showLogSample(UIPVPBattleLog::PVP_BATLE_VICTORY); }});
  features.add(Sample{"pvp.defeat", [] { showLogSample(UIPVPBattleLog::PVP_BATLE_FAIL); }});
  features.add(Sample{"pvp.walkover", [] { showLogSample(UIPVPBattleLog::PVP_BATLE_WHIP_OUT); }});
}

}  // namespace quennary
