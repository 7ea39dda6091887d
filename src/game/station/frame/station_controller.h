#pragma once

#include <memory>
#include <string>

namespace quennary {

class BasePlayer;
class ShipObject;
class StationData;
class StationUpdates;

/// Everything that a screen can ask of the server while the player is docked. No command has a result: the
/// outcome reaches the model, which raises StationDataEvents. There is one for each visit, and the model
/// follows the station's messages for as long as it lives.
class GpuStationController {
 public:
  explicit GpuStationController(StationData& model);
  ~GpuStationController();

  // Factory. An extra slot is bought for this one use, just before the work starts.
  void startProduction(int slotId, int bluePrintId, int productionType, bool buyExtraSlot = false);
  void startRefineMaterial(int slotId, int bluePrintId, int amount, bool buyExtraSlot = false,
                           const std::string& materialName = {});
  void boostProductionSlot(int slotId);
  void boostRefiningSlot(int slotId);
  void increaseRefiningYield(int slotId);
  void collectRefiningSlot(int slotId);
  void collectProductionSlot(int slotId);

  // Mining bots
  void sendMiningBot(int slotId, int blueprintId);
  void collectMiningBot(int slotId);
  void buyExtraSlotMiningBot();
  void increaseCapacityMiningBot(int slotId);
  void turboProcessMiningBot(int slotId);
  void repairMiningBot(int slotId);

  // Ships. Installing first takes out what is in the slot.
  void changeShip(int shipId);
  void sellShip(int shipId);
  void loadAmmoToShip(int shipId, int ammoId, int amount);
  void unLoadAmmoToShip(int shipId, int ammoId, int amount);  ///< whatever the sign of the amount
  /// For "energy", "missile" or "repairkit".
  void setAmmoGrade(int shipId, const std::string& ammoType, int ammoGrade);
  /// Choosing the weapon that is fitted only takes it out.
  void changeWeapon(int shipId, int currentSlot, int itemTypeId);
  void uninstallWeapon(int shipId, int currentSlot);
  void installShipGenerator(int shipId, int itemTypeId, int slotIndex);
  void uninstallShipGenerator(int generatorTypeId, int shipId);
  void installShipRobot(int shipId, int robotId, int slotIndex);
  void uninstallShipRobot(int shipId, int robotId, int slotIndex);
  void speedUpRecharging(int processId);
  void speedUpRestore(int processId);

  // Upgrades. The item type of a ship stands for its tactical class.
  void upgradeItem(int itemTypeId);
  void turboUpgradeItem(int itemTypeId);
  void buyTemporaryUpgradeSlot();

  // Shop
  void buyItemFromShop(int shopItemId, int amount = 1);
  void unlockLockbox(int blueprintId);

  // Alliances, which the server knows by their names. Some changes are announced in the alliance's chat.
  void allianceCreate(const std::string& name, const std::string& description, int minDp, int type);
  void allianceJoin(const std::string& alliance);
  void allianceRequestInvite(const std::string& alliance);
  void allianceLeave(const BasePlayer& player);
  /// What a player has typed; it can't pass for an announcement.
  void allianceSendMessage(const std::string& message, const std::string& alliance);
  void allianceChangeDescription(const std::string& description, const std::string& alliance);
  void allianceChangeInvitationType(const std::string& type, const std::string& alliance);
  void allianceChangeMinDP(int minDp, const std::string& alliance);
  void allianceRequestMessages(const std::string& alliance);
  void allianceInvitationAccept(const std::string& alliance, int memberId);
  void allianceInvitationDecline(const std::string& alliance, int memberId);
  void allianceMemberMakeFounder(int userId, const std::string& userName, const std::string& alliance);
  void allianceMemberMakeLeader(int userId, const std::string& userName, const std::string& alliance);
  void allianceMemberMakeMember(int userId, const std::string& userName, const std::string& alliance);
  void allianceMemberMakeKick(int userId, const std::string& userName, const std::string& alliance);
  void allianceDissolve(const std::string& alliance);

 private:
  StationData& model_;
  std::unique_ptr<StationUpdates> updates_;
};

}  // namespace quennary
