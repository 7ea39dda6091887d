/*
 * Builds the shop's screens on one shared part: a carousel of offers with arrows, above a footer
 * that describes the chosen offer and buys it. The carousel's select signal drives the rest: it
 * fills selectedShopItem and updates the footer, the arrows and, where present, the tabs. A
 * purchase starts from selectedShopItem, passes the checks, goes to the server and hands the reply
 * to the footer and to onItemBought. The derived screens choose the offers and may override the
 * check or the follow-up.
 */
#include "game/station/shop/shop_screens.h"

#include <map>

#include "controls/tab_bar.h"
#include "controls/theme.h"
#include "display/image.h"
#include "game/assets/storage/local_cache.h"
#include "game/core/global.h"
#include "game/station/factory/products.h"
#include "game/station/frame/purchases.h"
#include "game/station/frame/station_controller.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/heading.h"
#include "game/station/frame/widgets/scroll_list_wide_button.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/shop/shop_carousel.h"
#include "game/station/shop/shop_footer.h"
#include "game/windows/pay/server_request.h"
#include "game/windows/ui_element.h"

namespace quennary {
namespace {

// The footer stands 10 above the bottom edge; the other 10 keep the carousel clear of it.
constexpr float kFooterRoom = ShopList_FooterPanel::kSize.y + 20;
constexpr char kAutoLoadKey[] = "auto_ammo_load_after_buy";

}  // namespace

void ShopScreen::showOffers(const std::vector<ShopOffer>& offers, bool withDetails, int itemTypeId) {
  const LayoutWish band{.left = 0, .top = kTop, .right = 0, .bottom = kFooterRoom};
  carousel_ = add(make<ShopList_ListMenu>(offers), band);
  footer = add(make<ShopList_FooterPanel>(withDetails), {.bottom = 10, .across = 0});
  footer->buybtn->onTriggered(scope_, [this] { buy(); });
  carousel_->select.connect(scope_, [this](const ShopOffer& offer) {
    selectedShopItem = offer;
    footer->show(offer);
  });
  on(scope_, "wheel", [this](Event& event) {
    carousel_->turnWheel(float(event.data["across"].real(0) + event.data["down"].real(0)));
  });
  addArrows();
  // Comes last, so that a selection made here finds the footer and the arrows already connected.
  carousel_->setCarouselToItemType(itemTypeId);
}

void ShopScreen::addArrows() {
  // Offset of the carousel band's middle from the screen's: with kTop 100 and kFooterRoom 160 it
  // would be -30, that is 30 higher.
  constexpr float kMiddle = (kTop - kFooterRoom) / 2;
  const auto left = add(make<ScrollListWideButton>(), {.left = 0, .down = kMiddle});
  const auto right = add(make<ScrollListWideButton>(true), {.right = 0, .down = kMiddle});
  left->visible = right->visible = false;
  left->onTriggered(scope_, [this] { carousel_->leftPressed(); });
  right->onTriggered(scope_, [this] { carousel_->rightPressed(); });
  carousel_->select.connect(scope_, [this, left, right](const ShopOffer&) {
    // Of three offers, index 0 shows only the right arrow, 1 both and 2 only the left; a single
    // offer shows neither.
    left->visible = carousel_->selectedIndex() > 0;
    right->visible = carousel_->selectedIndex() < carousel_->totalItems() - 1;
  });
}

void ShopScreen::showTabbedOffers(std::string_view category,
                                  std::initializer_list<std::string_view> subCategories, Pick pick) {
  std::map<std::string, ShopOffer, std::less<>> picked;
  // A later offer replaces an earlier one of its sub-category. For energy A, energy B, launcher C,
  // energy D, earliestSet stops at C with B and C, while last ends with D and C. If a sub-category
  // is lacking, the sizes never match and both picks run through the whole list.
  for (const ShopOffer& offer : stationData.getShopItems()) {
    if (offer.mainCategory() == category && std::ranges::count(subCategories, offer.sub1Category()) > 0)
      picked.insert_or_assign(offer.sub1Category(), offer);
    if (pick == Pick::earliestSet && picked.size() == subCategories.size()) break;
  }
  std::vector<ShopOffer> offers;
  std::vector<std::string> labels;
  // Offers and labels grow together, so tab i and carousel index i mean the same offer; both
  // follow the order of subCategories, not that of the shop.
  for (const std::string_view kind : subCategories) {
    const auto found = picked.find(kind);
    if (found == picked.end()) continue;
    offers.push_back(found->second);
    labels.push_back(Global::_ln("station.shop_menu_" + std::string(kind) + ".text"));
  }
  showOffers(offers, false);
  const auto tabs = add(theme::tabs(labels, accentColor()), {.top = kTop - 52, .across = 0});
  for (size_t i = 0; i < offers.size(); ++i) tabs->tab(i)->name = offers[i].sub1Category().c_str();
  tabs->onChanged(scope_, [this, tabs] {
    // Tabs and carousel move each other; the comparison ends the round trip once both stand at the
    // same index.
    if (int(tabs->selected()) != carousel_->selectedIndex())
      carousel_->setSelectedIndex(int(tabs->selected()));
  });
  carousel_->select.connect(
      scope_, [this, tabs](const ShopOffer&) { tabs->select(size_t(carousel_->selectedIndex())); });
}

void ShopScreen::buy() {
  // isReadyForBuy comes last because it may speak to the player, which is pointless for an offer
  // barred by level.
  if (!selectedShopItem || missingLevel(selectedShopItem.itemType().id) > 0 || !isReadyForBuy()) return;
  sendRequest(scope_, {.price = priceOf(selectedShopItem),
                       .button = footer->buybtn,
                       .send = [this, id = selectedShopItem.id()] { stationController.buyItemFromShop(id); },
                       .answer = "onItemBoughtFromShop",
                       .about = selectedShopItem.id(),
                       .done =
                           [this](const Value& reply) {
                             // The player may have turned to another offer meanwhile.
                             const int itemTypeId = reply["item_type_id"].number(),
                                       amount = reply["amount"].number();
                             footer->createAmmoBoughtPanelGreen(itemTypeId, amount);
                             onItemBought(itemTypeId, amount);
                           }});
}

ShopListMainHolderUI::ShopListMainHolderUI() {
  static std::string memshopCat;  // for the whole run of the program
  // An empty request leaves the remembered category in force; a new one replaces it for later
  // visits too.
  if (!screenOptions.shopData.selectedShopCategory.empty())
    memshopCat = screenOptions.shopData.selectedShopCategory;
  std::vector<ShopOffer> offers = stationData.getShopItems();
  std::erase_if(offers, [](const ShopOffer& offer) { return offer.mainCategory() != memshopCat; });
  addHeading(*this, offers.empty() ? "shopmenu.title" : "menu." + memshopCat + ".name");
  showOffers(offers, true, screenOptions.shopData.itemTypeId);

  footer->showstatsbtn->onTriggered(scope_, [this] {
    if (!selectedShopItem) return;
    // Kept so that this list, when built again, opens on the same offer; the lock-box screen reads
    // the same field.
    screenOptions.shopData.itemTypeId = selectedShopItem.itemType().id;
    if (selectedShopItem.mainCategory() == "lockbox") return goTo(ScreenId::LOCK_BOX);
    screenOptions.transitionData.itemTypeId = selectedShopItem.itemType().id;
    goTo(ScreenId::ITEM_INFO);
  });
}

ShopMenuListAmmoUI::ShopMenuListAmmoUI() {
  addHeading(*this, "menu.basics.name");
  showTabbedOffers("ammo", {"energy", "launcher"}, Pick::earliestSet);
  const auto option =
      add(make<LayoutGroup>(column(0, {16, 8, 16, 4})), {.bottom = kFooterRoom + 2, .across = 350});
  option->setBackground(stationGround());
  autoLoad_ = option->add(theme::checkBox(Global::_ln("autoload_ammo_to_ship.title"), accentColor()));
  autoLoad_->name = "autoload";
  // Set before the handler is connected, so that restoring the choice does not store it again.
  autoLoad_->setSelected(Global::cache->getValue(kAutoLoadKey).flag());
  autoLoad_->onChanged(scope_, [this] { Global::cache->storeValue(kAutoLoadKey, autoLoad_->selected()); });
  option->add(theme::label(Global::_ln("autoload_ammo_to_ship.text"), theme::text(18, theme::kQuiet), 290));
}

// Called with the server's reply, so the check box counts as it stands then, not as it stood when
// the button was pressed. Without an active ship nothing is loaded.
void ShopMenuListAmmoUI::onItemBought(int itemTypeId, int amount) {
  const ShipObject ship = stationData.getActiveShip();
  if (!ship || !autoLoad_->selected()) return;
  stationController.loadAmmoToShip(ship.getId(), itemTypeId, amount);
}

ShopMenuListShipsUI::ShopMenuListShipsUI() {
  addHeading(*this, "menu.spaceships.name");
  showTabbedOffers("ship", {"assault", "battle", "capital"}, Pick::last);
}

bool ShopMenuListShipsUI::isReadyForBuy() { return checkHangarRoom(scope_, *this); }

}  // namespace quennary
