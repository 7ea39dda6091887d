#include "game/station/hangar/hangar_screen.h"

#include <fmt/format.h>

#include "game/core/global.h"
#include "game/station/frame/screen_options.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/heading.h"
#include "game/station/frame/widgets/paged_list.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/hangar/hangar_entries.h"
#include "game/windows/ui_element.h"

namespace quennary {

HangarScreenUI::HangarScreenUI() : ships_(stationData.getShips()), places_(stationData.getHangarPlaces()) {
  addHeading(*this, "hangar.title");
  list_ = add(make<PagedList>(ships_.size() + 1, [this](size_t index) { return makePage(index); }), kContent);
  addPlacesPanel();

  size_t first = screenOptions.of<HangarMemory>().cachedIndex;
  if (first == 0) first = size_t(std::ranges::find_if(ships_, &ShipObject::isActive) - ships_.begin());
  list_->showPage(std::min(first, ships_.size()));
  select(list_->page());
  list_->turned.connect(scope_, [this](size_t index) { select(index); });

  follow(scope_, [this] { showShips(); });
}

DisplayObjectPtr HangarScreenUI::makePage(size_t index) {
  const float width = list_->pageWidth();
  if (index == ships_.size()) {
    const auto page = make<HangarShipsListItemRendererEmpty>(int(ships_.size()) >= places_, width);
    page->produceTriggered.connect(scope_, [this] {
      screenOptions.transitionData = {.type = "ship"};
      screenOptions.factoryScreen = {.selectedCategory = {{.category = "ship"}}};
      goTo(ScreenId::FACTORY_SELECT_PRODUCT);
    });
    return page;
  }
  const auto page = make<HangarShipsListItemRendererRegular>(
      HangarShipData{ships_[index], player, stationData, stationController}, width);
  page->name = fmt::format("ship{}", index + 1).c_str();
  page->triggered.connect(scope_, [this](const char* screen, const TransitionData& about) {
    screenOptions.transitionData = about;
    goTo(screen);
  });
  if (index == list_->page() && repairKitHint_ == Hint::wanted) {
    page->markRepairKit();
    repairKitHint_ = Hint::shown;
  }
  return page;
}

void HangarScreenUI::addPlacesPanel() {
  const auto panel = add(make<LayoutGroup>(row(12, {}, Vertical::bottom)), {.right = 20, .bottom = 4});
  panel->name = "places";
  const auto words = panel->add(make<LayoutGroup>(row(10, kGroundPadding, Vertical::middle)));
  words->setBackground(stationGround());
  words->add(theme::label(Global::_ln("available_hangar_slots.text"), theme::text(20, theme::kQuiet)));
  count_ = words->add(theme::label(fmt::format("{}/{}", ships_.size(), places_), theme::heading(22)));
  addPlace_ = panel->add(theme::button(Global::_ln("upgrade_button.text"), theme::Role::main, accentColor()));
  addPlace_->name = "add";
  addPlace_->setSize(170, 52);
  addPlace_->onTriggered(scope_, [this] {
    screenOptions.transitionData = {.type = "STORAGE_HANGAR", .itemTypeId = item::kHangar};
    goTo(ScreenId::ITEM_UPGRADE);
  });
}

void HangarScreenUI::select(size_t index) {
  screenOptions.of<HangarMemory>().cachedIndex = index;
  addPlace_->visible = index == ships_.size();
}

void HangarScreenUI::showShips() {
  const std::vector<ShipObject> ships = stationData.getShips();
  const bool same = std::ranges::equal(ships, ships_, {}, &ShipObject::getId, &ShipObject::getId);
  if (same && stationData.getHangarPlaces() == places_) return;
  ships_ = ships;
  places_ = stationData.getHangarPlaces();
  list_->setPageCount(ships_.size() + 1);
  count_->setText(fmt::format("{}/{}", ships_.size(), places_));
  select(list_->page());
}

void HangarScreenUI::tutorialEvent(const TutorialStep& step) {
  if (step.nameScreen != ScreenId::HANGAR || step.data != "chooseRepairkit") return;
  if (repairKitHint_ != Hint::none) return;
  const auto page =
      std::dynamic_pointer_cast<HangarShipsListItemRendererRegular>(list_->madePage(list_->page()));
  if (page) page->markRepairKit();
  repairKitHint_ = page ? Hint::shown : Hint::wanted;
}

}  // namespace quennary
