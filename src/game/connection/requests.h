#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "game/connection/smartfox_manager.h"

namespace quennary {

/// A fight group as its founder describes it.
struct NewFightgroup {
  std::string name;
  std::string goal;      ///< key of the objective's name
  std::string location;  ///< a sector, or anywhere
  bool isPrivate = false;
  int maxPlayers = 1;
  int goalType = 1;
  int minTanks = 0, minSupports = 0, minFighters = 0;
  std::string pvpType;
  bool isBeginner = false;
};

/// The player's choice of push notifications.
struct NotificationSwitches {
  bool factionAlert = true, factionAlertSound = true, recharge = true, rechargeSound = true;
  bool repair = true, repairSound = true, refining = true, refiningSound = true;
  bool production = true, productionSound = true, outpost = true, outpostSound = true;
  bool memberOnline = true, transfer = true, transferSound = true;
};

/// Every request that the client makes of the game, one row each: its name and parameters for callers, the
/// server's name for it, who answers it, and the values in the order in which they are sent. Answers come as
/// messages of the server. zone() asks the whole game, room() the sector that the player is in, or the whole
/// game between sectors, and joined() only asks while there is a sector.
class SFSExtensionSender {
 public:
  /// What requests need to know of the world.
  struct Place {
    bool world = false;    ///< without one, rooms are not asked at all
    int room = -1;         ///< of the sector on the game server
    bool entered = false;  ///< a sector is current
  };
  SFSExtensionSender(SmartfoxManager& server, std::function<Place()> place, std::string version)
      : server_(server), place_(std::move(place)), version_(std::move(version)) {}

  /// A group is about to be founded; true for those of an instance.
  Signal<const NewFightgroup&, bool> fightgroupCreated;

  // Flying and fighting
  /// The one request that goes unsigned, several times a second. The time is the server's.
  void moveShipTo(int x, int y, double t, int isStop = 0, Text sector = "0");
  void stop() { room("stopShip"); }
  /// The angle is sent in 48 steps per turn.
  void changeAngle(int angle) { joined("changeAngle", {angle}); }
  void useAfterburner(int x, int y) { joined("useAfterburner", {x, y}); }
  void setTargetAndStartAutofire(int target, int slot) { room("setTargetAndStartAutofire", {target, slot}); }
  void setMissingAndStartAutofire(int target, int angle, int slot) {
    room("setMissingAndStartAutofire", {target, angle, slot});
  }
  void unsetTarget(int target) { room("unsetTarget", {target}); }
  void fire(int slot) { room("doAction", {slot}); }
  void doActionOnXY(int slot, int x, int y) { room("doActionOnXY", {slot, x, y}); }
  void startAutofiring(int slot) { room("startAutofiring", {slot}); }
  void stopCurrentAutofiring() { room("stopAutofiring"); }
  void changeAmmo(int slot, int ammoType) { room("changeAmmoType", {slot, ammoType}); }
  void explodeKamikaze(int npc) { room("explodeKamikaze", {npc}); }
  void inflictProjectileDamage(int projectile, int robot = -1) {
    joined("inflictProjectileDamage", {projectile, robot});
  }
  void inflictStormEyeDamage(int stormEye) { joined("inflictStormEyeDamage", {stormEye}); }
  void inflictFlamethrowerDamage(int attacker) { joined("inflictFlamethrowerDamage", {attacker}); }

  // Readiness, jumps, stations and cargo
  void setShipReady() { room("setShipReady"); }
  void setShipNotReady() { room("setShipNotReady", {"0"}); }
  void extendShipNotReadyTime(int seconds) { joined("extendShipNotReadyTime", {seconds}); }
  void resetShipAfterDeath() { room("resetShipAfterDeath"); }
  void enterStation() { zone("enterStation"); }
  void leaveStation() { zone("leaveStation"); }
  /// The price is 0 for a free jump, and -1 when there is none to name.
  void useSectorJumpgate(int sector = -1, int price = 0) { room("useJumpgate", {sector, price}); }
  void joinRoom(Text sector) { zone("joinRoom", {sector}); }
  void getSectorInfo() { zone("getSectorInfo"); }
  void getPlayerCount() { zone("getPlayerCount"); }
  void openDropbox() { room("openDropbox"); }
  void unloadCargoToStation(int itemType, int amount) { room("unloadCargoToStation", {itemType, amount}); }
  /// Amounts by item type id; -1 stands for a new box.
  void dropShipCargo(const Value& cargo, int box = -1);

