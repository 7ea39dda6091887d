/*
 * Turns the recipe files of each window folder into an atlas and a set of model records. Recipes
 * are expanded by templates and by icon, freed of samples, read into elements and laid out; a
 * ModelWriter then draws them and packs the pictures. planInterface sets up one job for each
 * folder, and the text parts that these jobs leave are joined into two tables.
 */
#include "content/tool/interface/interface.h"

#include <fmt/format.h>

#include <set>
#include <stdexcept>

#include "base/json.h"
#include "content/tool/interface/ingredients.h"
#include "content/tool/interface/model.h"
#include "content/tool/interface/recipes.h"
#include "content/tool/texture_file.h"

namespace quennary {

namespace {

constexpr char kStyle[] = "interface/style.txt", kParts[] = "interface/parts.txt";

/// The sheet that all share, then those of single features, which build on it.
std::vector<std::string> styleRecipes(const Plan& plan) {
  std::vector<std::string> recipes = plan.list("interface/styles", ".txt");
  recipes.insert(recipes.begin(), kStyle);
  return recipes;
}

// Templates are learned file by file but expanded only once all files are read, so a use may stand
// in an earlier file than its template. `templates` comes by value: what these files teach stays
// within this call.
std::vector<Statement> readAll(const Plan& plan, const std::vector<std::string>& recipes,
                               Templates templates = {}) {
  std::vector<Statement> all;
  for (const std::string& recipe : recipes) {
    std::vector<Statement> statements = readStatements(plan.read(recipe), recipe);
    templates.learn(statements);
    std::move(statements.begin(), statements.end(), std::back_inserter(all));
  }
  return templates.expand(all);
}

/// "sample" before a part: it stands where the game puts something, for previews only.
void settleSamples(std::vector<Statement>& lines, bool keep) {
  if (!keep) std::erase_if(lines, [](const Statement& line) { return line.kind() == "sample"; });
  for (Statement& line : lines) {
    // Only reached with `keep`: "sample image coin" becomes "image coin", so that the next word is
    // the kind.
    if (line.kind() == "sample") line.words.erase(line.words.begin());
    settleSamples(line.inside, keep);
  }
}

}  // namespace

InterfaceRecipes::InterfaceRecipes(const Plan& plan, const std::string& accent)
    : icons(plan, readAll(plan, plan.list("interface/icons", ".txt"))),
      style(readAll(plan, styleRecipes(plan)), icons, accent),
      type(plan.folder() / "fonts"),
      texts(plan),
      reader(style, icons, [this](const std::string& key) { return texts.wording(key); }) {}

// The templates of the parts file are handed to readAll, so that these recipes can use them. A
// "for" line is opened at the top level only: with two icons and three lines below it gives six
// lines, those of the first icon first, and with no matching icon it gives none.
std::vector<Statement> InterfaceRecipes::expand(const Plan& plan,
                                                const std::vector<std::string>& recipes) const {
  Templates parts;
  std::vector<Statement> definitions = readStatements(plan.read(kParts), kParts);
  parts.learn(definitions);
  std::vector<Statement> all;
  for (Statement& line : readAll(plan, recipes, std::move(parts))) {
    if (line.kind() != "for") {
      all.push_back(std::move(line));
      continue;
    }
    // "for ICONS...": what stands below it once for each icon, whose name takes the place of *.
    for (const std::string& icon : icons.select({line.words.begin() + 1, line.words.end()}))
      for (const Statement& below : line.inside) all.push_back(withIcon(below, icon));
  }
  return all;
}

// In each word only the first * is replaced: with the icon "ore", "slot-*" becomes "slot-ore" and
// "*-*" becomes "ore-*". Lines below are treated the same way at any depth.
Statement withIcon(Statement line, const std::string& icon) {
  for (std::string& word : line.words)
    if (const size_t star = word.find('*'); star != std::string::npos) word.replace(star, 1, icon);
  for (Statement& below : line.inside) below = withIcon(std::move(below), icon);
  return line;
}

std::vector<std::string> interfaceFolders(const Plan& plan) {
  std::set<std::string> folders;
  for (const std::string& recipe : plan.list("interface", ".txt")) {
    // sizeof counts the closing zero, which makes 10 and takes the slash along:
    // "interface/hangar/main.txt" leaves "hangar/main.txt". A file right below interface has no
    // slash left and is skipped.
    const std::string inside = recipe.substr(sizeof("interface"));
    const size_t slash = inside.find('/');
    if (slash == std::string::npos) continue;
    const std::string folder = inside.substr(0, slash);
    // What is not a window has folders of its own.
    if (folder != "icons" && folder != "sheets" && folder != "pictures" && folder != "scenes" &&
        folder != "styles")
      folders.insert(folder);
  }
  return {folders.begin(), folders.end()};
}

std::vector<Statement> readSharedDefinitions(const Plan& plan) {
  std::vector<Statement> all = readAll(plan, plan.list("interface/icons", ".txt"));
  for (Statement& statement : readAll(plan, styleRecipes(plan))) all.push_back(std::move(statement));
  return all;
}

void InterfaceRecipes::forEachWindow(const Plan& plan, const std::string& folder, bool samples,
                                     const std::function<void(const std::string&, Element)>& use) const {
  std::vector<Statement> windows = expand(plan, plan.list("interface/" + folder, ".txt"));
  // Has to come before the names are read: in "sample window X", word 1 would still be "window".
  settleSamples(windows, samples);
  std::set<std::string> known;
  for (const Statement& window : windows) {
    const std::string name = window.word(1);
    // Checked after templates and "for" lines are opened, since one line repeated for several
    // icons gives the same name twice if that name has no *.
    if (!known.insert(name).second) window.fail(fmt::format("there are two models \"{}\"", name));
    // A window reads like a group with a name; the others are one part alone.
    Statement line = window;
    if (window.kind() == "window")
      line.words[0] = "group";
    else if (window.kind() == "picture")
      line.words[0] = "image";
    else if (window.kind() != "frames")
      window.fail("\"window NAME\", \"picture NAME\" or \"frames NAME\" is expected here");
    Element root = reader.read(line);
    layOut(root, style, type);
    use(name, std::move(root));
  }
}

InterfaceAtlas drawInterface(const Plan& plan, const std::string& folder, const std::string& accent,
                             bool samples) {
  const InterfaceRecipes recipes(plan, accent);
  ModelWriter writer(folder, recipes.style, recipes.icons, isLibrary(folder), kInterfaceDensity);
  recipes.forEachWindow(plan, folder, samples,
                        [&](const std::string& name, Element root) { writer.add(name, std::move(root)); });
  InterfaceAtlas result;
  // Packing comes last, when the pictures of all windows are in the writer.
  result.atlas = writer.finish(result.models);
  return result;
}

namespace {

/// What joins the parts of all atlases: first the atlas and its white spot, then one line for each model, so
/// that a difference between two builds can be read.
std::string joinModels(const std::vector<std::string>& parts) {
  std::string textures, white, models;
  for (const std::string& part : parts) {
    // A part begins with a line such as "hangar [3,4]": the space at 6 and the line end at 12 give
    // the name and the five characters "[3,4]". A folder's name must therefore hold no space.
    const size_t name = part.find(' '), end = part.find('\n');
    const char* comma = textures.empty() ? "" : ",";
    textures += fmt::format("{}\"{}\"", comma, part.substr(0, name));
    white += fmt::format("{}\"{}\":{}", comma, part.substr(0, name), part.substr(name + 1, end - name - 1));
    if (end + 1 < part.size()) models += (models.empty() ? "" : ",\n") + part.substr(end + 1);
  }
  return fmt::format("{{\"textures\":[{}],\n\"white\":{{{}}},\n\"models\":{{\n{}\n}}}}\n", textures, white,
                     models);
}

}  // namespace

void planInterface(Plan& plan, const InterfaceInputs& inputs) {
  for (const std::string& folder : interfaceFolders(plan)) {
    Job job;
    job.name = "interface/" + folder;
    job.settings = inputs.of(plan.list("interface/" + folder, ".txt"));
    job.edition = folder.starts_with("library-") ? 8 : 7;
    job.megabytes = 150;
    // The job may run after this loop has ended, so it copies `folder`; `plan` is only referred to
    // and has to outlive the job.
    job.make = [&plan, folder](Results& results) {
      const InterfaceAtlas made = drawInterface(plan, folder);
      const bool library = isLibrary(folder);
      addTexture(results, (library ? "library/" : "ui/textures/") + folder + ".atf", made.atlas, Art::drawn,
                 kInterfaceDensity);
      // The account's windows belong to no faction. The others are downloaded in its colours, wherever they
      // lie.
      if (folder != "library")
        for (const std::string accent : kAccents)
          addTexture(results, "ui/textures/" + accent + "/" + folder + ".atf",
                     drawInterface(plan, folder, accent).atlas, Art::drawn, kInterfaceDensity);
      // White spot and models come from the drawing without an accent; of the others only the
      // atlas is kept, as their places are the same.
      std::string part = fmt::format("{} [{},{}]\n", folder, made.atlas.whiteX, made.atlas.whiteY);
      for (const auto& [name, model] : made.models)
        part += fmt::format("{}{}:{}", part.back() == '\n' ? "" : ",\n", writeJson(name), writeJson(model));
      results.part(library ? "library" : "models", std::move(part));
    };
    plan.add(std::move(job));
  }
  plan.table("models", "ui/textures/modelData", joinModels);
  plan.table("library", "library/library.json", joinModels);
}

}  // namespace quennary
