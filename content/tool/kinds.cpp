#include "content/tool/job.h"

namespace quennary {

// Every kind of recipe: add the function that plans its jobs here.
void planAtlasTable(Plan& plan);
void planFonts(Plan& plan);
void planInterface(Plan& plan);
void planPictures(Plan& plan);
void planPortraits(Plan& plan);
void planScenes(Plan& plan);
void planSheets(Plan& plan);
void planSounds(Plan& plan);
void planTexts(Plan& plan);
void planTextures(Plan& plan);
void planWorld(Plan& plan);

void planEverything(Plan& plan) {
  planAtlasTable(plan);
  planFonts(plan);
  planInterface(plan);
  planPictures(plan);
  planScenes(plan);
  planPortraits(plan);
  planSheets(plan);
  planSounds(plan);
  planTexts(plan);
  planTextures(plan);
  planWorld(plan);
}

}  // namespace quennary