  // Fitting, hangar and upgrades
  void installWeapon(int ship, int slot, int weapon) { zone("installWeapon", {ship, weapon, slot, weapon}); }
  void uninstallWeapon(int ship, int slot) { zone("uninstallWeapon", {ship, slot}); }
  void installRobot(int ship, int robot, int slot) { zone("installRobot", {ship, robot, slot}); }
  void uninstallRobot(int ship, int robot, int slot) { zone("uninstallRobot", {ship, robot, slot}); }
  void installGenerator(int ship, int generator, int slot) {
    zone("installGenerator", {ship, generator, slot});
  }
  void uninstallGenerator(int ship, int generator) { zone("uninstallGenerator", {ship, generator}); }
  void loadAmmoToShip(int ship, int ammo, int amount) { zone("loadAmmoToShip", {ship, ammo, amount}); }
  void unloadShipAmmo(int ship, int ammo, int amount) { zone("unloadAmmoFromShip", {ship, ammo, amount}); }
  /// For "energy", "missile" or "repairkit".
  void setAmmoGrade(int ship, Text ammoType, int grade) { zone("setAmmoGrade", {ship, ammoType, grade}); }
  void changeShip(int ship) { zone("changeActiveShip", {ship}); }
  void sellShip(int ship) { zone("sellShip", {ship}); }
  void restoreShipIntegrity(int ship) { zone("restoreShipIntegrity", {ship}); }
  void speedUpRestore(int process) { zone("speedUpRestore", {process}); }
  void speedUpRecharge(int process) { zone("speedUpRecharge", {process}); }
  void upgradeItem(int item) { zone("upgradeItem", {item}); }
  void turboUpgradeItem(int itemType) { zone("turboUpgradeItem", {itemType}); }
  void upgradeTacticalClass(Text tacticalClass) { zone("upgradeTacticalClass", {tacticalClass}); }
  void turboUpgradeTacticalClass(Text tacticalClass) { zone("turboUpgradeTacticalClass", {tacticalClass}); }
  void buyTemporaryUpgradeSlot() { zone("buyTemporaryUpgradeSlot"); }

  // Factory, mining bots and transfers of material
  /// Type 0 is a normal production, 1 fills up, 2 is efficient.
  void startProduction(int slot, int blueprint, int type) { zone("produceItem", {slot, blueprint, type}); }
  void boostProduction(int slot) { zone("turboProduce", {slot}); }
  void collectProductionResult(int slot) { zone("collectProductionResult", {slot}); }
  void buyExtraProductionSlot() { zone("buyExtraProductionSlot"); }
  void buyTemporaryProductionSlot() { zone("buyTemporaryProductionSlot"); }
  void refineMaterial(int slot, int blueprint, int amount) {
    zone("refineMaterial", {slot, blueprint, amount});
  }
  void boostRefiningSlot(int slot) { zone("turboRefine", {slot}); }
  void increaseYield(int slot) { zone("increaseYield", {slot}); }
  void collectRefiningResult(int slot) { zone("collectRefiningResult", {slot}); }
  void buyExtraRefiningSlot() { zone("buyExtraRefiningSlot"); }
  void buyTemporaryRefiningSlot(Text material) { zone("buyTemporaryRefiningSlot", {material}); }
  void sendMiningBot(int slot, int blueprint) { zone("sendMiningBot", {slot, blueprint}); }
  void collectMiningBot(int slot) { zone("collectMiningBot", {slot}); }
  void turboMiningBotProcess(int slot) { zone("turboMiningBotProcess", {slot}); }
  void increaseCapacity(int slot) { zone("increaseCapacity", {slot}); }
  void repairMiningBot(int slot) { zone("repairMiningBot", {slot}); }
  void buyExtraMiningBotSlot() { zone("buyExtraMiningBotSlot"); }
  void transferToStation(int amount, int item) { zone("transferToStation", {amount, item}); }
  void speedUpTransfer(int process) { zone("speedUpTransfer", {process}); }
  void buyExtraTransferSlot() { zone("buyExtraTransferSlot"); }
  void buyTemporaryTransferSlot(Text material) { zone("buyTemporaryTransferSlot", {material}); }

