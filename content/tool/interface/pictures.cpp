/*
 * Turns lists of icons into PNG files, with one job for each recipe in interface/pictures. The job
 * expands its recipe when it runs. There each top-level statement has to be a `pictures` group,
 * which drawGroup splits into the icons to draw and one drawing that they share; that drawing is
 * then repeated with each icon put in.
 */
#include <fmt/format.h>

#include <set>

#include "base/words.h"
#include "content/tool/interface/ingredients.h"
#include "content/tool/interface/interface.h"
#include "content/tool/interface/recipes.h"
#include "content/tool/thread_pool.h"

namespace quennary {

namespace {

/// Names as the game may write them: materials come with and without a capital.
std::set<std::string> spellings(const std::string& name) {
  const std::string small = lowerCase(name);
  std::string capital = small;
  if (!capital.empty()) capital[0] = char(std::toupper(uint8_t(capital[0])));
  return {name, small, capital};
}

/// Draws one group: a line "pictures SIZE FOLDERS...", below it which icons, and what is drawn for each.
void drawGroup(const Statement& group, const InterfaceRecipes& recipes, Results& results) {
  std::vector<std::pair<std::string, std::string>> pictures;  // file name and icon
  Statement drawing{{"picture", "_", group.word(1)}, {}, group.file, group.line};
  for (const Statement& line : group.inside) {
    if (line.kind() == "icons") {
      for (const std::string& name : recipes.icons.select({line.words.begin() + 1, line.words.end()}))
        pictures.emplace_back(name, name);
    } else if (line.kind() == "icon") {
      // With one word the file takes the icon's name; a second word names the icon where the two
      // differ.
      pictures.emplace_back(line.word(1), line.word(2, line.word(1)));
    } else {
      drawing.inside.push_back(line);
    }
  }
  if (pictures.empty()) group.fail("there is nothing to draw");
  std::vector<std::string> files(pictures.size());
  // Each task writes only its own slot of `files`, which has its full length beforehand, so the
  // results keep the order of `pictures` whichever task ends first.
  inParallel(int(files.size()), [&](int i) {
    const Statement line = withIcon(drawing, pictures[size_t(i)].second);
    files[size_t(i)] = writePng(toBitmap(drawPicture(line, recipes, 1)));
  });
  // One set of bytes serves all folders and spellings. File name "iron" with folders a and b gives
  // a/Iron.png, a/iron.png, b/Iron.png and b/iron.png: the first takes the data, the rest go along
  // as further paths.
  for (size_t k = 0; k < files.size(); ++k) {
    std::vector<std::string> paths;
    for (size_t i = 2; i < group.words.size(); ++i)
      for (const std::string& spelling : spellings(pictures[k].first))
        paths.push_back(fmt::format("{}/{}.png", group.words[i], spelling));
    const std::string first = paths.front();
    paths.erase(paths.begin());
    results.file(first, std::move(files[k]), std::move(paths));
  }
}

}  // namespace

void planPictures(Plan& plan, const InterfaceInputs& inputs) {
  for (const std::string& recipe : plan.list("interface/pictures", ".txt")) {
    Job job;
    job.name = recipe.substr(0, recipe.size() - 4);
    job.settings = inputs.of({recipe});
    job.megabytes = 400;
    job.make = [&plan, recipe](Results& results) {
      const InterfaceRecipes recipes(plan);
      for (const Statement& group : recipes.expand(plan, {recipe})) {
        if (group.kind() != "pictures") group.fail("\"pictures SIZE FOLDERS...\" is expected here");
        drawGroup(group, recipes, results);
      }
    };
    plan.add(std::move(job));
  }
}

}  // namespace quennary
