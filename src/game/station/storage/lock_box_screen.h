#pragma once

#include "game/station/frame/basic_station_screen.h"
#include "game/station/frame/station_data.h"

namespace quennary {

class Button;
class CenterPanel;
class KeyoverlayPanel;
struct MissingKey;

/// One kind of lock box at a time, beginning with that of `shopData`: what it needs and what may be in it.
/// Here the player buys keys, opens a box and collects what the server has drawn. The arrows lead to the
/// other kinds of its sub-category.
class LockBoxOverViewUI : public BasicStationScreen {
 public:
  LockBoxOverViewUI();

 private:
  const ItemType& shownBox() const { return *itemList_[indexItem_].itemType; }
  void setData();
  void turn(int direction);
  void onBuyButton();
  void askForBox();
  void askForKeys(const std::vector<MissingKey>& keys);
  void onAllKeysBuy(const std::vector<MissingKey>& keys);
  void onBuySingleKey(int itemTypeId);
  void beginOpening();
  void onBoxUnlocked(const Value& reply);
  void endOpening();

  std::vector<InventoryItem> itemList_;
  size_t indexItem_ = 0;
  std::shared_ptr<LayoutGroup> block_, overview_;
  std::shared_ptr<KeyoverlayPanel> keys_;
  std::shared_ptr<CenterPanel> center_;  // while a box is being opened
  std::shared_ptr<Button> previous_, next_;
  bool buyingKeys_ = false;  // until the box opens by itself
  Scope overviewScope_, singleKey_, balancesFrozen_, opening_, scope_;
};

}  // namespace quennary
