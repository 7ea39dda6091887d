#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/station/factory/catalogue_screens.h"
#include "game/station/factory/efficient_details.h"
#include "game/station/factory/factory_screen.h"
#include "game/station/factory/material_screen.h"
#include "game/station/factory/product_screen.h"
#include "game/station/factory/success_popup.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/station_ui.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

ProductionBlueprint sampleProduct() {
  return Global::basePlayer->part<StationData>().getProductionBlueprints("ship").at(0);
}

/// The hub with one of the tutorial's arrows.
Sample guideSample(std::string name, const char* step) {
  const auto open = [step] {
    StationUI::current()->openFromMain(ScreenId::FACTORY);
    StationUI::current()->getCurrentScreen()->tutorialEvent({ScreenId::FACTORY, step});
  };
  return {std::move(name), open, Sample::Where::station};
}

void addFactorySamples(Features& features) {
  constexpr auto kStation = Sample::Where::station;
  features.add(stationSample("factory.slots", ScreenId::FACTORY));
  features.add(stationSample("factory.materials", ScreenId::FACTORY_SELECT_MATERIAL));
  features.add(stationSample("factory.categories", ScreenId::FACTORY_CATEGORIES));
  features.add(stationSample("factory.products", ScreenId::FACTORY_SELECT_PRODUCT,
                             [](ScreenOptions& options, StationData&) {
                               options.factoryScreen.selectedCategory = {{.category = "ship"}};
                             }));
  features.add(stationSample("factory.product", ScreenId::FACTORY_PRODUCT_VIEW,
                             [](ScreenOptions& options, StationData&) {
                               options.factoryScreen.singleItem = sampleProduct().itemTypeId();
                             }));
  features.add(guideSample("factory.refining-guide", "markRefiningBtn"));
  features.add(Sample{"factory.produced",
                      [] { PopupManager::open<ProductionSuccessPopup>(sampleProduct().itemTypeId(), 1); },
                      kStation});
  features.add(Sample{"factory.details",
                      [] { PopupManager::open<EffiencyProductionDetailsPopup>(sampleProduct()); }, kStation});
  features.add(Sample{
      "factory.classic-details",
      [] { Global::gpuUI->get<UIEffiencyProductionDetails>().show(false, sampleProduct(), {}); }, kStation});
}

}  // namespace

void installFactory(Features& features) {
  features.add(stationScreen<FactoryScreenUI>(ScreenId::FACTORY));
  features.add(stationScreen<SelectRecyclingMaterialScreenUI>(ScreenId::FACTORY_SELECT_MATERIAL));
  features.add(stationScreen<FactoryProdCatScreenUI>(ScreenId::FACTORY_CATEGORIES));
  features.add(stationScreen<FactoryProductSelectScreenUI>(ScreenId::FACTORY_SELECT_PRODUCT));
  features.add(stationScreen<FactoryProductViewScreenUI>(ScreenId::FACTORY_PRODUCT_VIEW));
  addFactorySamples(features);
}

}  // namespace quennary
