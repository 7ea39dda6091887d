#include <fmt/format.h>

#include "content/tool/job.h"
#include "content/tool/recipe.h"

namespace quennary {

// The client carries this table: it finds the atlas of a picture and the place of each frame in it, and how
// large those are shown.
void planAtlasTable(Plan& plan) {
  plan.table("atlases", "textures/atlases.json", [&plan](const std::vector<std::string>& atlases) {
    std::string scales;
    for (const RecipeLine& row : readRecipe(plan, "world/atlases.txt"))
      if (row.has("scale"))
        scales += fmt::format("{}\"{}\":{}", scales.empty() ? "" : ",", row.word(0), row.whole("scale"));
    std::string all = fmt::format("{{\"scales\":{{{}}},\n\"atlases\":[\n", scales);
    for (const std::string& atlas : atlases) all += (&atlas == &atlases.front() ? "" : ",\n") + atlas;
    return all + "\n]}\n";
  });
}

}  // namespace quennary
