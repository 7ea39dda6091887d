#pragma once

// The scripts of the first goals, from the first fight to the first repair kit. Each file adds its rows.
namespace quennary {

class Features;

void installFirstFight(Features& features);
void installArrivalSteps(Features& features);
void installPirateSteps(Features& features);
void installMoonstoneSteps(Features& features);
void installStationSteps(Features& features);

}  // namespace quennary
