#include "content/tool/interface/recipes.h"
#include "content/tool/world/drawings.h"

namespace quennary {

void drawIconsLine(const RecipeLine& line, Sheet& sheet) {
  const InterfaceRecipes recipes(sheet.plan);
  const float size = line.number("size", 64);
  for (size_t i = 1; i < line.words.size(); ++i) {
    const std::string& word = line.words[i];
    const size_t colon = word.find(':');
    const std::string name = word.substr(0, colon), icon = colon == word.npos ? name : word.substr(colon + 1);
    if (!recipes.icons.has(icon)) line.fail("there is no icon " + icon);
    sheet.atlas.add(name, *recipes.icons.picture(icon, size, 4, 1));
  }
}

}  // namespace quennary
