#pragma once

#include "server/game/feature.h"

namespace quennary::server {

// Every feature of the game; each is defined in its own folder and listed in features.cpp.
extern const Feature achievements;
extern const Feature alerts;
extern const Feature allianceCalls;
extern const Feature allianceCompetition;
extern const Feature alliances;
extern const Feature areas;
extern const Feature away;
extern const Feature cargo;
extern const Feature cargoCans;
extern const Feature catalogues;
extern const Feature chat;
extern const Feature combat;
extern const Feature control;
extern const Feature dailyBonus;
extern const Feature domination;
extern const Feature dropBoxes;
extern const Feature drops;
extern const Feature factory;
extern const Feature fitting;
extern const Feature groups;
extern const Feature hangar;
extern const Feature hangarPlaces;
extern const Feature invitations;
extern const Feature miningBots;
extern const Feature moderation;
extern const Feature news;
extern const Feature npcs;
extern const Feature offers;
extern const Feature outposts;
extern const Feature packs;
extern const Feature pilots;
extern const Feature processes;
extern const Feature profile;
extern const Feature progress;
extern const Feature pvp;
extern const Feature raids;
extern const Feature ranking;
extern const Feature repairs;
extern const Feature robots;
extern const Feature scriptedAlliances;
extern const Feature services;
extern const Feature shop;
extern const Feature slots;
extern const Feature space;
extern const Feature station;
extern const Feature storage;
extern const Feature stories;
extern const Feature strongholds;
extern const Feature travel;
extern const Feature tutorial;
extern const Feature upgrades;

}  // namespace quennary::server