  // Shops and rewards
  void buyItemFromShop(int shopItem, int amount = 1) { zone("buyItemFromShop", {shopItem, amount}); }
  void sellItem(int itemType, int amount) { zone("sellItem", {itemType, amount}); }
  void unlockLockbox(int id) { zone("unlockLockbox", {id}); }
  void encashPack() { zone("encashPack"); }
  void encashInvite(const std::vector<std::string>& ids);
  void startLevelUpPack(int newLevel) { zone("startLevelUpPack", {newLevel}); }

  // Outposts, towers and jumpgate locks
  void constructOutpost() { zone("constructOutpost"); }
  void upgradeOutpost() { zone("upgradeOutpost"); }
  void boostOutpostConstruction() { zone("speedUpConstruction"); }
  void speedUpConstruction() { zone("speedUpConstruction"); }
  void speedUpUpgrade() { zone("speedUpUpgrade"); }
  void collectOwnerFee() { zone("collectOwnerFee"); }
  void constructTower(int x, int y, Text item) { zone("constructTower", {x, y, item}); }
  void lockJumpgate() { room("lockJumpgate", {"1"}); }
  /// Type 1 decodes by attack, 2 by raid.
  void unlockJumpGate(int sector, int type) { zone("unlockJumpgate", {sector, type}); }

  // Fight groups
  void createFightgroup(const NewFightgroup& group);
  void createInstanceFightgroup(const NewFightgroup& group, int instanceDifficulty = 0);
  void createPvPDeatchMatch(int maxPlayers = 1, int minTanks = 0, int minSupports = 0, int minFighters = 0,
                            Text shipType = "") {
    zone("createPvP",
         {"fightgroup.pvpdeathmatch.name", maxPlayers, minTanks, minSupports, minFighters, shipType});
  }
  /// The type is the help that is wanted: 0 any, 1 a tank, 2 a supporter, 3 a fighter.
  void createStartedFightgroup(Text objective, Text location, int type, int goal) {
    zone("createStartedFightgroup", {objective, location, type, goal});
  }
  void addShipToFightgroup(Text name, int player) { zone("addShipToFightgroup", {name, player}); }
  void addShipToPvPFightgroup(Text name, int player) { zone("addShipToPvPFightgroup", {name, player}); }
  void removeShipFromFightgroup(Text name, int player) { zone("removeShipFromFightgroup", {name, player}); }
  void kickFromFightgroup(Text name, int player) { zone("kickFromFightgroup", {name, player}); }
  void inviteOfferIntoFightgroup(Text name, int player) { zone("inviteOfferIntoFightgroup", {name, player}); }
  void inviteRequestIntoFightgroup(Text name, int player) {
    zone("inviteRequestIntoFightgroup", {name, player});
  }
  void acceptInviteOfferIntoFightgroup(Text name, int player) {
    zone("acceptInviteOfferIntoFightgroup", {name, player});
  }
  void declineInviteOfferIntoFightgroup(Text name, int player) {
    zone("declineInviteOfferIntoFightgroup", {name, player});
  }
  void acceptInviteRequestIntoFightgroup(Text name, int player) {
    zone("acceptInviteRequestIntoFightgroup", {name, player});
  }
  void declineInviteRequestIntoFightgroup(Text name, int player) {
    zone("declineInviteRequestIntoFightgroup", {name, player});
  }
  void requestFightgroups() { zone("requestFightgroups"); }
  void requestNotStartedFightgroups() { zone("requestNotStartedFightgroups"); }
  void requestFightgroupInformation(Text name) { zone("requestFightgroupInformation", {name}); }
  void setFightgroupMinSize(Text name, int newSize) { zone("setFightgroupMinSize", {name, newSize}); }
  void changeFightgroupObjective(Text group, Text sector, Text objective, int goal, int mining) {
    zone("changeFightgroupObjective", {group, sector, objective, goal, mining});
  }
  void requestFightgroupHelp(Text group, int type) { zone("requestFightgroupHelp", {group, type}); }
  void requestHelpRequests() { zone("requestHelpRequests"); }
  void acceptHelpRequest(Text name) { zone("acceptHelpRequest", {name}); }
  void delayGroupJump(Text name) { zone("delayGroupJump", {name}); }
  void launchGroupJump(Text name) { zone("launchGroupJump", {name}); }
  void launchPvEInstance(Text name) { zone("launchPvEInstance", {name}); }
  void refillPvEInstanceTickets() { zone("refillPvEInstanceTickets"); }
  void buyInstantRespawnInPvEInstance() { room("buyInstantRespawnInPvEInstance"); }

