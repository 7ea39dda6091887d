#pragma once

#include "game/station/frame/basic_station_screen.h"

namespace quennary {

class PagedList;
struct ItemType;

/// The info pages of all items of one family, side by side in a list that goes round: what each does at the
/// player's level, and how far it can be upgraded. It opens at `transitionData.itemTypeId`.
class ItemOverviewScreenUI : public BasicStationScreen {
 public:
  ItemOverviewScreenUI();

 private:
  DisplayObjectPtr makePage(const ItemType& type);

  std::shared_ptr<PagedList> list_;
  Scope scope_;
};

}  // namespace quennary
