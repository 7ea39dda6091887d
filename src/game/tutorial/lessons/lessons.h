#pragma once

// The scripts of the later goals. Each file keeps its scripts to itself and only names their goals.
namespace quennary {

class Features;

void installLessons(Features& features);

void addBombLesson(Features& features);
void addGroupLessons(Features& features);
void addJobBoardLesson(Features& features);
void addJumpLessons(Features& features);
void addOutpostLesson(Features& features);
void addRefiningLessons(Features& features);
void addTransferLessons(Features& features);

}  // namespace quennary
