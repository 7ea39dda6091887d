#pragma once

#include <string>

#include "controls/layout_group.h"

namespace quennary {

class StationData;
class UpgradeBlueprint;
struct ItemType;

/// What a step improves, as "Damage bonus". The second property is that of mining bots.
std::string upgradeLabel(const UpgradeBlueprint& step, bool second = false);
/// A value of that property with its unit.
std::string upgradeValue(const UpgradeBlueprint& step, int value);

/// One value of a weapon or ship: a framed label and value, with a head above them if it has one. Texts are
/// translated already.
class UpgradeInfoCell : public LayoutGroup {
 public:
  /// The present level in white, a next level in green, the maximum in red.
  enum Status { STATUS_NORMAL, STATUS_UPGRADE_AVAILABLE, STATUS_UPGRADE_LOCKED };
  static constexpr float kWidth = 278;

  UpgradeInfoCell(std::string_view head, std::string_view label, std::string_view value,
                  Status status = STATUS_NORMAL);
};

/// A line of two cells for one value, now and at the next level; without a next value that is the maximum.
std::shared_ptr<LayoutGroup> comparedValues(bool withHeads, std::string_view labelKey, const std::string& now,
                                            const std::optional<std::string>& next);

/// What an item gives at its present or its next level, as one or two pairs of label and value.
class ItemUpgradeCell : public LayoutGroup {
 public:
  struct Data {
    bool isNext = false;
    bool isLast = false;  ///< there is no next level, which takes the place of the first value
    bool isSingle = true;
    std::string firstLabel, firstValue, secondLabel, secondValue;
  };
  explicit ItemUpgradeCell(const Data& data);
};

/// Every ship but the starter stands for its class.
bool standsForClass(const ItemType& type);
/// What is upgraded, in the player's language: the class or the item.
std::string upgradedName(const ItemType& type, const StationData& model);
bool isMiningBot(const ItemType& type);
/// Storages and mining bots have none: their level stands in a levelBox().
bool hasStars(const ItemType& type);
std::shared_ptr<LayoutGroup> levelBox(int level);

}  // namespace quennary
