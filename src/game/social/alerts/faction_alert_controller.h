#pragma once

#include <string>
#include <vector>

#include "base/scope.h"
#include "base/value.h"
#include "rules/alerts.h"

namespace quennary {

class BasePlayer;
class OutpostModel;

/// One sector of an alert, with the pilots of both factions who are in it.
struct AlertSector {
  std::string sector;
  int factionPlayer1 = 0, factionPlayer2 = 0;

  const std::string& getSector() const { return sector; }
  int getPlayerCount(int faction) const { return faction == 1 ? factionPlayer1 : factionPlayer2; }
};

/// The one faction alert that the player knows, and one more that waits behind it. It notices the start on
/// the server's clock; the end comes only from the server. A won alert stays until its reward is collected.
/// It raises FactionAlertEvent, and keeps Sector::hasAlert in step.
class FactionAlertController {
 public:
  explicit FactionAlertController(BasePlayer& player);
  static FactionAlertController& get();

  /// A new record waits while another alert is known. One with "winning_faction" is over already.
  void update(const Value& record, bool isNew = false);
  /// Drops the current alert and takes the one that waits.
  void next();
  void clear();
  /// Asks for fresh numbers of pilots.
  void refresh() const;

  bool hasAlert() const { return getStartTime() > 0; }
  /// From the announcement to the end time.
  bool hasActiveAlert() const;
  bool isRunning() const { return hasAlert() && started_; }
  bool isWon() const;

  int getType() const { return record_["type"].number(); }
  int getFleetFactionId() const { return record_["attacking_faction"].number(); }
  double getStartTime() const { return record_["start_time"].real(); }
  double getEndTime() const { return record_["end_time"].real(); }
  const std::vector<AlertSector>& getSectors() const { return sectors_; }
  int getWinningFaction() const { return winningFaction_; }
  int getCreditsReward() const { return record_["reward"]["credits"].number(); }
  int getSolarReward() const { return record_["reward"]["solar"].number(); }
  int getDpReward() const { return record_["reward"]["dp"].number(); }
  int getKeyReward() const { return record_["reward"]["key"].number(); }
  /// The kinds of the keys in the last reward.
  const std::vector<int>& getCollectedKeys() const { return keyRewards_; }

  // No caller in the game.
  bool isStarted() const { return started_; }

 private:
  void listen();
  void readSectors(const Value& entries);
  void markSectors() const;
  void tick();
  void onEnded(int winner);
  void onOutpostChanged(const OutpostModel& outpost) const;

  BasePlayer& player_;
  Value record_, nextAlert_;
  std::vector<AlertSector> sectors_;
  std::vector<int> keyRewards_;
  int winningFaction_ = 0;
  bool started_ = false;
  Scope ticker_, scope_;
};

}  // namespace quennary
