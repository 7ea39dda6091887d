#pragma once

#include "game/player/blueprints.h"
#include "game/station/frame/basic_station_screen.h"

namespace quennary {

class Button;
class ShipStars;
class TextField;
struct Price;

/// The parts and the time that the next level of an item or a ship's class takes. Missing parts are bought
/// here, and the upgrade is started, after an extra slot has been bought if two are running. Then the screen
/// goes back to the one that shows the upgrade.
class UpgradePartsScreenUI : public BasicStationScreen {
 public:
  UpgradePartsScreenUI();

 private:
  void addHeader();
  DisplayObjectPtr createLevel(int level);
  void addStart(LayoutGroup& content);
  void showParts();
  DisplayObjectPtr createPart(int place);
  void buyPart(int place);
  void start();
  void buySlot(const Price& price);
  void upgrade();

  const ItemType& itemType_;
  const bool isShip_;
  UpgradeBlueprint next_;
  std::shared_ptr<LayoutGroup> parts_;
  std::shared_ptr<ShipStars> stars_;  // none for what shows its level as a number
  std::shared_ptr<Button> start_;
  std::shared_ptr<TextField> missing_;  // says where parts come from
  bool starting_ = false;
  Scope asking_;  // for an extra slot, as long as one is needed
  Scope scope_;
};

}  // namespace quennary
