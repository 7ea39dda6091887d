#pragma once

#include <string_view>

#include "base/scope.h"
#include "base/value.h"

namespace quennary {

class BasePlayer;
class StationData;
struct AllianceEvent;
template <class Event>
struct Notice;

/// Applies what the server says during a visit to the station's model, plays its sounds and raises the
/// model's notices. A refusal changes nothing: it raises REQUEST_REFUSED, and for some answers a notice of
/// their own. Messages that name a ship or slot which the model doesn't hold are dropped.
class StationUpdates {
 public:
  explicit StationUpdates(StationData& model);

 private:
  void route();
  void refuse(std::string_view answer, const Value& news);
  void playerUpdate(std::string_view message, const Value& news);
  void broadcastAllianceEvent(Notice<AllianceEvent> notice);

  // Ships and their shields: ship_updates.cpp
  void setActiveShip(const Value& news);
  void onShipSold(const Value& news);
  void onAmmoGradeChanged(const Value& news);
  void onAmmoLoaded(const Value& news);
  void onUnAmmoLoaded(const Value& news);
  bool setAmmoCount(const Value& news);
  void onStationWeaponInstalled(const Value& news);
  void onStationWeaponUnInstalled(const Value& news);
  void onGeneratorInstalled(const Value& news);
  void onGeneratorUninstalled(const Value& news);
  void onRobotInstalled(const Value& news);
  void onRobotUninstalled(const Value& news);
  void addRechargeProcess(const Value& news);
  void addRestoreProcess(const Value& news);
  void updateRechargeProcess(const Value& news);
  void updateRestoreProcess(const Value& news);
  void rechargeProcessEnd(const Value& news);
  void restoreProcessEnd(const Value& news);
  void shieldReady(const Value& news, const char* text, const char* sound);
  void restoreShipIntegrity(const Value& news);

  // Shop, factory, mining bots and upgrades: facility_updates.cpp
  void onShopItemBought(const Value& news);
  void onLockBoxUnlocked(const Value& news);
  void onStartProduction(const Value& news);
  void onStartRefine(const Value& news);
  void onBoostProduction(const Value& news);
  void onBoostRefine(const Value& news);
  void increaseRefiningYield(const Value& news);
  void onProductionCollected(const Value& news);
  void onRefiningCollected(const Value& news);
  void onExtraProductionSlotBought(const Value& news);
  void onExtraRefiningSlotBought(const Value& news);
  void onExtraMiningbotSlotBought(const Value& news);
  void addMiningProcess(const Value& news);
  void onCapacityIncreased(const Value& news);
  void onMiningBotSpedUp(const Value& news);
  void onMiningBotDamaged(const Value& news);
  void onMiningBotRepaired(const Value& news);
  void onMiningBotCollected(const Value& news);
  void onUpgradeItem(const Value& news);
  void onItemUpgraded(const Value& news);
  void turboUpgrade(const Value& news);
  void onTurboUpgradeTacticalClass(const Value& news);
  void onUpgradeFinished(const Value& news);
  void onShipLevelingStatusUpdate(const Value& news);
  void setExtraUpgradeSlot(const Value& news);
  void updateExtraUpgradeSlots(const Value& news);

  static void play(const char* sound, double delay = 0);

  StationData& model_;
  BasePlayer& player_;
  Scope scope_;
};

}  // namespace quennary