  // Missions, achievements, tutorials and domination
  void loadMissions() { zone("loadMissions"); }
  void collectStoryMissionReward(Text mission) { zone("collectStoryMissionReward", {mission}); }
  void skipStoryMissionTask(Text task, Text mission, bool noCost = false) {
    zone("skipStoryMissionTask", {task, mission, noCost});
  }
  void unsetShipAsTarget() { zone("unsetShipAsTarget"); }
  void skipAchievement(Text name, int free = 0) { zone("skipAchievement", {name, free}); }
  void collectAchievement(Text name) { zone("collectAchievementReward", {name}); }
  void requestAchievementStatus() {
    if (place_().entered) room("requestAchievementStatus");
  }
  void startAmmoTutorial() { zone("startAmmoTutorial"); }
  void startProductionTutorial() { zone("startProductionTutorial"); }
  void startMoneySectorTutorial() { zone("startMoneySectorTutorial"); }
  void startHivespawnTutorial() { zone("startHivespawnTutorial"); }
  void spawnTutorialNPC(int id) { joined("spawnTutorialNPC", {id}); }
  void setGodMode(bool on) { zone("setGodMode", {int(on)}); }
  void getFactionAlertStatus() { zone("getFactionAlertStatus"); }
  void collectFactionReward() { zone("collectFactionReward"); }
  void getDpStatuses() { zone("getDpStatuses"); }

  // Alliances
  /// Type 1 is open, 2 by invitation.
  void createAlliance(Text name, Text desc, Text tag, int minDp, int type) {
    zone("createAlliance", {name, desc, tag, minDp, type});
  }
  void joinAlliance(Text alliance) { zone("joinAlliance", {alliance}); }
  void inviteRequestIntoAlliance(Text alliance) { zone("inviteRequestIntoAlliance", {alliance}); }
  void acceptInviteRequestIntoAlliance(Text alliance, int player) {
    zone("acceptInviteRequestIntoAlliance", {player, alliance});
  }
  void declineInvitationRequestIntoAlliance(Text alliance, int player) {
    zone("declineInvitationRequestIntoAlliance", {player, alliance});
  }
  void leaveAlliance(Text alliance) { zone("leaveAlliance", {alliance}); }
  void dissolveAlliance(Text alliance) { zone("dissolveAlliance", {alliance}); }
  void requestAlliances() { zone("requestAlliances"); }
  void requestAllianceInformation(Text alliance) { zone("requestAllianceInformation", {alliance}); }
  void requestAllianceMembers(Text alliance) { zone("requestAllianceMembers", {alliance}); }
  void requestAllianceInventory(Text alliance) { zone("requestAllianceInventory", {alliance}); }
  void getAllianceMessages(Text alliance) { zone("getAllianceMessages", {alliance}); }
  void sendAllianceMessage(Text text, Text alliance) { zone("sendMessage", {text, alliance}); }
  void changeInvitationType(Text type, Text alliance) { zone("changeInvitationType", {type, alliance}); }
  void changeDescription(Text text, Text alliance) { zone("changeDescription", {text, alliance}); }
  void changeMinDp(int minDP, Text alliance) { zone("changeMinDp", {minDP, alliance}); }
  void changeFounder(int member, Text alliance) { zone("changeFounder", {member, alliance}); }
  void assignLeader(Text alliance, int member) { zone("assignLeader", {alliance, member}); }
  void deposeLeader(Text alliance, int member) { zone("deposeLeader", {alliance, member}); }
  void kickFromAlliance(int member, Text alliance) { zone("kickFromAlliance", {member, alliance}); }
  void sendNudge(int player) { zone("sendNudge", {player}); }
  void sendHelpRequest(int player) { zone("sendHelpRequest", {player}); }

