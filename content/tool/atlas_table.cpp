#include "content/tool/job.h"

namespace quennary {

// The client carries this table: it finds the atlas of a picture and the place of each frame in it.
void planAtlasTable(Plan& plan) {
  plan.table("atlases", "textures/atlases.json", [](const std::vector<std::string>& atlases) {
    std::string all = "{\"atlases\":[\n";
    for (const std::string& atlas : atlases) all += (&atlas == &atlases.front() ? "" : ",\n") + atlas;
    return all + "\n]}\n";
  });
}

}  // namespace quennary
