#pragma once

#include "game/station/frame/basic_station_screen.h"
#include "game/station/hangar/widgets/upgrade_status.h"

namespace quennary {

class ShipCard;

/// What the upgrade screens of items, weapons and ships share: a header, the level and the card on the left,
/// and on the right either what the next level brings, with the button that leads to its parts, or the
/// upgrade that is running. When that has finished, the one fades into the other.
class UpgradeScreen : public BasicStationScreen {
 protected:
  static constexpr float kPaneWidth = 560;

  struct Subject {
    int itemTypeId = 0;  ///< whose level counts
    std::string title, description, name;
    const char *buttonKey = "", *maximumKey = "";
    std::shared_ptr<ShipCard> card;  ///< may be missing
  };
  /// For the end of a derived constructor.
  void build(Subject subject);

  /// The stars or the number above the card.
  virtual DisplayObjectPtr createLevel(const UpgradeStatus& status) = 0;
  virtual DisplayObjectPtr createRegularLayout(const UpgradeStatus& status) = 0;
  /// Writes the arguments of the parts screen.
  virtual void prepareParts() = 0;

  Scope scope_;

 private:
  UpgradeStatus getDataUpdate() const;
  std::shared_ptr<LayoutGroup> createInfoContainer(const UpgradeStatus& status);
  void switchLayouts();

  Subject subject_;
  int shownLevel_ = 0;
  bool running_ = false;
  std::shared_ptr<LayoutGroup> level_, pane_, info_;
  Scope switching_;
};

}  // namespace quennary
