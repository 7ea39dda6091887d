#pragma once

#include <string>
#include <vector>

namespace quennary {

class BasePlayer;
class StationData;

/// How far an item type has been upgraded and what can be done about it now; a ship counts by its tactical
/// class. It is a snapshot: make a new one for fresh values. An unknown item type has no levels and no stars.
struct UpgradeStatus {
  /// Three grades for levels that were reached; blue while an upgrade runs, green when one can start.
  enum Star { STAR_BRONZE, STAR_SILVER, STAR_GOLD, STAR_BLUE, STAR_GREEN };

  UpgradeStatus() = default;
  UpgradeStatus(int itemType, const BasePlayer& player, const StationData& model);

  int itemTypeId = 0;
  int currentLevel = 0, maxLevel = 0;
  int starsOnLevel = 3;       ///< in one row; ships have five
  int itemSize = 0;           ///< 1 to 3 for what is made for one size of ships, which sets its stars' grade
  bool isUpgradable = false;  ///< there is a next level, and its parts are in stock
  bool hasActiveProcess = false;

  /// One star for each level reached, and at most one blue or green star.
  std::vector<Star> starsArray() const;
  /// What is drawn, from left to right. Once the row is full, each new tier takes its places from the left.
  std::vector<Star> row() const;

  static std::string getStarTexture(Star grade, bool big = false);

  // No caller in the game.
  bool hasContent() const { return !starsArray().empty(); }

 private:
  Star gradeOf(int level) const;
};

}  // namespace quennary
