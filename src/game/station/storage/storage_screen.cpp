/*
 * Shows what the player holds, sorted by main tabs and, for boxes and inventory, by sub-tabs.
 * onTabEvent rebuilds the strip below the main tabs, either a fill bar with an upgrade button or
 * the sub-tabs, and ends in fillList, which puts the result of entriesOf into entries_, the model
 * behind the list and the empty note. followStock keeps the fill bar and the entries in step with
 * the stock. A click on a slot stores the tabs in screenOptions, and the constructor takes them
 * back on the next visit.
 */
#include "game/station/storage/storage_screen.h"

#include <span>

#include "controls/tab_bar.h"
#include "controls/theme.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/mastery.h"
#include "game/station/frame/widgets/heading.h"
#include "game/station/frame/widgets/paged_list.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/frame/widgets/storage_fill_bar.h"
#include "game/station/hangar/widgets/ship_card.h"
#include "game/station/storage/storage_slot_render.h"
#include "game/windows/ui_element.h"
#include "rules/items.h"

namespace quennary {
namespace {

// The first two must keep the order of kStorageOfTab, which is read with the same index; the
// position is also what StorageTabs remembers.
constexpr std::string_view kMainTabs[] = {"asteroid", "materials", "lockbox", "inventory"};

struct SubTab {
  std::string_view under, id, icon;
};
constexpr SubTab kSubTabs[] = {
    {"lockbox", "lockbox", "subIcon_locboxicon"},     {"lockbox", "giftbox", "subIcon_giftboxicon"},
    {"inventory", "weapons", "subIcon_weapon"},       {"inventory", "robots", "subIcon_robot"},
    {"inventory", "generators", "subIcon_generator"}, {"inventory", "ammo", "subIcon_ammo"},
    {"inventory", "booster", "subIcon_booster"},      {"inventory", "other", "subIcon_other"},
};

/// The categories of items that a tab lists, in this order.
struct ListedCategory {
  std::string_view tab, main, sub1 = {}, sub2 = {};
};
// A tab with several rows shows them one after the other, so ammo comes before the repair items.
// Robots have no row because entriesOf counts them singly.
constexpr ListedCategory kListed[] = {
    {"asteroid", "material", "raw"},
    {"materials", "material", "refined"},
    {"lockbox", "lockbox", "lockbox"},
    {"giftbox", "lockbox", "giftbox"},
    {"weapons", "weapon"},
    {"weapons", "special", "nuclear"},
    {"generators", "special", "generator"},
    {"ammo", "ammo"},
    {"ammo", "special", "assault", "repair"},
    {"ammo", "special", "battle", "repair"},
    {"ammo", "special", "capital", "repair"},
    {"booster", "special", "booster"},
    {"other", "part"},
};

/// The storage whose fill a tab shows.
struct MaterialStorage {
  std::string_view type, upgradeType;
  int itemTypeId;
};
constexpr MaterialStorage kStorageOfTab[] = {
    {StorageChange::kAsteroids, "STORAGE_ASTEROID", item::kRawStorage},
    {StorageChange::kMaterials, "STORAGE_REFINED_MATERIAL", item::kRefinedStorage}};

// The tabs begin below the balances, which are taller on touch screens.
constexpr float kRowGap = 30, kTabsTop = BasicStationScreen::kTop + 6, kTabsRoom = 144;

std::shared_ptr<TabBar> makeStorageTabs(std::span<const std::string_view> ids, size_t selected) {
  std::vector<std::string> labels;
  for (const std::string_view id : ids) labels.push_back(Global::_ln(std::string(id) + ".name"));
  const auto tabs = theme::tabs(labels, accentColor());
  for (size_t i = 0; i < ids.size(); ++i) tabs->tab(i)->name = std::string(ids[i]).c_str();
  // Selected before a caller connects its handler, so each caller fills its content itself.
  tabs->select(selected);
  return tabs;
}

bool holdsItem(const auto& list, const InventoryItem& item) {
  // Compares only the id, so a changed amount still counts as the same item.
  return std::ranges::any_of(list, [&](const InventoryItem& one) { return one.id == item.id; });
}

}  // namespace

StorageScreenUI::StorageScreenUI() {
  // Taken and cleared at once, so that remembered tabs serve one visit only.
  const StorageTabs storageData = std::exchange(screenOptions.of<StorageTabs>(), {});
  addHeading(*this, "inventory.title", "inventory.desc");
  tabs_ = add(makeStorageTabs(kMainTabs, storageData.selectedTab), {.top = kTabsTop, .across = 0});
  tabs_->name = "tabs";
  tabs_->setStretched(true);
  tabs_->setSize(860, 56);
  tabs_->onChanged(scope_, [this] { onTabEvent(0); });
  belowTabs_ = add(make<LayoutGroup>(row(12, {}, Vertical::middle, Align::centre)),
                   {.left = 0, .top = kTabsTop + 62, .right = 0});
  belowTabs_->setSize(0, StorageFillBar::kSize.y);
  // Has to precede onTabEvent, whose fillList uses pages_ and emptyNote_.
  addList();
  onTabEvent(storageData.selectedSubTab);
  follow(scope_, [this] { followStock(); });
}

void StorageScreenUI::addList() {
  const auto list = make<List<InventoryItem>>(ListLines{.across = true, .gap = kRowGap, .stretched = false});
  list->addRows("item", [this] {
    const auto slot = make<StorageSlotRender>(stationData);
    slot->infoTrigger.connect(scope_, [this](const ItemType& type) { onSlotTriggerd(type); });
    return slot;
  });
  list->setItems(entries_);
  pages_ = add(make<PagedList>(list, StorageSlotRender::kSize.x + kRowGap),
               {.left = 0, .top = kTop + kTabsRoom, .right = 0, .bottom = 20});
  pages_->setSingleSteps();
  emptyNote_ = add(make<LayoutGroup>(column(14, {}, Align::centre)), {.across = 0, .down = kTop});
  emptyNote_->name = "nothing";
}

void StorageScreenUI::onTabEvent(size_t subTab) {
  // Ends the handlers of the old strip and a pending dropSoldOut. The null pointers below tell
  // followStock that there is no fill bar and onSlotTriggerd that there are no sub-tabs.
  tabScope_.reset();
  belowTabs_->clear();
  subTabs_ = nullptr;
  fill_ = nullptr;
  // Tabs 0 and 1 have a storage; 2 and 3 lie past the table's size of 2 and get sub-tabs.
  if (tabs_->selected() >= std::size(kStorageOfTab)) return addSubTabs(subTab);
  addCapacity();
  fillList(kMainTabs[tabs_->selected()]);
}

void StorageScreenUI::addSubTabs(size_t selected) {
  std::vector<std::string_view> ids, icons;
  for (const SubTab& tab : kSubTabs) {
    if (tab.under != kMainTabs[tabs_->selected()]) continue;
    ids.push_back(tab.id);
    icons.push_back(tab.icon);
  }
  subTabs_ = belowTabs_->add(makeStorageTabs(ids, selected));
  subTabs_->name = "subtabs";
  subTabs_->setSize(0, 56);
  for (size_t i = 0; i < ids.size(); ++i) {
    subTabs_->tab(i)->setIcon(stationImage(icons[i]), 6);
    subTabs_->tab(i)->setPadding({10, 0, 12, 0});
  }
  // ids is copied because it ends with this method, and it turns the tab's index back into a
  // category.
  subTabs_->onChanged(tabScope_, [this, ids] { fillList(ids[subTabs_->selected()]); });
  fillList(ids[selected]);
}

void StorageScreenUI::addCapacity() {
  const MaterialStorage& storage = kStorageOfTab[tabs_->selected()];
  fill_ = belowTabs_->add(make<StorageFillBar>(false));
  fill_->name = "capacity";
  fill_->show(stationData.getStorage(storage.type));
  fill_->setTitle(Global::_ln(std::string(storage.type) + ".text"));
  const int level = Global::getMasteryLevelingStatus()->getItemLevel(storage.itemTypeId);
  const auto badge = belowTabs_->add(make<LayoutGroup>(row(8, {14, 0, 14, 0}, Vertical::middle)));
  badge->setSize(0, 40);
  badge->setBackground(stretchableImage("upgrade_lvlbg"));
  badge->add(theme::label(Global::_ln("level.text"), theme::text(20, theme::kText)));
  badge->add(theme::label(std::to_string(level), theme::heading(24)));
  // The reference may outlive this call, since it points into the constexpr table at namespace
  // scope.
  belowTabs_->add(makeUpgradeButton())->onTriggered(tabScope_, [this, &storage] {
    screenOptions.transitionData = {.type = std::string(storage.upgradeType),
                                    .itemTypeId = storage.itemTypeId};
    goTo(ScreenId::ITEM_UPGRADE);
  });
}

std::vector<InventoryItem> StorageScreenUI::entriesOf(std::string_view category) const {
  const InventoryController& inventory = stationData.getInventory();
  std::vector<InventoryItem> entries;
  for (const ListedCategory& listed : kListed)
    if (listed.tab == category)
      std::ranges::copy(inventory.getItems(listed.main, listed.sub1, listed.sub2),
                        std::back_inserter(entries));
  if (category != "robots") return entries;
  // Robots are held singly and are merged here by type: three robots of two types become two
  // entries with amounts 2 and 1. One whose type is unknown is left out.
  for (const Robot& robot : inventory.getRobots(true)) {
    const ItemType* const type = inventory.getItemType(robot.getItemTypeId());
    if (!type) continue;
    const auto known = std::ranges::find(entries, type->id, &InventoryItem::id);
    if (known != entries.end())
      ++known->amount;
    else
      entries.emplace_back(-1, 1, *type);
  }
  return entries;
}

void StorageScreenUI::fillList(std::string_view category) {
  // Remembered for followStock and dropSoldOut, which must compare with the same category.
  selectedCategory_ = category;
  entries_->set(entriesOf(category));
  pages_->showPage(0);
  showEmptyNote();
}

void StorageScreenUI::showEmptyNote() {
  emptyNoteScope_.reset();
  emptyNote_->clear();
  if (!entries_->empty()) return;
  // Only the two kinds of box have a note of their own; weapons, for instance, uses
  // no_items_in_inventory.
  const bool boxes = selectedCategory_ == "lockbox" || selectedCategory_ == "giftbox";
  const std::string stem = "no_" + std::string(boxes ? selectedCategory_ : "items") + "_in_inventory";
  emptyNote_->add(theme::label(Global::_ln(stem + ".text"), theme::heading(32)));
  emptyNote_->add(
      theme::label(Global::_ln(stem + ".desc"), theme::text(22, theme::kQuiet, Align::centre), 640));
  if (selectedCategory_ != "lockbox") return;
  emptyNote_->add(stationButton("shop", "showlockboxes_button.text", theme::Role::main, 300))
      ->onTriggered(emptyNoteScope_, [this] {
        screenOptions.shopData = {.selectedShopCategory = "lockbox"};
        goTo(ScreenId::SHOP_LIST);
      });
}

void StorageScreenUI::onSlotTriggerd(const ItemType& type) {
  screenOptions.of<StorageTabs>() = {tabs_->selected(), subTabs_ ? subTabs_->selected() : 0};
  // Emptied so that no earlier category or type reaches the next screen; the lock-box branch then
  // sets the one field which that screen reads.
  screenOptions.shopData = {};
  if (type.mainCategory == "lockbox") {
    screenOptions.shopData.itemTypeId = type.id;
    goTo(ScreenId::LOCK_BOX);
  } else if (type.mainCategory == "weapon") {
    screenOptions.transitionData = {.weaponItemTypeId = type.id};
    goTo(ScreenId::WEAPON_INFO);
  } else {
    screenOptions.transitionData = {.itemTypeId = type.id};
    goTo(ScreenId::ITEM_INFO);
  }
}

void StorageScreenUI::followStock() {
  if (fill_) fill_->show(stationData.getStorage(kStorageOfTab[tabs_->selected()].type));
  const std::vector<InventoryItem> held = entriesOf(selectedCategory_);
  // A new item replaces the list at once, even if another has gone: with A and B listed and A and
  // C held, B leaves straight away. With only A held, B stays for half a second. A changed amount
  // alone does not touch entries_.
  if (std::ranges::any_of(held, [this](const InventoryItem& item) { return !holdsItem(*entries_, item); })) {
    entries_->set(held);
    return showEmptyNote();
  }
  // What is sold out leaves when its row has counted down.
  if (entries_->size() > held.size()) Global::engine->motion.after(tabScope_, 0.5, [this] { dropSoldOut(); });
}

void StorageScreenUI::dropSoldOut() {
  // Counted again, because the stock may have changed during the delay; an item that came back
  // stays.
  const std::vector<InventoryItem> held = entriesOf(selectedCategory_);
  entries_->removeIf([&](const InventoryItem& item) { return !holdsItem(held, item); });
  showEmptyNote();
}

}  // namespace quennary
