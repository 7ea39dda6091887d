/*
 * Leads from a category of products to a single product in two screens, which pass their choice on
 * through screenOptions. The first writes the filters of the pressed tile; the second reads them
 * in its constructor, gathers the matching blueprints into products_ and makes a card for each. A
 * press on produce stores that list with the chosen index for the product view. In both, tutorial
 * steps wait for a pause, lock what the lesson doesn't want pressed, and then point the arrow.
 */
#include "game/station/factory/catalogue_screens.h"

#include <fmt/format.h>

#include <algorithm>

#include "display/engine.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/station/factory/products.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/station_ui.h"
#include "game/station/frame/widgets/category_tile.h"
#include "game/station/frame/widgets/heading.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/hangar/widgets/ship_card.h"
#include "rules/items.h"

namespace quennary {
namespace {

// A tile of the first screen. Its filters are alternatives: what matches one of them belongs to
// the category.
struct ProductCategory {
  std::string_view label, icon;
  std::vector<CategoryFilter> filters;
};

// The order matters to the tutorial, which points at the first entry and locks the others.
// "basics" shows why filters is a list: it joins ammo with three groups of "special".
const ProductCategory kProductCategories[] = {
    {"basics", "ammo", {{"ammo"}, {"special", "assault"}, {"special", "battle"}, {"special", "capital"}}},
    {"energy", "weaponenergy", {{"weapon", "energy"}}},
    {"launcher", "weaponlauncher", {{"weapon", "launcher"}}},
    {"spaceships", "ship", {{"ship"}}},
    {"booster", "booster", {{"special", "booster"}}},
    {"generator", "generator", {{"special", "generator"}}},
    {"robot", "robot", {{"special", "robot"}}},
    {"nuclear", "nuclear", {{"special", "nuclear"}}}};

}  // namespace

FactoryProdCatScreenUI::FactoryProdCatScreenUI() {
  constexpr Point kTile{236, 240};
  addHeading(*this, "productionmenu.title", "productionmenu.desc");
  grid_ = add(make<LayoutGroup>(tiles(4, {14, 14})), {.across = 0, .down = kTop / 2 - 10});
  for (const ProductCategory& category : kProductCategories) {
    const auto tile = grid_->add(make<CategoryTile>(category.label, category.icon, kTile));
    // The reference to category stays valid after the loop, because the table has static storage.
    tile->onTriggered(scope_, [this, &category] {
      screenOptions.factoryScreen.selectedCategory = category.filters;
      goTo(ScreenId::FACTORY_SELECT_PRODUCT);
    });
  }
}

void FactoryProdCatScreenUI::tutorialEvent(const TutorialStep& step) {
  if (step.nameScreen != ScreenId::FACTORY_CATEGORIES || step.data != "clickBasicsCategory") return;
  Global::engine->clock.after(scope_, kTutorialPause, [this] {
    const auto& tiles = grid_->children();
    // Starts at 1 to leave the first tile open. The cast is unchecked, so grid_ may hold nothing
    // but controls.
    for (size_t i = 1; i < tiles.size(); ++i) lessonLock_.close(std::static_pointer_cast<Control>(tiles[i]));
    pointTo(arrow_, "tutorialarrow.selectbasicsshop.text", *this, tiles.front());
  });
}

FactoryProductSelectScreenUI::FactoryProductSelectScreenUI() {
  setHeading("productionmenu.title", "productionmenu.desc");
  // The results are appended filter by filter without a look for duplicates, so a product that
  // matched two filters of a category would get two cards.
  for (const CategoryFilter& filter : screenOptions.factoryScreen.selectedCategory)
    std::ranges::copy(stationData.getProductionBlueprints(filter.category, filter.sub1, filter.sub2),
                      std::back_inserter(products_));
  // Moves the "nano" products to the front and keeps the order otherwise: a, nano, b becomes nano,
  // a, b. It has to come before the cards are made, since they refer to products by index.
  std::ranges::stable_partition(products_, [this](const ProductionBlueprint& product) {
    return player.getItemType(product.itemTypeId()).name == "nano";
  });
  std::vector<DisplayObjectPtr> all;
  // From here on products_ must keep its order and size: the callbacks hold an index into it, and
  // buttons_ runs parallel to it.
  for (size_t index = 0; index < products_.size(); ++index) all.push_back(createCard(index));
  setCards(all);
  addLegend();
}

DisplayObjectPtr FactoryProductSelectScreenUI::createCard(size_t index) {
  const ProductionBlueprint& product = products_[index];
  const ItemType& type = player.getItemType(product.itemTypeId());
  const auto card = make<LayoutGroup>();
  card->name = fmt::format("item{}", type.id).c_str();
  dressCard(*card, "factory_product_item_bg");
  card->add(cardTitle(type.name + ".name"));
  const auto stage = addCardStage(*card, type.id);
  addClassIcons(*stage, type);
  // 0 means that the product is open. Otherwise the card gets a badge with this level, and its
  // produce button stays disabled until the unlock.
  const int level = missingLevel(type.id);
  const auto lock = level > 0 ? stage->add(levelLockBadge(level), {.across = 0, .down = 6}) : nullptr;
  if (hasInfoPage(type))
    stage->add(makeInfoButton(), {.top = 0, .right = 0})->onTriggered(scope_, [this, &type] {
      showInfoPage(*this, type);
    });

  if (type.sub1Category == "robot")
    card->add(fittedLabel(Global::_ln("text.batterytime"), kCardInside, theme::text(20, theme::kAccent)));
  // An amount is worth a line just when one production yields several pieces.
  if (product.amount() > 1) card->add(cardFact("production_amount.name", groupedCount(product.amount())));
  card->add(cardFact("station.duration.text", Utils::timeToCountDown(product.productionTime() * 1000),
                     factoryTimeColor()));
  const auto status = stationImage("status_" + colorName(materialStateOf(product)));
  status->name = colorName(materialStateOf(product)).c_str();
  card->add(cardFact("material_status.name", status));

  const auto button =
      card->add(stationButton("produce", "produce_button.name", theme::Role::choice, kCardInside, 60));
  button->setEnabled(level == 0);
  // This class makes its cards once, in the constructor, so an unlock changes the finished card in
  // place.
  whenUnlocked(scope_, type.id, [lock, button] {
    lock->visible = false;
    button->setEnabled(true);
  });
  button->onTriggered(scope_, [this, index] {
    // A copy of the whole list goes along with the index, so the product view can page to the
    // neighbours without this screen.
    screenOptions.of<ProductChoice>() = {products_, index};
    FactoryOptions& options = screenOptions.factoryScreen;
    options.singleItem = 0;
    // A production that was begun before may be in the chosen one by now.
    options.selectedSlotId = stationData.getFreeProductionSlot(options.selectedSlotId);
    goTo(ScreenId::FACTORY_PRODUCT_VIEW);
  });
  buttons_.push_back(button);
  return card;
}

void FactoryProductSelectScreenUI::addLegend() {
  const auto legend = add(make<LayoutGroup>(row(40, kGroundPadding)), {.bottom = 14, .across = 0});
  legend->setBackground(stationGround());
  // The first word picks the picture and the second the text: the yellow picture goes with the
  // text key of "orange".
  for (const auto& [color, word] : {std::pair("green", "green"), {"yellow", "orange"}, {"red", "red"}}) {
    const auto entry = legend->add(make<LayoutGroup>(row(8, {}, Vertical::middle)));
    entry->add(stationImage(fmt::format("status_{}", color)));
    entry->add(theme::label(Global::_ln(fmt::format("station.production_status_info_{}.text", word)),
                            theme::text(20, theme::kQuiet)));
  }
}

void FactoryProductSelectScreenUI::tutorialEvent(const TutorialStep& step) {
  if (step.nameScreen == ScreenId::FACTORY_SELECT_PRODUCT && step.data == "clickRepairKit")
    Global::engine->clock.after(scope_, kTutorialPause, [this] { clickRepairKit(); });
}

void FactoryProductSelectScreenUI::clickRepairKit() {
  const auto kit = std::ranges::find(products_, item::kAssaultRepairKit1, &ProductionBlueprint::itemTypeId);
  // If the chosen category lacks the kit, no button is locked and the lesson points the player to
  // the way back instead.
  if (kit == products_.end())
    return StationUI::current()->markLeaveStationBtn("tutorialarrow.backbutton.text");
  const auto index = size_t(kit - products_.begin());
  for (size_t i = 0; i < buttons_.size(); ++i)
    if (i != index) lessonLock_.close(buttons_[i]);
  // Without the paging buttons the player can't use them to leave the card that the arrow is about
  // to mark.
  hidePagingButtons();
  reveal(*cards()[index]);
  // The arrow stands still, so the row must have come to rest.
  Global::engine->clock.after(scope_, 500ms, [this, index] {
    pointTo(arrow_, "tutorialarrow.selectrepairkit.text", *this, buttons_[index]);
  });
}

}  // namespace quennary
