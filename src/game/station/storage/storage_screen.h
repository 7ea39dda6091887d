#pragma once

#include "controls/list.h"
#include "game/station/frame/basic_station_screen.h"
#include "game/station/frame/station_data.h"

namespace quennary {

class PagedList;
class StorageFillBar;
class TabBar;
class TextField;

/// The tabs to which the storage returns from a lock box or an info page: `screenOptions.of<StorageTabs>()`.
struct StorageTabs {
  size_t selectedTab = 0, selectedSubTab = 0;
};

/// What the player holds in the station, under tabs: raw and refined material with the fill of their
/// storages, lock boxes, and everything else.
class StorageScreenUI : public BasicStationScreen {
 public:
  StorageScreenUI();

 private:
  void addList();
  void onTabEvent(size_t subTab);
  void addSubTabs(size_t selected);
  void addCapacity();
  std::vector<InventoryItem> entriesOf(std::string_view category) const;
  void fillList(std::string_view category);
  void showEmptyNote();
  void onSlotTriggerd(const ItemType& type);
  void followStock();
  void dropSoldOut();

  std::string_view selectedCategory_;
  std::shared_ptr<TabBar> tabs_, subTabs_;
  std::shared_ptr<LayoutGroup> belowTabs_, emptyNote_;
  std::shared_ptr<StorageFillBar> fill_;
  std::shared_ptr<PagedList> pages_;
  std::shared_ptr<Collection<InventoryItem>> entries_ = std::make_shared<Collection<InventoryItem>>();
  Scope tabScope_, emptyNoteScope_, scope_;
};

}  // namespace quennary
