#include "game/station/frame/station_updates.h"

#include "base/log.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/station/frame/station_data.h"

namespace quennary {
namespace {

constexpr Notice<AllianceEvent> kAllianceNotices[] = {
    AllianceEvent::JOINED,          AllianceEvent::LEAVED,       AllianceEvent::MEMBER_ADDED,
    AllianceEvent::MEMBER_KICKED,   AllianceEvent::KICKED,       AllianceEvent::MEMBER_REMOVED,
    AllianceEvent::MADE_FOUNDER,    AllianceEvent::MADE_MEMBER,  AllianceEvent::MADE_LEADER,
    AllianceEvent::DISSOLVE,        AllianceEvent::NEW_MESSAGE,  AllianceEvent::NEW_REQUEST,
    AllianceEvent::REQUEST_REMOVED, AllianceEvent::MESSAGE_LIST, AllianceEvent::STORAGE_LIST,
    AllianceEvent::SOLAR_UPDATE};

constexpr ServerMessage kPlayerValues[] = {"onUpdateSolar", "onUpdateCredits", "onUpdateXP", "onUpdateDP"};

}  // namespace

StationUpdates::StationUpdates(StationData& model) : model_(model), player_(model.player_) {
  route();
  for (const ServerMessage message : kPlayerValues)
    Global::server->addExtensionListener(
        scope_, message, [this, message](const Value& news) { playerUpdate(message.name(), news); });
  for (const Notice<AllianceEvent> notice : kAllianceNotices)
    Global::dispatcher->addEventListener(scope_, notice, [this, notice] { broadcastAllianceEvent(notice); });
}

void StationUpdates::route() {
  struct Route {
    ServerMessage message;
    void (StationUpdates::*apply)(const Value&) = nullptr;  // none where only a refusal matters here
  };
  using U = StationUpdates;
  static constexpr Route kRoutes[] = {
      {"onChangeActiveShip", &U::setActiveShip},
      {"onShipSold", &U::onShipSold},
      {"onAmmoGradeChanged", &U::onAmmoGradeChanged},
      {"onAmmoLoadedToShip", &U::onAmmoLoaded},
      {"onAmmoUnloadedFromShip", &U::onUnAmmoLoaded},
      {"onWeaponInstalled", &U::onStationWeaponInstalled},
      {"onWeaponUninstalled", &U::onStationWeaponUnInstalled},
      {"onGeneratorInstalled", &U::onGeneratorInstalled},
      {"onGeneratorUninstalled", &U::onGeneratorUninstalled},
      {"onRobotInstalled", &U::onRobotInstalled},
      {"onRobotUninstalled", &U::onRobotUninstalled},
      {"onRechargeProcessStarted", &U::addRechargeProcess},
      {"onRestoreProcessStarted", &U::addRestoreProcess},
      {"onTurboRechargeProcess", &U::updateRechargeProcess},
      {"onTurboRestoreProcess", &U::updateRestoreProcess},
      {"onRechargeProcessEnd", &U::rechargeProcessEnd},
      {"onRestoreProcessEnd", &U::restoreProcessEnd},
      {"onRestoreShipIntegrity", &U::restoreShipIntegrity},
      {"onItemBoughtFromShop", &U::onShopItemBought},
      {"onLockboxUnlocked", &U::onLockBoxUnlocked},
      {"onProduceItem", &U::onStartProduction},
      {"onRefineMaterial", &U::onStartRefine},
      {"onTurboProduce", &U::onBoostProduction},
      {"onTurboRefine", &U::onBoostRefine},
      {"onYieldIncreased", &U::increaseRefiningYield},
      {"onCollectProductionResult", &U::onProductionCollected},
      {"onCollectRefiningResult", &U::onRefiningCollected},
      {"onExtraProductionSlotBought", &U::onExtraProductionSlotBought},
      {"onExtraRefiningSlotBought", &U::onExtraRefiningSlotBought},
      {"onExtraMiningBotSlotBought", &U::onExtraMiningbotSlotBought},
      {"onMiningBotProcessStarted", &U::addMiningProcess},
      {"onCapacityIncreased", &U::onCapacityIncreased},
      {"onMiningBotProcessSpeededUp", &U::onMiningBotSpedUp},
      {"onMiningBotDamaged", &U::onMiningBotDamaged},
      {"onMiningBotRepaired", &U::onMiningBotRepaired},
      {"onMiningBotProcessCollected", &U::onMiningBotCollected},
      {"onUpgradeItem", &U::onUpgradeItem},
      {"onItemUpgraded", &U::onItemUpgraded},
      {"onTurboUpgrade", &U::turboUpgrade},
      {"onTurboUpgradeTacticalClass", &U::onTurboUpgradeTacticalClass},
      {"onUpgradeFinished", &U::onUpgradeFinished},
      {"onShipLevelingStatusUpdate", &U::onShipLevelingStatusUpdate},
      {"OnTemporaryUpgradeSlotBought", &U::setExtraUpgradeSlot},
      {"onUpdateExtraUpgradeSlots", &U::updateExtraUpgradeSlots},
      {"onItemSold"},
      {"onTemporaryProductionSlotBought"},
      {"onTemporaryRefiningSlotBought"},
      {"onTransferCollected"},
      {"onProduceAllianceItem"},
  };
  for (const Route& route : kRoutes)
    Global::server->addExtensionListener(scope_, route.message, [this, &route](const Value& news) {
      // What the server says of its own accord has no word of success.
      if (refuses(news)) return refuse(route.message.name(), news);
      if (!route.apply) return;
      StationData& model = model_;  // whoever hears of it may end the visit, and this object with it
      (this->*route.apply)(news);
      model.dispatch(StationDataEvents::CHANGED);
    });
}

void StationUpdates::refuse(std::string_view answer, const Value& news) {
  logInfo("stationData", "refused: {}", answer);
  // Whoever hears of it may end the visit, and this object with it.
  StationData& model = model_;
  if (answer == "onItemBoughtFromShop") model.dispatch(StationDataEvents::ITEM_BOUGHT_FAILED, news);
  if (answer == "onAmmoLoadedToShip") model.dispatch(StationDataEvents::AMMO_LOADING_FAILED);
  if (answer == "onAmmoUnloadedFromShip") model.dispatch(StationDataEvents::AMMO_UNLOADING_FAILED);
  if (answer == "onYieldIncreased") model.dispatch(StationDataEvents::ON_REFINE_YIELD);
  if (answer == "onUpgradeItem" || answer == "onItemUpgraded" || answer == "OnTemporaryUpgradeSlotBought")
    model.dispatch(StationDataEvents::UPGRADE_FAILED, news);
  model.dispatch(StationDataEvents::REQUEST_REFUSED, answer);
}

void StationUpdates::playerUpdate(std::string_view message, const Value& news) {
  Value named = news.clone();
  named.set("cmd", message);
  model_.dispatch(StationDataEvents::PLAYER_UPDATE, named);
}

void StationUpdates::broadcastAllianceEvent(Notice<AllianceEvent> notice) { model_.dispatch(notice); }

void StationUpdates::play(const char* sound, double delay) {
  if (Global::sounds) Global::sounds->play(sound, SoundManager::MID_VOLUME, delay);
}

}  // namespace quennary
