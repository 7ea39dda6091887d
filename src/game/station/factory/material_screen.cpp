#include "game/station/factory/material_screen.h"

#include <fmt/format.h>

#include <ranges>

#include "base/words.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/rented_packs.h"
#include "game/station/factory/products.h"
#include "game/station/frame/station_controller.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/station_ui.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/pay/server_request.h"

namespace quennary {

SelectRecyclingMaterialScreenUI::SelectRecyclingMaterialScreenUI() {
  setHeading("refining_materialselection.title", "refining_materialselection.desc");
  follow(scope_, [this] { showMaterials(); });
  stationData.addEventListener(scope_, StationDataEvents::START_REFINE, [this] {
    const int chosen = screenOptions.factoryScreen.selectedSlotId;
    if (firstWith(stationData.getRefinementSlots(), &RefinementSlot::slotId, chosen)) goBack();
  });
}

void SelectRecyclingMaterialScreenUI::showMaterials() {
  std::vector<DisplayObjectPtr> materials;
  const bool halved = player.part<RentController>().isActive(Rentables::PRODUCTION_HERO);
  for (const RefinementBlueprint& recipe : stationData.getRefinementBlueprints() | std::views::reverse) {
    const int id = recipe.getSourceItemId(), amount = stationData.getInventory().getItem(id).amount;
    if (amount > 0)
      materials.push_back(
          cardOf(fmt::format("{} {} {}", id, amount, halved), [&] { return createCard(recipe, halved); }));
  }
  // The last material that goes into the refinery leaves together with this page.
  if (materials.empty() && !cards().empty()) return;
  setCards(materials, "refining_materialselection.empty");
}

int SelectRecyclingMaterialScreenUI::yieldOf(const RefinementBlueprint& recipe) const {
  return refinedAmount(stationData.getInventory().getItem(recipe.getSourceItemId()).amount,
                       recipe.getRefiningMaxVolume(), std::lround(recipe.getRefiningRate() * 100));
}

DisplayObjectPtr SelectRecyclingMaterialScreenUI::createCard(const RefinementBlueprint& recipe, bool halved) {
  const InventoryItem raw = stationData.getInventory().getItem(recipe.getSourceItemId());
  const int amount = yieldOf(recipe);
  const auto card = make<LayoutGroup>();
  card->name = fmt::format("item{}", raw.id).c_str();
  dressCard(*card, "factory_product_item_bg");
  card->add(cardTitle(raw.itemType->name + ".name"));
  addCardStage(*card, raw.id);
  card->add(cardFact("station.inventory.text", Utils::numberFormat(raw.amount)));

  const auto result = make<LayoutGroup>(row(2, {}, Vertical::middle, Align::right));
  result->setSize(110, 36);
  result->add(make<ItemPicture>(ItemPicture::SMALL, recipe.getResultItemId()))->setSize(48, 36);
  result->add(theme::label(Utils::numberFormat(amount), theme::heading(21, theme::kGold)));
  card->add(cardFact("station.refine_amount.text", result));
  card->add(cardFact("station.duration.text",
                     Utils::timeToCountDown(recipe.getRefiningTime(amount) * (halved ? 500.0 : 1000.0)),
                     factoryTimeColor()));

  const auto button =
      card->add(stationButton("refine", "station.refine_button.text", theme::Role::choice, kCardInside, 60));
  if (amount == 0) turnOff(*button, "station.production_red_info.text");
  button->onTriggered(
      scope_, [this, recipe, pressed = button.get()] { startRefine(recipe, pressed->shared_from_this()); });
  return card;
}

void SelectRecyclingMaterialScreenUI::startRefine(const RefinementBlueprint& recipe,
                                                  const DisplayObjectPtr& button) {
  const FactoryOptions& slot = screenOptions.factoryScreen;
  const std::string material = player.getItemType(recipe.getResultItemId()).name;
  ServerRequest start{.button = button,
                      .send =
                          [=, this] {
                            stationController.startRefineMaterial(slot.selectedSlotId, recipe.getId(),
                                                                  yieldOf(recipe), slot.isExtraSlot,
                                                                  material);
                          },
                      .answer = "onRefineMaterial",
                      .about = slot.selectedSlotId};
  if (slot.isExtraSlot) {
    start.price = Price::byName("turbo_refining_price_" + lowerCase(material));
    if (start.price) start.price->currency = Currency::solar;
    if (start.price && !checkFunds(*start.price)) return;
    start.title = "refine_with_temp_slot.title";
    start.description = "refine_with_temp_slot.desc";
    start.product = "refine_with_temp_slot.name";
    start.okText = "usetempslot_pay_button.name";
  }
  sendRequest(scope_, std::move(start));
}

void SelectRecyclingMaterialScreenUI::tutorialEvent(const TutorialStep& step) {
  if (step.nameScreen != ScreenId::FACTORY_SELECT_MATERIAL || step.data != "clickRecycleBTN") return;
  Global::engine->clock.after(scope_, kTutorialPause, [this] {
    if (cards().empty()) return StationUI::current()->markLeaveStationBtn("tutorialarrow.backbutton.text");
    const auto& first = static_cast<const Container&>(*cards().front());
    pointTo(arrow_, "tutorialarrow.selectmoonstone.text", *this, first.child("refine"));
  });
}

}  // namespace quennary
