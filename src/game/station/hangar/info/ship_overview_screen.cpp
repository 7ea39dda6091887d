/*
 * Collects the item types of all ship blueprints for the base class to browse, builds one page of
 * sections, and refills it for each type. buildPage stores the widgets in members, and fillPage
 * writes the current ship's figures into them, so a page must be built before it is filled. The
 * type shown is remembered in the screen options, where the next visit finds it. Tiles lead on to
 * the info pages of weapons and bombs, and the upgrade button to the ship's upgrade screen.
 */
#include "game/station/hangar/info/ship_overview_screen.h"

#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/mastery.h"
#include "game/station/factory/products.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/heading.h"
#include "game/station/hangar/info/info_page.h"
#include "game/station/hangar/widgets/info_panels.h"
#include "game/station/hangar/widgets/ship_card.h"
#include "game/station/hangar/widgets/ship_stars.h"

namespace quennary {
namespace {

// Kept in the screen options under its own type: fillPage writes it and the constructor reads it.
// 0 means that no ship has been shown yet.
struct LastShipInfo {
  int memId = 0;
};

// Pairs a label with the blueprint method that counts the slots, so a new kind of slot needs one
// more row in the table and no other code.
struct SlotCounter {
  const char* label;
  int (ShipBlueprint::*count)() const;
};
constexpr SlotCounter kSlotCounters[] = {{"station.robots.text", &ShipBlueprint::getNumRobotSlots},
                                         {"station.generator.text", &ShipBlueprint::getNumGeneratorSlots},
                                         {"station.booster.text", &ShipBlueprint::getNumBoosterSlots},
                                         {"station.nuclear.text", &ShipBlueprint::getNumNuclearSlots}};
// Three rows and two gaps fill the column: (462 - 2 * 6) / 3 = 150.
constexpr float kThirdOfSections = (InfoPage::kSectionsHeight - 2 * InfoPage::kSectionGap) / 3;
/// The second page of weapons begins with the last one of the first.
constexpr size_t kSecondWeaponPage = 3;

// Takes one entry for each slot, in the blueprint's order and without removing repeats.
std::vector<int> fittingItems(const ShipBlueprint& blueprint, std::string_view kind) {
  std::vector<int> items;
  for (const FittingSlot& slot : blueprint.getAvailableSlots(kind)) items.push_back(slot.getItemTypeId());
  return items;
}

}  // namespace

ShipOverviewScreenUI::ShipOverviewScreenUI() {
  addHeading(*this, "view.shipoverview.title");
  std::vector<int> types;
  // Several blueprints can share an item type, and a repeated one would trap the arrows:
  // currentIndex finds the first match, so a step onto the second copy would lead back to the
  // first.
  for (const ShipBlueprint& ship : stationData.getAllShipBlueprints())
    if (std::ranges::find(types, ship.getItemTypeId()) == types.end()) types.push_back(ship.getItemTypeId());
  const int asked = screenOptions.transitionData.overviewShipTypeId;
  // If neither a type asked for nor a remembered one exists, browse gets 0 and begins with the
  // first of the list.
  browse(std::move(types), asked != 0 ? asked : screenOptions.of<LastShipInfo>().memId);
}

std::shared_ptr<InfoPage> ShipOverviewScreenUI::buildPage(float width) {
  const auto page = make<InfoPage>(width, true, true);
  page->upgradeTriggered.connect(scope_, [this] {
    // The id is read at the press and not when the page is built, because the same page serves
    // every ship. The whole record is replaced, so no field of an earlier transition lingers.
    screenOptions.transitionData = {
        .type = "ship",
        .itemTypeId = currentId_,
        .tacticalClass = stationData.getShipBlueprintByItemTypeId(currentId_).getTacticalClass()};
    goTo(ScreenId::SHIP_UPGRADE);
  });

  const auto top = page->sections->add(make<LayoutGroup>(row(InfoPage::kSectionGap)));
  const float statsWidth = page->sectionWidth * 0.42f;
  stats_ = top->add(make<InfoSection>("", Point{statsWidth, kThirdOfSections}, column(8)));
  shield_ = stats_->body->add(make<UpgradeShipProgressBarFieldUI>(stats_->bodyWidth));
  shield_->setLabel(Global::_ln("ship_capacity.text"));
  speed_ = stats_->body->add(make<UpgradeShipProgressBarFieldUI>(stats_->bodyWidth));
  speed_->setLabel(Global::_ln("speed.text"));

  // The slots get what the stats and the gap leave: of a width of 600, 252 go to the stats and 342
  // to the slots.
  const Point slotsSize{page->sectionWidth - statsWidth - InfoPage::kSectionGap, kThirdOfSections};
  const auto slots = top->add(make<InfoSection>(Global::_ln("station.info_equipmentslots.text"), slotsSize,
                                                tiles(2, {16, 14}, {0, 6, 0, 0})));
  // A change of width builds the page anew; without this the fields of the old page would stay in
  // front, and fillPage would write to them.
  counters_.clear();
  for (const SlotCounter& counter : kSlotCounters) {
    // Half the body less 8 leaves 16 between two fields in a row.
    counters_.push_back(slots->body->add(make<UpgradeWeaponValueFieldUI>(slots->bodyWidth / 2 - 8, 36)));
    counters_.back()->setLabel(Global::_ln(counter.label));
  }

  weapons_ = addTiles(*page, "weapons", "station.info_installableweapons.text");
  nuclears_ = addTiles(*page, "nuclears", "station.nuclear.text");
  weapons_->paged.connect(scope_, [this](int direction) {
    // There are just two starts, 0 and 3, and going forward again stays at 3.
    startWeaponsIndex_ = direction > 0 ? kSecondWeaponPage : 0;
    showRecord();
  });
  return page;
}

std::shared_ptr<InfoTiles> ShipOverviewScreenUI::addTiles(InfoPage& page, Name named, std::string_view key) {
  const auto section =
      page.sections->add(make<InfoTiles>(Global::_ln(key), Point{page.sectionWidth, kThirdOfSections}, 1));
  section->name = named;
  section->triggered.connect(scope_,
                             [this](int itemTypeId) { showInfoPage(*this, player.getItemType(itemTypeId)); });
  return section;
}

void ShipOverviewScreenUI::fillPage(InfoPage& page) {
  screenOptions.of<LastShipInfo>().memId = currentId_;
  const ShipBlueprint blueprint = stationData.getShipBlueprintByItemTypeId(currentId_);
  const ItemType& type = player.getItemType(currentId_);
  page.setItem(type, Global::_ln(type.sub1Category + ".name"));
  page.stars->setData(currentId_, player, stationData);
  page.card->setIconClassSource(blueprint.getClassType());
  // The starter ship has a size mark of its own in place of the blueprint's size.
  page.card->setIconSizeSource(currentId_ == item::kStarterShip ? ShipCard::kStarter : blueprint.size());

  stats_->setLevelHeading(player.part<MasteryLevelingStatus>().getShipLevel(currentId_));
  shield_->show(blueprint.fullMaxShield(), stationData.getShipMaximumValue("maxshield"));
  speed_->show(blueprint.speed(), stationData.getShipMaximumValue("speed"));
  // Both sides go by the same index, so counters_ must keep the order and length of kSlotCounters,
  // as buildPage ensures.
  for (size_t i = 0; i < counters_.size(); ++i)
    counters_[i]->setValue(std::to_string((blueprint.*kSlotCounters[i].count)()));

  const std::vector<int> weapons = fittingItems(blueprint, "weapon");
  weapons_->show(weapons, startWeaponsIndex_);
  weapons_->showArrows(startWeaponsIndex_ > 0, startWeaponsIndex_ + kSecondWeaponPage < weapons.size());
  nuclears_->show(fittingItems(blueprint, "nuclear"));
}

}  // namespace quennary
