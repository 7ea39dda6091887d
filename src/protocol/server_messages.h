#pragma once

#include <cstddef>
#include <cstdint>
#include <iterator>
#include <optional>
#include <string_view>

namespace quennary {

/// Every message of the game that the server sends by name, misspelt ones included: so they travel.
inline constexpr std::string_view kServerMessages[] = {
    // Connection, batches, combat actions and server notices
    "onLogin", "onPing", "onNewCombinedMessage", "onDoAction", "onServerwideMessage", "onDayChangedMessage",
    "onServiceAction", "onDeltaID",
    // Player state, currencies, discounts, rewards and rented packs
    "onPlayerInfo", "onUpdateXP", "onUpdateDP", "onUpdateSolar", "onUpdateCredits", "onTutorialActive",
    "onRobotTimeEnded", "onNewDiscount", "onRemoveDiscount", "onLoginAwardPackAwarded", "onBetaSolarAward",
    "onNewRentItem", "onPackEncashed", "onVideoAdWatched",
    // Account
    "onFacebookLoginSet", "onPasswordSet",
    // Domination points and generators
    "onDpStatuses", "onDpStatusNullified", "onDominationPointsAdded", "onDpRewardAwarded",
    "onTotalDominationBonusRewarded", "onPlayerAddedToGenerator", "onPlayerRemovedFromGenerator",
    "onAllianceBarrierBreached", "onFactionBarrierBreached",
    // Sectors, jumpgates, storms and the world map
    "onSectorList", "onSectorInfo", "onChangeInfoSector", "onSectorPlayerCount", "onSlotsReset",
    "onJumpgateConnectionsList", "onSendJumpgateDecodingStarted", "onSendJumpgateOpened",
    "onSendJumpgateClosed", "onNewStorm", "onStormVanished", "onNewStormEye", "onStormEyeVanished",
    "onFactionDistributionInfo", "onShipsInSolarSystemInfo", "onLocationInfoOfPlayer",
    // Entities and areas in the sector
    "onSetShip", "onAddShip", "onAddOtherShips", "onRemoveShip", "onRemoveAllShips", "onMoveShip",
    "onChangeAngle", "onChangeLookAtTarget", "onUpdateShip", "onUpdateShipShield", "onShipIsReady",
    "onAfterburnerUsed", "onPlayerTeleported", "onChangeNick", "onSetPictureVisible", "onSetJumpgate",
    "onDropboxCreated", "onDropboxOpened", "onSlowAreaEnter", "onSlowAreaExit", "onAsteroidsAreaEnter",
    "onAsteroidsAreaExit", "onInvisibilityAreaEnter", "onInvisibilityAreaExit", "updateMistShipsList",
    // Targets, combat results and death
    "onSetTarget", "onUnsetTarget", "onSetTargetMissed", "onShipActivityStatistic", "onResetShipAfterDeath",
    "onUpdatePVPStatus",
    // Cargo
    "onPutCargoCan", "onRemoveCargoCan", "onUpdateCargoCan", "onUpdateShipCargo", "onUnloadCargo",
    // Station entry and exit
    "onEnterStation", "onLeaveStation", "onDock",
    // Hangar, fitting, repairs and upgrades
    "onChangeActiveShip", "onNewShipInHangar", "onShipSold", "onItemSold", "onWeaponInstalled",
    "onWeaponUninstalled", "onAmmoLoadedToShip", "onAmmoUnloadedFromShip", "onAmmoGradeChanged",
    "onGeneratorInstalled", "onGeneratorUninstalled", "onRobotInstalled", "onRobotUninstalled",
    "onRestoreShipIntegrity", "onRechargeProcessStarted", "onRechargeProcessEnd", "onTurboRechargeProcess",
    "onRestoreProcessStarted", "onRestoreProcessEnd", "onTurboRestoreProcess", "onShipUpgraded",
    "onWeaponUpgraded", "onItemUpgraded", "onShipBlueprintChanged", "onUpgradeItem", "onTurboUpgrade",
    "onTurboUpgradeTacticalClass", "onUpgradeFinished", "OnTemporaryUpgradeSlotBought",
    "onUpdateExtraUpgradeSlots", "onExtraUpdateSlotsUpdate", "onShipLevelingStatusUpdate",
    // Factory
    "onProduceItem", "onProductionFinshed", "onCollectProductionResult", "onTurboProduce", "onRefineMaterial",
    "onRefiningFinshed", "onCollectRefiningResult", "onTurboRefine", "onYieldIncreased",
    "onExtraProductionSlotBought", "onExtraRefiningSlotBought", "onTemporaryProductionSlotBought",
    "onTemporaryRefiningSlotBought",
    // Mining bots
    "onMiningBotProcessStarted", "onMiningBotProcessSpeededUp", "onMiningBotProcessCollected",
    "onMiningBotProcessFinished", "onMiningBotDamaged", "onMiningBotRepaired", "onCapacityIncreased",
    "onExtraMiningBotSlotBought",
    // Shop, storage and lock boxes
    "onItemBoughtFromShop", "onUpdateStationInventory", "onLockboxUnlocked",
    // Outposts, pirate waves, transfers and owner fees
    "onOutpostConstructionStarted", "onOutpostConstructionFinished", "onOutpostConstructionSpeededUp",
    "onSpeedUpConstruction", "onOutpostUpgradeStarted", "onOutpostUpgradeSpeededUp",
    "onOutpostUpgradeFinished", "onOutpostUnderAttack", "onOutpostDestroyed", "onWaveBegins", "onWaveCleared",
    "onAllWavesCleared", "onTransferToStation", "onSpeedUpTransfer", "onTransferFinished",
    "onTransferCollected", "onTransfersCancelled", "onExtraTransferSlotBought",
    "onTemporaryTransferSlotBought", "onTransferFee", "onOwnerFeeCollected", "onOwnerFeesCancelled",
    "onOwnerFeeSlotsFull",
    // Battlestars
    "onClaminingStarted", "onSystemClaimed", "onConstructionSiteUnderAttack",
    "onBattleStationConstructionSiteDestroyed", "onBattleStationUnderAttack", "onBattleStationDestroyed",
    // Fight groups, help requests and nudges
    "onFightgroupList", "onNotStartedFightgroups", "onFightgroupInformation", "onFightgroupCreated",
    "onFightgroupDissolved", "onShipAddedToFightgroup", "onShipRemovedFromFightgroup",
    "onKickedFromFightgroup", "onFightgroupLeaderChanged", "onFightgroupObjectiveChanged",
    "onFightgroupGoalCompleted", "onFightgroupMinPlayersChanged", "onFightgroupEnteredSector",
    "onFightgroupExitedSector", "onInvitationRequest", "onInvitationRequestAccepted",
    "onInvitationRequestDeclined", "onInvitationOffer", "onInvitationOfferAccepted",
    "onInvitationOfferDeclined", "onUpcomingGroupJump", "onGroupJumpDelayed", "onHelpRequested",
    "onHelpRequests", "onHelpRequestAccepted", "onHelpRequestCancelled", "onHelpRequestSended",
    "onNudgeSended", "onDirectLoginReceived", "onDirectLoginReward",
    // PvE instances
    "pve_instance_data", "pve_instance_mission_info", "pve_instance_wave_spawned",
    "pve_instance_mission_success", "pve_instance_success", "pve_instance_failed", "onSpectatorTimerStarted",
    "onUpdatePvEInstanceTickets",
    // PvP matches and rankings
    "pvp_match_ended", "pvp_fight_log_data", "pvp_time_left", "onRefusedAddToGroup", "onSendGlobalRanking",
    "onSendDailyRanking", "onSendWeekRanking", "onSendMonthRanking", "onSendOwnRanking",
    "onSendLeagueRanking", "onSendOwnLeagueRanking", "onAllianceRankingWeekly", "onAllianceRankingGlobal",
    "onOwnAllianceRanking", "getAllianceWeekRanking", "getAllianceGlobalRanking",
    // Faction alerts
    "onFactionAlert", "onFactionAlertStatus", "onFactionAlertEnded", "onFactionAlertCollected",
    // Alliances
    "onAllianceCreated", "onAllianceDissolved", "onAllAlliancesList", "onCompleteAllianceInformation",
    "onSmallAllianceInformation", "onAllianceMemberInformation", "onMemberAdded", "onMemberRemoved",
    "onMemberKicked", "onMemberIsOnline", "onMemberIsOffline", "onLeaderAssigned", "onLeaderDeposed",
    "onFounderChanged", "onDescriptionChanged", "onInvitationTypeChanged", "onMinDPChanged", "onMessageSend",
    "onAllianceMessages", "onAllianceInvitationRequested", "onAllianceInvitationAccepted",
    "onAllianceInvitationDeclined", "onInvitationRequested", "onUpdateAllianceSolar",
    "onUpdateAllianceInventory", "onAllianceInventoryRequested", "onProduceAllianceItem",
    // Stories, missions, tasks and NPC talk
    "onNewStory", "onNewStoryMission", "onStoryTaskProgress", "onStoryTaskFinished", "onStoryMissionFinished",
    "onStoryFinished", "onMissionRewardCollected", "onSkippedTask", "onMissionProposal", "onMissionAccepted",
    "onMissionStart", "onMissionStop", "onQuestUpdate", "onQuestFinished", "onMissionFinished",
    "onMissionCanceled", "onTask", "onNPCMessage", "onNPCComment",
    // Achievements
    "onAchievementStatus", "onUpdateAchievementStatus", "onSetAchievementGoal", "onSetDisplayAchievement",
    "onSkipAchievement", "onAchievementRewardCollected", "onAchivementProposal"};

/// One of kServerMessages. Written out at a call (`"onUpdateSolar"`), it is looked up when the program is
/// built, so a name that doesn't exist doesn't compile.
class ServerMessage {
 public:
  consteval ServerMessage(const char* name) : place_(placeOf(name)) {}

  /// For names that arrive.
  static std::optional<ServerMessage> known(std::string_view name);

  constexpr std::string_view name() const { return kServerMessages[place_]; }
  constexpr size_t place() const { return place_; }
  friend constexpr bool operator==(ServerMessage a, ServerMessage b) = default;

 private:
  struct Place {
    uint16_t place;
  };
  constexpr explicit ServerMessage(Place place) : place_(place.place) {}
  static constexpr uint16_t placeOf(std::string_view name) {
    for (uint16_t place = 0; place < std::size(kServerMessages); ++place)
      if (kServerMessages[place] == name) return place;
    throw "the server sends no message of this name";
  }

  uint16_t place_;
};

}  // namespace quennary
