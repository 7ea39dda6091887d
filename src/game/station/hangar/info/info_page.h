#pragma once

#include "base/signal.h"
#include "controls/layout_group.h"

namespace quennary {

class Button;
class ShipCard;
class ShipStars;
class StationData;
class TextField;
class UpgradeShipWearponItemUI;
struct ItemType;

/// A panel of an info page: a heading, and a body below it that is laid out by the caller.
class InfoSection : public LayoutGroup {
 public:
  static constexpr float kPadding = 12, kHeadingHeight = 48;

  InfoSection(std::string_view heading, Point size, LayoutPtr layout);

  void setHeading(std::string_view text);
  /// The heading of the stats, with the player's level of what is shown.
  void setLevelHeading(int level);

  const float bodyWidth;
  const std::shared_ptr<LayoutGroup> body;

 private:
  std::shared_ptr<TextField> heading_;
};

/// A section of tiles, four in each row, with the small buttons "earlier" and "later" that its owner pages
/// them by.
class InfoTiles : public InfoSection {
 public:
  InfoTiles(std::string_view heading, Point size, int rows);

  /// As many item types as there are tiles, from `first` on. The other tiles fade out.
  void show(const std::vector<int>& itemTypeIds, size_t first = 0);
  void showArrows(bool earlier, bool later);

  Signal<int> triggered;  ///< with the tile's item type
  Signal<int> paged;      ///< -1 or 1

 private:
  std::vector<std::shared_ptr<UpgradeShipWearponItemUI>> tiles_;
  std::shared_ptr<Button> earlier_, later_;
  Scope fading_, scope_;
};

/// What the info pages of ships, weapons and items have in common: stars, card and description at the left,
/// and at the right the name over a column for the sections of the page.
class InfoPage : public LayoutGroup {
 public:
  static constexpr float kHeight = 536, kSectionsHeight = 462, kSectionGap = 6;

  InfoPage(float width, bool isShip, bool upgradable);

  /// Shows its name, description and picture; `kind` is the line under the name.
  void setItem(const ItemType& type, std::string_view kind);

  const float sectionWidth;
  std::shared_ptr<ShipStars> stars;
  std::shared_ptr<ShipCard> card;
  std::shared_ptr<LayoutGroup> sections;
  Signal<> upgradeTriggered;

 private:
  std::shared_ptr<TextField> title_, kind_, description_;
  Scope scope_;
};

/// The text of a key that not every item type has; else empty.
std::string optionalText(const std::string& key);
/// Explains the green part of the bars.
DisplayObjectPtr highestLevelLegend();
/// Whether "back" leads through an upgrade screen; the pages of weapons and items then don't lead to another.
bool cameFromUpgrade(const StationData& model);

}  // namespace quennary
