#include "game/shell/feature_list.h"

namespace quennary {

// Each is defined in the install.cpp of its folder.
void installWindows(Features&);
void installServices(Features&);
void installAccount(Features&);
void installSettings(Features&);
void installWorld(Features&);
void installShips(Features&);
void installFlight(Features&);
void installObjects(Features&);
void installTravel(Features&);
void installCombat(Features&);
void installEffects(Features&);
void installRobots(Features&);
void installMap(Features&);
void installOutposts(Features&);
void installHud(Features&);
void installStationFrame(Features&);
void installHangar(Features&);
void installFitting(Features&);
void installUpgrades(Features&);
void installFactory(Features&);
void installMiningBots(Features&);
void installShop(Features&);
void installStorage(Features&);
void installMissions(Features&);
void installAchievements(Features&);
void installLevels(Features&);
void installChat(Features&);
void installGroups(Features&);
void installJobs(Features&);
void installRaids(Features&);
void installAlliances(Features&);
void installPvp(Features&);
void installAlerts(Features&);
void installRanking(Features&);
void installOffers(Features&);
void installTutorial(Features&);

void installFeatures(Features& features) {
  // In this order their parts of the player are made and told of each login.
  installWindows(features);
  installServices(features);
  installAccount(features);
  installSettings(features);
  installWorld(features);
  installShips(features);
  installFlight(features);
  installObjects(features);
  installTravel(features);
  installCombat(features);
  installEffects(features);
  installRobots(features);
  installMap(features);
  installOutposts(features);
  installHud(features);
  installStationFrame(features);
  installHangar(features);
  installFitting(features);
  installUpgrades(features);
  installFactory(features);
  installMiningBots(features);
  installShop(features);
  installStorage(features);
  installMissions(features);
  installAchievements(features);
  installLevels(features);
  installChat(features);
  installGroups(features);
  installJobs(features);
  installRaids(features);
  installAlliances(features);
  installPvp(features);
  installAlerts(features);
  installRanking(features);
  installOffers(features);
  installTutorial(features);
}

}  // namespace quennary
