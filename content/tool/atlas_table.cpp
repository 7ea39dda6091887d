#include <fmt/format.h>

#include "content/tool/job.h"
#include "content/tool/recipe.h"

namespace quennary {

// The client carries this table: it finds the atlas of a picture and the place of each frame in it, and how
// large those are shown.
void planAtlasTable(Plan& plan) {
  plan.table("atlases", "textures/atlases.json", [&plan](const std::vector<std::string>& atlases) {
    std::string scales;
    const auto add = [&scales](const std::string& atlas, int scale) {
      scales += fmt::format("{}\"{}\":{}", scales.empty() ? "" : ",", atlas, scale);
    };
    for (const RecipeLine& row : readRecipe(plan, "world/atlases.txt")) {
      const std::string name(row.word(0));
      if (row.has("scale")) add(name, row.whole("scale"));
      if (row.has("closeup")) add(name + "_closeup", row.whole("closeup"));
    }
    std::string all = fmt::format("{{\"scales\":{{{}}},\n\"atlases\":[\n", scales);
    for (const std::string& atlas : atlases) all += (&atlas == &atlases.front() ? "" : ",\n") + atlas;
    return all + "\n]}\n";
  });
}

}  // namespace quennary
