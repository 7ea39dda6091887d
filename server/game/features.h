#pragma once

#include "server/game/feature.h"

namespace quennary::server {

// Every feature of the game; each is defined in its own folder and takes part by standing in features.cpp.
extern const Feature achievements;
extern const Feature areas;
extern const Feature cargo;
extern const Feature catalogues;
extern const Feature combat;
extern const Feature domination;
extern const Feature hangar;
extern const Feature packs;
extern const Feature pilots;
extern const Feature profile;
extern const Feature progress;
extern const Feature slots;
extern const Feature space;
extern const Feature station;
extern const Feature stories;

}  // namespace quennary::server
