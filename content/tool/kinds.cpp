#include "content/tool/interface/ingredients.h"
#include "content/tool/job.h"

namespace quennary {

// Every kind of recipe: add the function that plans its jobs here.
void planAtlasTable(Plan& plan);
void planFonts(Plan& plan);
void planInterface(Plan& plan, const InterfaceInputs& inputs);
void planPictures(Plan& plan, const InterfaceInputs& inputs);
void planPortraits(Plan& plan);
void planScenes(Plan& plan);
void planSheets(Plan& plan, const InterfaceInputs& inputs);
void planSounds(Plan& plan);
void planTexts(Plan& plan);
void planTextures(Plan& plan);
void planWorld(Plan& plan, const InterfaceInputs& inputs);

void planEverything(Plan& plan) {
  const InterfaceInputs inputs(plan);
  planAtlasTable(plan);
  planFonts(plan);
  planInterface(plan, inputs);
  planPictures(plan, inputs);
  planScenes(plan);
  planPortraits(plan);
  planSheets(plan, inputs);
  planSounds(plan);
  planTexts(plan);
  planTextures(plan);
  planWorld(plan, inputs);
}

}  // namespace quennary
