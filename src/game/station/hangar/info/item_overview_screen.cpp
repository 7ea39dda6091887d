/*
 * Finds the item types that share both categories with the one asked for, hands them to a paged
 * list, and builds a page whenever the list asks for an index. A page takes the player's level
 * from the item that carries the upgrades, and fills one section for the effect and one for the
 * mastery with it. Two helpers turn the type into the heading and the value of the effect. A press
 * on upgrade stores the page's type in transitionData before it changes the screen.
 */
#include "game/station/hangar/info/item_overview_screen.h"

#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/mastery.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/heading.h"
#include "game/station/frame/widgets/paged_list.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/hangar/info/info_page.h"
#include "game/station/hangar/widgets/info_panels.h"
#include "game/station/hangar/widgets/ship_stars.h"
#include "game/station/upgrades/upgrade_cells.h"

namespace quennary {
namespace {

// The first category makes the key for three kinds, so a booster gets "booster_effect.text".
// Repair items are told by their second category, and other types get an empty heading.
std::string effectHeading(const ItemType& type) {
  const std::string& kind = type.sub1Category;
  if (kind == "booster" || kind == "generator" || kind == "robot") return Global::_ln(kind + "_effect.text");
  return type.sub2Category == "repair" ? Global::_ln("repairkit_effect.text") : "";
}

/// Empty for what isn't a device, and where no value is known for that level.
std::string effectValue(const ItemType& type, int level, const StationData& model) {
  // The value is looked up by the item's own id, but the blueprint that formats it by the id from
  // upgradedItem, so the two must not be swapped.
  const int upgraded = item::upgradedItem(type.id), value = model.getEffect(type.id, level);
  if (!model.getWeaponByType(upgraded) || value == 0) return {};
  return upgradeValue(model.getUpgradeBlueprintForLevel(upgraded, level), value);
}

/// The page of one item type.
class ItemOverviewItemRenderer : public InfoPage {
 public:
  ItemOverviewItemRenderer(const ItemType& type, const BasePlayer& player, StationData& model, float width)
      : InfoPage(width, false, !cameFromUpgrade(model)) {
    const int upgraded = item::upgradedItem(type.id);
    const int level = player.part<MasteryLevelingStatus>().getItemLevel(upgraded);
    setItem(type, optionalText(type.sub1Category + ".name"));
    stars->setData(upgraded, player, model);

    // Two halves and the gap between them fill the column: (462 - 6) / 2 = 228.
    const Point half{sectionWidth, (kSectionsHeight - kSectionGap) / 2};
    const auto effect =
        sections->add(make<InfoSection>(effectHeading(type), half, row(16, {0, 0, 0, 24}, Vertical::middle)));
    effect->name = "effect";
    const std::string value = effectValue(type, level, model);
    // The text gives up 16 for the row's gap in either case, and 170 more only when there is a
    // number beside it.
    const float valueWidth = value.empty() ? 0 : 170;
    effect->body->add(theme::label(optionalText(type.name + ".shortdesc"), theme::text(26),
                                   effect->bodyWidth - valueWidth - 16));
    if (!value.empty())
      effect->body->add(fittedLabel(value, valueWidth, theme::heading(48, theme::kGold, Align::right)));

    const auto mastery =
        sections->add(make<InfoSection>("", half, column(16, {}, Align::left, Vertical::middle)));
    mastery->setLevelHeading(level);
    mastery->body->add(make<PowerLine>(mastery->bodyWidth))
        ->setValue(level, model.getMaxUpgradeLevel(upgraded));
    mastery->body->add(highestLevelLegend());
    mastery->body->add(
        theme::label(Global::_ln("starlevel_cap.text"), theme::text(20, theme::kQuiet), mastery->bodyWidth));
  }
};

}  // namespace

ItemOverviewScreenUI::ItemOverviewScreenUI() {
  addHeading(*this, "item_info.text");
  const ItemType& opened = player.getItemType(screenOptions.transitionData.itemTypeId);
  const ItemCatalogue::List types =
      stationData.getInventory().getItemTypes(opened.mainCategory, opened.sub1Category);
  // The callback holds its own copy of the list because it outlives this constructor. makePage
  // reads list_, so no page may be built before this assignment is done.
  list_ = add(make<PagedList>(types.size(), [this, types](size_t index) { return makePage(*types[index]); }),
              kContent);
  list_->setWraps(true);
  const auto first = std::ranges::find(types, opened.id, &ItemType::id);
  // An item that is missing from the list opens the first page.
  list_->showPage(first == types.end() ? 0 : size_t(first - types.begin()));
}

DisplayObjectPtr ItemOverviewScreenUI::makePage(const ItemType& type) {
  const auto page = make<ItemOverviewItemRenderer>(type, player, stationData, list_->pageWidth());
  page->name = type.name.c_str();
  page->upgradeTriggered.connect(scope_, [this, id = type.id] {
    screenOptions.transitionData.itemTypeId = id;
    goTo(ScreenId::ITEM_UPGRADE);
  });
  return page;
}

}  // namespace quennary
