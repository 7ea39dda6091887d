#pragma once

#include <string>
#include <vector>

#include "base/value.h"

namespace quennary {

/// One pilot's line of a match's log, as texts; what the server has left out is empty.
struct PVPFightLogDataItem {
  std::string name, kills, lp, timeBonus;
};

/// Both teams of a match that has ended, with their pilots in the server's order.
struct PVPFightLogData {
  explicit PVPFightLogData(const Value& news = {}) {
    read(news["yourTeam"], yourTeamName, yourTeam);
    read(news["enemyTeam"], enemyTeamName, enemyTeam);
  }

  std::string yourTeamName, enemyTeamName;
  std::vector<PVPFightLogDataItem> yourTeam, enemyTeam;

 private:
  static void read(const Value& teams, std::string& name, std::vector<PVPFightLogDataItem>& items) {
    for (const auto& [team, pilots] : teams.entries()) {
      name = team.view();
      items.clear();
      for (const auto& [nick, row] : pilots.entries())
        items.push_back(
            {std::string(nick.view()), row["kills"].text(), row["LP"].text(), row["timeBonus"].text()});
    }
  }
};

}  // namespace quennary
