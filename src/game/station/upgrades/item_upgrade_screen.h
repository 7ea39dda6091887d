#pragma once

#include "game/station/upgrades/upgrade_screen.h"

namespace quennary {

class UpgradeBlueprint;
struct ItemType;

/// The upgrade of a storage, mining bot, repair kit, booster, bomb, generator or robot: what its level gives
/// and what the next would.
class UpgradeItemScreenUI : public UpgradeScreen {
 public:
  UpgradeItemScreenUI();

 protected:
  /// For a derived screen, which calls buildForItem() when it is ready.
  struct Unbuilt {};
  explicit UpgradeItemScreenUI(Unbuilt);
  void buildForItem(const std::string& titleKey);

  const ItemType& currentItem;
  int currentItemId;  ///< whose level counts: the plain repair kit's for the better one

 private:
  DisplayObjectPtr createLevel(const UpgradeStatus& status) override;
  DisplayObjectPtr createRegularLayout(const UpgradeStatus& status) override;
  void prepareParts() override { screenOptions.transitionData.itemTypeId = currentItemId; }

  std::string titleKey() const;
  std::shared_ptr<ShipCard> createCard();
  int getValue(const UpgradeBlueprint& step) const;
};

/// The upgrade of an energy weapon or a launcher: its damage, critical hits and the look of its shots.
class UpgradeWeaponScreenUI : public UpgradeItemScreenUI {
 public:
  UpgradeWeaponScreenUI();

 private:
  DisplayObjectPtr createRegularLayout(const UpgradeStatus& status) override;
  DisplayObjectPtr createEffectBox(int level) const;
};

}  // namespace quennary
