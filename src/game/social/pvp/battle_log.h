#pragma once

#include "base/clock.h"
#include "game/social/pvp/fight_log.h"
#include "game/windows/ui_window.h"

namespace quennary {

/// How a match has ended, with a table for each team. It opens by itself: two seconds after the log has come,
/// or at once when all enemies have left. Its only button leaves the match: a pause or a lost line doesn't
/// take the result from the player.
class UIPVPBattleLog final : public UIWindow {
 public:
  static constexpr std::string_view PVP_BATLE_VICTORY = "pvp_match_victory_reason";
  static constexpr std::string_view PVP_BATLE_FAIL = "pvp_match_fail_reason";
  static constexpr std::string_view PVP_BATLE_DEAD = "pvp_match_dead_heat_reason";
  static constexpr std::string_view PVP_BATLE_WHIP_OUT = "pvp_match_whip_out_reason";
  static constexpr Duration SHOW_TIMEOUT = 2s;

  UIPVPBattleLog();
  /// Does nothing while it is open.
  void show(std::string_view reason, PVPFightLogData data);

 private:
  void onMatchEnded(const Value& news);
  void showSoon();
  void build() override;
  void closed() override;
  void fillTable(const std::string& table, const std::vector<PVPFightLogDataItem>& items);
  void exit();

  std::string reason_;
  PVPFightLogData data_;
  Scope delay_;
};

}  // namespace quennary
