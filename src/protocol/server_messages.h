#pragma once

#include <cstddef>
#include <cstdint>
#include <iterator>
#include <optional>
#include <string_view>

namespace quennary {

/// The names of all messages of the protocol, misspelt ones included: so they travel.
inline constexpr std::string_view kServerMessages[] = {
    // Connection, batches, combat actions and server notices
    "onLogin", "onPing", "onNewCombinedMessage", "onDoAction", "onServerwideMessage", "onDayChangedMessage",
    "onServiceAction", "onDeltaID",
    // Player state, currencies, discounts, rewards and rented packs
    "onPlayerInfo", "onUpdateXP", "onUpdateDP", "onUpdateSolar", "onUpdateCredits", "onTutorialActive",
    "onRobotTimeEnded", "onNewDiscount", "onRemoveDiscount", "onLoginAwardPackAwarded", "onNewRentItem",
    "onPackEncashed",
    // Account
    "onFacebookLoginSet", "onPasswordSet",
    // Domination points and generators
    "onDpStatuses", "onDpStatusNullified", "onDominationPointsAdded", "onDpRewardAwarded",
    "onPlayerAddedToGenerator",
    // Sectors, jumpgates, storms and the world map
    "onSectorList", "onSectorInfo", "onChangeInfoSector", "onSlotsReset", "onJumpgateConnectionsList",
    "onSendJumpgateDecodingStarted", "onSendJumpgateOpened", "onSendJumpgateClosed", "onNewStorm",
    "onStormVanished", "onNewStormEye", "onStormEyeVanished",
    // Entities and areas in the sector
    "onSetShip", "onAddShip", "onAddOtherShips", "onRemoveShip", "onRemoveAllShips", "onMoveShip",
    "onChangeAngle", "onUpdateShip", "onUpdateShipShield", "onShipIsReady", "onAfterburnerUsed",
    "onPlayerTeleported", "onChangeNick", "onSetPictureVisible", "onSetJumpgate", "onDropboxCreated",
    "onDropboxOpened", "onSlowAreaEnter", "onSlowAreaExit", "onAsteroidsAreaEnter", "onAsteroidsAreaExit",
    "onInvisibilityAreaEnter", "onInvisibilityAreaExit", "updateMistShipsList",
    // Targets, combat results and death
    "onSetTarget", "onUnsetTarget", "onSetTargetMissed", "onShipActivityStatistic", "onResetShipAfterDeath",
    // Cargo
    "onPutCargoCan", "onRemoveCargoCan", "onUpdateShipCargo", "onUnloadCargo",
    // Station entry and exit
    "onEnterStation", "onLeaveStation",
    // Hangar, fitting, repairs and upgrades
    "onChangeActiveShip", "onNewShipInHangar", "onShipSold", "onItemSold", "onWeaponInstalled",
    "onWeaponUninstalled", "onAmmoLoadedToShip", "onAmmoUnloadedFromShip", "onAmmoGradeChanged",
    "onGeneratorInstalled", "onGeneratorUninstalled", "onRobotInstalled", "onRobotUninstalled",
    "onRechargeProcessStarted", "onRechargeProcessEnd", "onTurboRechargeProcess", "onRestoreProcessStarted",
    "onRestoreProcessEnd", "onTurboRestoreProcess", "onUpgradeItem", "onTurboUpgrade",
    "onTurboUpgradeTacticalClass", "onUpgradeFinished", "OnTemporaryUpgradeSlotBought",
    "onUpdateExtraUpgradeSlots", "onShipLevelingStatusUpdate",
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
    "onOutpostUpgradeStarted", "onOutpostUpgradeSpeededUp", "onOutpostUpgradeFinished",
    "onOutpostUnderAttack", "onOutpostDestroyed", "onWaveBegins", "onWaveCleared", "onAllWavesCleared",
    "onTransferToStation", "onSpeedUpTransfer", "onTransferFinished", "onTransfersCancelled",
    "onExtraTransferSlotBought", "onTemporaryTransferSlotBought", "onTransferFee", "onOwnerFeeCollected",
    "onOwnerFeesCancelled",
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
    "pvp_match_ended", "pvp_fight_log_data", "onRefusedAddToGroup", "onSendGlobalRanking",
    "onSendDailyRanking", "onSendWeekRanking", "onSendMonthRanking", "onSendOwnRanking",
    "onSendLeagueRanking", "onSendOwnLeagueRanking", "onAllianceRankingWeekly", "onOwnAllianceRanking",
    "getAllianceWeekRanking",
    // Faction alerts
    "onFactionAlert", "onFactionAlertStatus", "onFactionAlertEnded", "onFactionAlertCollected",
    // Alliances
    "onAllianceCreated", "onAllianceDissolved", "onAllAlliancesList", "onCompleteAllianceInformation",
    "onSmallAllianceInformation", "onAllianceMemberInformation", "onMemberAdded", "onMemberRemoved",
    "onMemberKicked", "onMemberIsOnline", "onMemberIsOffline", "onLeaderAssigned", "onLeaderDeposed",
    "onFounderChanged", "onDescriptionChanged", "onInvitationTypeChanged", "onMinDPChanged", "onMessageSend",
    "onAllianceMessages", "onAllianceInvitationRequested", "onAllianceInvitationAccepted",
    "onAllianceInvitationDeclined", "onUpdateAllianceSolar", "onUpdateAllianceInventory",
    "onAllianceInventoryRequested",
    // Stories, missions, tasks and NPC talk
    "onNewStory", "onNewStoryMission", "onStoryTaskProgress", "onStoryTaskFinished", "onStoryMissionFinished",
    "onStoryFinished", "onMissionRewardCollected", "onSkippedTask", "onNPCComment",
    // Achievements
    "onAchievementStatus", "onUpdateAchievementStatus", "onSetAchievementGoal", "onSetDisplayAchievement",
    "onSkipAchievement", "onAchievementRewardCollected",
    // This server never sends the rest. Clients would follow these five, but there are no videos to watch,
    // repairs and upgrades end with messages named above, transfers arrive by themselves, and alliances
    // produce nothing.
    "onVideoAdWatched", "onRestoreShipIntegrity", "onItemUpgraded", "onTransferCollected",
    "onProduceAllianceItem",
    // Nothing follows these.
    "onBetaSolarAward", "onTotalDominationBonusRewarded", "onPlayerRemovedFromGenerator",
    "onAllianceBarrierBreached", "onFactionBarrierBreached", "onSectorPlayerCount",
    "onFactionDistributionInfo", "onShipsInSolarSystemInfo", "onLocationInfoOfPlayer", "onChangeLookAtTarget",
    "onUpdatePVPStatus", "onUpdateCargoCan", "onDock", "onShipUpgraded", "onWeaponUpgraded",
    "onShipBlueprintChanged", "onExtraUpdateSlotsUpdate", "onSpeedUpConstruction", "onOwnerFeeSlotsFull",
    "onClaminingStarted", "onSystemClaimed", "onConstructionSiteUnderAttack",
    "onBattleStationConstructionSiteDestroyed", "onBattleStationUnderAttack", "onBattleStationDestroyed",
    "pvp_time_left", "onAllianceRankingGlobal", "getAllianceGlobalRanking", "onInvitationRequested",
    "onMissionProposal", "onMissionAccepted", "onMissionStart", "onMissionStop", "onQuestUpdate",
    "onQuestFinished", "onMissionFinished", "onMissionCanceled", "onTask", "onNPCMessage",
    "onAchivementProposal"};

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
