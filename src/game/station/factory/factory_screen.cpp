#include "game/station/factory/factory_screen.h"

#include <fmt/format.h>

#include "game/assets/sound/sound_manager.h"
#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/station/factory/factory_slots.h"
#include "game/station/factory/slots/slot_counter.h"
#include "game/station/factory/success_popup.h"
#include "game/station/frame/station_data.h"
#include "game/windows/popups/popup_manager.h"

namespace quennary {
namespace {

struct FactoryTab {
  const char *title, *description, *sound, *freeIcon, *freeLabel, *next;
};
/// By category.
constexpr FactoryTab kFactoryTabs[] = {
    {"refinement.title", "refinement.desc", "53_veredelung_laeuft", "station_factory_resourceicon",
     "empty_refiningslot.text", ScreenId::FACTORY_SELECT_MATERIAL},
    {"production.title", "production.desc", "54_produktion_laeuft", "station_factory_productionicon",
     "empty_productionslot.text", ScreenId::FACTORY_CATEGORIES}};

}  // namespace

FactoryScreenUI::FactoryScreenUI()
    : category_(Category(screenOptions.factoryScreen.selectedType == FACTORY_PRODACTION)) {
  // The next visit begins at the refinery again.
  screenOptions.factoryScreen = {};
  tabs_ = addTabs({{"refining", "refinement_button.text"}, {"production", "production_button.text"}});
  tabs_->select(category_);
  counter_ = add(make<FactorySlotsUI>(), kFooter);
  setHeading(kFactoryTabs[category_].title, kFactoryTabs[category_].description);
  follow(scope_, [this] { showSlots(); });

  tabs_->onChanged(scope_, [this] {
    category_ = Category(tabs_->selected());
    setHeading(kFactoryTabs[category_].title, kFactoryTabs[category_].description);
    rewind();
    showSlots();
  });
  stationData.addEventListener(scope_, StationDataEvents::ON_REFINE_COLLECTED, [this] {
    if (guide_ == Guide::refining) guide_ = Guide::production;
    if (guide_ == Guide::redrock) guide_ = Guide::none;
  });
  stationData.addEventListener(scope_, StationDataEvents::ON_PRODUCTION_COLLECTED,
                               [this](const ProductionSlot& job) {
                                 PopupManager::open<ProductionSuccessPopup>(job.itemTypeId(), job.amount());
                                 if (guide_ == Guide::rocket) guide_ = Guide::none;
                               });
}

void FactoryScreenUI::showSlots() {
  const bool refining = category_ == FACTORY_RECYCLING;
  std::vector<ProductionSlot> jobs = stationData.getProductionSlots();
  if (refining) jobs.assign(stationData.getRefinementSlots().begin(), stationData.getRefinementSlots().end());
  const int extras = refining ? player.getExtraRefiningSlots() : player.getExtraProductionSlots();

  std::vector<DisplayObjectPtr> wanted;
  for (const FactoryEntry& entry : factoryEntries(jobs, BasePlayer::kBaseSlots + extras))
    wanted.push_back(cardFor(entry));
  updateCounter();
  if (!jobs.empty() && !std::exchange(heard_[category_], true) && Global::sounds)
    Global::sounds->play(kFactoryTabs[category_].sound, 0.5, 0.5);
  if (setCards(wanted)) guideLater(guide_);
}

DisplayObjectPtr FactoryScreenUI::cardFor(const FactoryEntry& entry) {
  if (!entry.job)
    return cardOf(fmt::format("{} {} {}", int(category_), entry.slotId, entry.extra),
                  [this, &entry] { return freeCard(entry); });
  if (const DisplayObjectPtr shown = cardOf(entry.job)) return shown;
  std::shared_ptr<SlotView> view;
  if (category_ == FACTORY_RECYCLING)
    view = make<RefiningSlotView>(RefinementSlot(entry.job.getData()));
  else
    view = make<ProductionSlotView>(entry.job);
  view->changed.connect(scope_, [this] { guideLater(guide_); });
  return view;
}

DisplayObjectPtr FactoryScreenUI::freeCard(const FactoryEntry& entry) {
  const FactoryTab& tab = kFactoryTabs[category_];
  const auto free = entry.extra ? make<FactoryEmptySlot>("station_factory_extra_plus",
                                                         "empty_extra_productionslot.text", true)
                                : make<FactoryEmptySlot>(tab.freeIcon, tab.freeLabel);
  free->name = entry.extra ? "temporary" : fmt::format("free{}", entry.slotId).c_str();
  free->onTriggered(scope_, [this, entry] { onAddSlotEvent(entry.slotId, entry.extra); });
  return free;
}

void FactoryScreenUI::onAddSlotEvent(int slotId, bool extra) {
  screenOptions.factoryScreen = {.selectedType = category_, .selectedSlotId = slotId, .isExtraSlot = extra};
  goTo(kFactoryTabs[category_].next);
}

void FactoryScreenUI::updateCounter() {
  if (category_ == FACTORY_RECYCLING) {
    counter_->update({"refining", "availablerefiningslots.text", "add_extra_refiningslot.title",
                      player.getExtraRefiningSlots(), player.getMostExtraRefiningSlots(),
                      [] { Global::requests->buyExtraRefiningSlot(); }, "onExtraRefiningSlotBought"});
  } else {
    counter_->update({"production", "availableproductionslots.text", "add_extra_productionslot.title",
                      player.getExtraProductionSlots(), player.getMostExtraProductionSlots(),
                      [] { Global::requests->buyExtraProductionSlot(); }, "onExtraProductionSlotBought"});
  }
}

}  // namespace quennary