  // Account, settings and rankings
  void setClient(Text deviceType, Text deviceToken = "") {
    zone("setClient", {deviceType, deviceToken, version_});
  }
  void updateServerName(Text serverName);
  void changeNick(Text nick) { zone("changeNick", {nick}); }
  void setFacebookLogin(Text id, Text pw) { zone("setFacebookLogin", {id, pw}); }
  void setPassword(Text pw) { zone("setPassword", {pw}); }
  void setPictureVisible(bool visible) { zone("setPictureVisible", {int(visible)}); }
  void setClientSettings(Text settings) { zone("setClientSettings", {settings}); }
  void setNotificationSettings(const NotificationSwitches& switches);
  void setLastRatedVersion(int version) { zone("setLastRatedVersion", {version}); }
  void getDeltaId() { zone("getDeltaId"); }
  void setDeltaId(Text deltaId) { zone("setDeltaId", {deltaId}); }
  void getGlobalRanking() { zone("getGlobalRanking"); }
  void getDailyRanking() { zone("getDailyRanking"); }
  void getWeekRanking() { zone("getWeekRanking"); }
  void getMonthRanking() { zone("getMonthRanking"); }
  void getAllianceWeekRanking() { zone("getAllianceWeekRanking"); }
  void getLeaguesRanking(Text leagueMode, Text teamSize, Text dateRange) {
    zone("getLeagueRanking", {leagueMode, teamSize, dateRange});
  }
  void sendAnnouncement(Text title, Text msg) { zone("serverwideMessage", {title, msg}); }
  void testFunctionZone(int number) { zone("testFunction" + std::to_string(number)); }
  void testFunctionSector(int number) { room("testFunction" + std::to_string(number)); }
  void awardRefinedMaterial() { zone("awardRefinedMaterial"); }
  void tutorialUpgradeAccount() { zone("upgradeAccount"); }

  // No caller in the game.
  void requestAction(int action) { room("doAction", {action}); }
  void stopAutofiring(int slot) { room("stopAutofiring", {slot}); }
  void hitWithFlame(int npc) { room("hitWithFlame", {npc}); }
  void setUseEquipmentOn(int mode) { room("setUseEquipmentOn", {mode}); }
  void activatePremiumItems() { room("activatePremiumItems"); }
  void setShipInvincible() { room("setShipNotReady", {"2"}); }
  void requestShipStatistic() { room("requestShipStatistic"); }
  void instantWarp(Text sector, Text sx, Text sy) { room("changeRoom", {sector, sx, sy}); }
  void rentMapPackage() { room("rentMapPackage"); }
  void upgradeWeapon(int blueprint) { zone("upgradeWeapon", {blueprint}); }
  void upgradeShip(int blueprint) { zone("upgradeShip", {blueprint}); }
  void collectTransferResult(int process) { zone("collectTransferResult", {process}); }
  void buyShipFromShop(int shopItem) { zone("buyShip", {shopItem}); }
  void buyShipDesign(int shopItem, int ship) { zone("buyShipDesign", {shopItem, ship}); }
  void encashConnectionReward() { zone("encashConnectionReward"); }
  void encashLikeReward() { zone("encashLikeReward"); }
  void solarGift() { zone("solarGift"); }
  void rewardVideo() { zone("rewardVideo"); }
  void dissolveFightgroup(Text name) { zone("dissolveFightgroup", {name}); }
  void dissolvePvPFightgroup(Text name) { zone("dissolvePvPFightgroup", {name}); }
  void requestQuestProposal(Text type) { room("createMissionProposal", {type}); }
  void acceptQuest(Text quest) { room("acceptMission", {quest, "1"}); }
  void declineQuest(Text quest) { room("acceptMission", {quest, "0"}); }
  void startQuest(Text quest) { room("startMission", {quest}); }
  void cancelQuest(Text quest) { room("cancelMission", {quest}); }
  void setQuestSettings(int difficulty, int preference, int frequency) {
    room("setMissionProposalSettings", {difficulty, preference, frequency});
  }
  void setDisplayAchievementGoal(Text name) { zone("setDisplayAchievement", {name}); }
  void startTutorial() { room("startTutorial"); }
  void startMissionTutorial() { zone("startMissionTutorial"); }
  void startEnterProductionTutorial() { zone("startEnterProductionTutorial"); }
  void startFightgroupTutorial() { zone("startFightgroupTutorial"); }
  void donateSolar(Text alliance, int amountSolar) { zone("donateSolar", {alliance, amountSolar}); }
  void startAllianceProduction(Text alliance, int slot, int blueprint, int type) {
    zone("produceAllianceItem", {alliance, slot, blueprint, type});
  }
  void transferAllianceItem(Text alliance, int itemType, int amount) {
    zone("transferAllianceItem", {alliance, itemType, amount});
  }
  void awardRawMaterial() { zone("awardRawMaterial"); }

 private:
  using Values = std::initializer_list<Value>;
  void zone(std::string_view command, Values values = {});
  void room(std::string_view command, Values values = {});
  void joined(std::string_view command, Values values = {});

  SmartfoxManager& server_;
  std::function<Place()> place_;
  std::string version_;
};

}  // namespace quennary
