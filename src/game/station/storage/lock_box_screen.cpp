/*
 * Runs the lock-box screen from looking at a box to collecting its reward. setData draws the
 * current state and is called again when something changes: while center_ is null it rebuilds the
 * panels for shownBox(), otherwise it hides them in favour of the opening. The unlock button leads
 * to onBuyButton, which asks for a missing box or missing keys or sends the request; bought keys
 * lead back to it after a pause. beginOpening and endOpening bracket the show, and opening_ owns
 * what may happen only between them.
 */
#include "game/station/storage/lock_box_screen.h"

#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/station/factory/products.h"
#include "game/station/frame/purchases.h"
#include "game/station/frame/station_controller.h"
#include "game/station/frame/station_hud.h"
#include "game/station/frame/station_ui.h"
#include "game/station/frame/widgets/heading.h"
#include "game/station/frame/widgets/scroll_list_wide_button.h"
#include "game/station/shop/buy_keys_dialog.h"
#include "game/station/storage/lock_box_panels.h"
#include "game/windows/pay/server_request.h"
#include "game/windows/popups/alert.h"

namespace quennary {

LockBoxOverViewUI::LockBoxOverViewUI() {
  const InventoryController& inventory = stationData.getInventory();
  const ItemType* const first = inventory.getItemType(screenOptions.shopData.itemTypeId);
  itemList_ = inventory.getInventoryFromItemTypes("lockbox", first ? first->sub1Category : "");
  // Without any kinds nothing is built or connected, so the other methods may rely on a non-empty
  // itemList_ and on shownBox().
  if (itemList_.empty()) return;
  const auto found = std::ranges::find(itemList_, screenOptions.shopData.itemTypeId, &InventoryItem::id);
  if (found != itemList_.end()) indexItem_ = size_t(found - itemList_.begin());

  addHeading(*this, shownBox().sub1Category == "giftbox" ? "giftbox.name" : "lockbox.name");
  block_ = add(make<LayoutGroup>(column(12)), {.across = 0, .down = kTop / 2 - 10});
  keys_ = block_->add(make<KeyoverlayPanel>());
  keys_->triggered.connect(scope_, [this](int key) { onBuySingleKey(key); });
  overview_ = block_->add(make<LayoutGroup>(row(10)));
  previous_ = add(make<ScrollListWideButton>(), {.left = 0, .down = kTop / 2});
  next_ = add(make<ScrollListWideButton>(true), {.right = 0, .down = kTop / 2});
  previous_->onTriggered(scope_, [this] { turn(-1); });
  next_->onTriggered(scope_, [this] { turn(1); });

  stationData.addEventListener(scope_, StationDataEvents::INVENTORY_UPDATE, [this] { setData(); });
  stationData.addEventListener(scope_, StationDataEvents::BOX_UNLOCKED,
                               [this](const Value& reply) { onBoxUnlocked(reply); });
  setData();
}

void LockBoxOverViewUI::setData() {
  keys_->setKeys(stationData.getInventory());
  overview_->visible = !center_;
  previous_->visible = !center_ && indexItem_ > 0;
  next_->visible = !center_ && indexItem_ + 1 < itemList_.size();
  if (center_) return;

  // The scope goes before the panels, so no handler of the old unlock button or of the old level
  // watch outlives them.
  overviewScope_.reset();
  overview_->clear();
  const LockboxBlueprint blueprint = stationData.getLockboxBlueprint(shownBox());
  overview_->add(make<LeftLockBoxPanel>(shownBox(), blueprint, stationData.getInventory()))
      ->btn->onTriggered(overviewScope_, [this] { onBuyButton(); });
  overview_->add(make<RightLockBoxPanel>(blueprint));
  // The left panel reads the missing level once, when made, so a level reached later needs a
  // rebuild.
  whenUnlocked(overviewScope_, shownBox().id, [this] { setData(); });
}

void LockBoxOverViewUI::turn(int direction) {
  // The keys that are on their way are meant for the box that is shown.
  if (buyingKeys_) return;
  // Computed as int because size_t 0 - 1 would wrap round; with three kinds, 2 + 1 is held at 2
  // and 0 - 1 at 0.
  indexItem_ = size_t(std::clamp(int(indexItem_) + direction, 0, int(itemList_.size()) - 1));
  setData();
  Global::engine->motion.tween(scope_, overview_, 0.3).from("alpha", 0.3).to("alpha", 1);
}

void LockBoxOverViewUI::onBuyButton() {
  const InventoryController& inventory = stationData.getInventory();
  const LockboxBlueprint blueprint = stationData.getLockboxBlueprint(shownBox());
  // Also reached from the timer in onAllKeysBuy, not only from the button, so the conditions are
  // checked here again.
  if (center_ || buyingKeys_ || !blueprint || missingLevel(shownBox().id) > 0) return;
  if (inventory.getItem(shownBox().id).amount < 1) return askForBox();

  std::vector<MissingKey> missing;
  for (const LockboxBlueprint::Key& key : blueprint.getRequiredKeys()) {
    // Needing 3 and holding 1 gives 2 to buy; one key without an offer ends the whole attempt,
    // since the box could not be opened with the others alone.
    const int needed = key.amount - inventory.getItem(key.id).amount;
    if (needed <= 0) continue;
    missing.push_back({inventory.getShopItemByType(key.id), needed});
    if (!missing.back().offer) return showUnavailable();
  }
  if (!missing.empty()) return askForKeys(missing);

  // Comes before the request, because its failure calls endOpening, which needs center_.
  beginOpening();
  sendRequest(opening_,
              {.send = [this, blueprint] { stationController.unlockLockbox(blueprint.getBlueprintId()); },
               .answer = "onLockboxUnlocked",
               .failed = [this] { endOpening(); }});
}

void LockBoxOverViewUI::askForBox() {
  const ItemType& box = shownBox();
  showAlert(scope_, {.type = AlertType::NEED_ITEM,
                     .title = "notenough_items.title",
                     .description = "notenough_items.desc",
                     .content = {.item = box.name, .name = box.name + ".name", .count = 1},
                     .okText = "to_lockbox_shop_button.text",
                     .okTrigger = [this, id = box.id] {
                       // Names category and type together, so the shop list can open on the very
                       // box that is lacking.
                       screenOptions.shopData = {.selectedShopCategory = "lockbox", .itemTypeId = id};
                       goTo(ScreenId::SHOP_LIST);
                     }});
}

void LockBoxOverViewUI::askForKeys(const std::vector<MissingKey>& keys) {
  AlertData::Content content;
  for (const MissingKey& key : keys) content.cards.push_back({key.offer.itemType().name, key.amount});
  showAlert(scope_, {.type = AlertType::NEED_MORE_CARDS,
                     .title = "buy_keys.title",
                     .description = "buy_keys.desc",
                     .content = content,
                     .cost = priceOf(keys),
                     .okText = "buy_keys_button.text",
                     .okTrigger = [this, keys] { onAllKeysBuy(keys); }});
}

void LockBoxOverViewUI::onAllKeysBuy(const std::vector<MissingKey>& keys) {
  buyingKeys_ = true;
  const auto open = [this] {
    Global::engine->clock.after(scope_, 500ms, [this] {
      // Cleared first, since onBuyButton returns at once while it is set. That call then counts
      // the keys afresh and asks again if some are still lacking.
      buyingKeys_ = false;
      onBuyButton();
    });
  };
  buyMissingKeys(scope_, keys, open, [this] { buyingKeys_ = false; });
}

void LockBoxOverViewUI::onBuySingleKey(int itemTypeId) {
  const ShopOffer offer = stationData.getInventory().getShopItemByType(itemTypeId);
  if (!offer) return showUnavailable();
  sendRequest(singleKey_, {.price = priceOf(offer),
                           .title = "buycard.title",
                           .description = "buycard.desc",
                           .product = countText(offer.amount(), Global::_ln(offer.itemType().name + ".name")),
                           .okText = "buycard_pay_button.text",
                           .send = [this, offer] { stationController.buyItemFromShop(offer.id()); },
                           .answer = "onItemBoughtFromShop",
                           .about = offer.id()});
}

void LockBoxOverViewUI::beginOpening() {
  center_ = block_->add(make<CenterPanel>(shownBox().id));
  // Keeps the balances from giving the reward away before the box bursts; there may be no station
  // view, hence the check.
  if (StationUI::current()) StationUI::current()->hud().freezeBalances(balancesFrozen_);
  center_->btn->onTriggered(opening_, [this] {
    Global::sounds->play("51_collect_sound", SoundManager::FULL_VOLUME);
    endOpening();
  });
  Global::engine->motion.tween(opening_, center_, 0.2).from("alpha", 0);
  setData();
}

void LockBoxOverViewUI::onBoxUnlocked(const Value& reply) {
  const int itemTypeId = reply["lockbox"]["item"]["id"].number(),
            amount = reply["lockbox"]["amount"].number();
  // No item means no reward to show; endOpening takes center_ apart, so it needs the check.
  if (itemTypeId <= 0) {
    if (center_) endOpening();
    return;
  }
  if (!center_) beginOpening();  // an answer that comes late still gets its show
  // The timer hangs on opening_, which endOpening resets before it removes center_, so the pointer
  // is still valid when this runs.
  Global::engine->clock.after(opening_, 2s, [=, this] {
    balancesFrozen_.reset();
    center_->starAnimation(itemTypeId, amount);
  });
}

void LockBoxOverViewUI::endOpening() {
  // Resetting opening_ first stops the timer and the tween that use the panel; center_ must be
  // null before setData, which would otherwise keep the overview hidden.
  opening_.reset();
  balancesFrozen_.reset();
  std::exchange(center_, nullptr)->removeFromParent();
  setData();
}

}  // namespace quennary
