#pragma once

#include <string_view>

// The scripts of the later goals. Each file keeps its scripts to itself and only names their goals.
namespace quennary {

class EntityGuide;
class Features;
class StationUI;

void installLessons(Features& features);

/// To the gate, and on the map to one of the easiest pirate sectors.
void leadToPirates(EntityGuide& guide);
/// Points at the back button of the station's current screen.
void leadOutOfStation(StationUI& station, std::string_view screen);

void addBombLesson(Features& features);
void addJumpLessons(Features& features);
void addOutpostLesson(Features& features);
void addRefiningLessons(Features& features);
void addTransferLessons(Features& features);

}  // namespace quennary
