/*
 * Turns each recipe under interface/sheets into a job that writes an atlas: one frame list, one
 * texture in the sheet's own accent and one more for each entry of kAccents. For every such
 * texture drawSheet() expands the recipe with that accent, draws its pictures through
 * drawPicture() and packs them. A picture is read as an element tree, laid out, and then painted
 * parent first, so that children lie on top. Pictures with the same description are drawn once and
 * share their place in the atlas.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>

#include "content/tool/interface/ingredients.h"
#include "content/tool/interface/interface.h"
#include "content/tool/interface/recipes.h"
#include "content/tool/texture_file.h"

namespace quennary {

namespace {

/// Draws what a picture's lines show straight onto it: looks, icons and texts.
void paint(Canvas& canvas, const Element& element, const InterfaceRecipes& recipes) {
  const Box& box = element.box;
  if (element.kind == Element::Kind::text) {
    recipes.type.draw(canvas, element.style, element.text, box);
  } else if (element.kind == Element::Kind::image && !element.looks.empty()) {
    const std::string& look = element.looks.front();
    if (recipes.style.hasLook(look)) {
      recipes.style.drawOn(canvas, look, box, element.alpha);
    } else {
      // The largest square that fits, centred: in a box of 60 by 40 the icon is 40 wide and starts
      // 10 from the left.
      const float side = std::min(box.width, box.height);
      std::optional<Ink> flat;
      if (!element.colour.empty()) flat = recipes.style.colour(element.colour, *element.source);
      recipes.icons.draw(canvas, look,
                         {box.x + (box.width - side) / 2, box.y + (box.height - side) / 2, side, side}, flat);
    }
  }
  for (const Element& child : element.inside) paint(canvas, child, recipes);
}

}  // namespace

Picture drawPicture(const Statement& line, const InterfaceRecipes& recipes, float density) {
  Statement read = line;
  // Only the copy is renamed, so that the reader takes the line for an image; the caller's line
  // keeps its kind and is what paint() passes on as the source.
  read.words[0] = "image";
  Element element = recipes.reader.read(read);
  element.source = &line;
  const Vec2 size = layOut(element, recipes.style, recipes.type);
  if (size.x <= 0 || size.y <= 0) line.fail("how large is this picture?");
  Picture picture(int(std::lround(size.x * density)), int(std::lround(size.y * density)));
  Canvas canvas(picture, density);
  paint(canvas, element, recipes);
  return picture;
}

namespace {

struct Sheet {
  std::string path;
  int density = kInterfaceDensity;
  Atlas atlas;
};

Sheet drawSheet(const Plan& plan, const std::string& recipe, const std::string& accent) {
  const InterfaceRecipes recipes(plan, accent);
  Sheet sheet;
  AtlasPacker packer;
  std::map<std::string, std::string> drawn;  // by what is to be seen: copies share their place
  std::vector<std::pair<std::string, std::string>> copies;
  for (const Statement& line : recipes.expand(plan, {recipe})) {
    if (line.kind() == "sheet") {
      sheet.path = line.word(1);
      // Applies to the pictures that follow, so the sheet line has to stand before them.
      sheet.density = int(line.number(2, kInterfaceDensity));
    } else if (line.kind() == "picture") {
      // The name is left out of the key, as it would make every picture differ. The first of a
      // kind stores its name, and later ones find that name in same->second.
      const auto [same, fresh] = drawn.try_emplace(describe(line, 2), line.word(1));
      if (fresh)
        packer.add(line.word(1), drawPicture(line, recipes, float(sheet.density)), AtlasPacker::Edges::whole);
      else
        copies.emplace_back(line.word(1), same->second);
    } else {
      line.fail("\"sheet PATH\" or \"picture NAME\" is expected here");
    }
  }
  if (sheet.path.empty()) throw std::runtime_error(recipe + " does not begin with \"sheet PATH\"");
  sheet.atlas = packer.pack(sheet.path.substr(sheet.path.rfind('/') + 1));
  std::vector<AtlasFrame>& frames = sheet.atlas.frames;
  for (const auto& [name, other] : copies) {
    // Copied out before push_back, which may move the vector's storage. This has to wait until
    // packing has given the original its place.
    AtlasFrame frame =
        *std::find_if(frames.begin(), frames.end(), [&](const AtlasFrame& one) { return one.name == other; });
    frame.name = name;
    frames.push_back(std::move(frame));
  }
  return sheet;
}

}  // namespace

void planSheets(Plan& plan, const InterfaceInputs& inputs) {
  for (const std::string& recipe : plan.list("interface/sheets", ".txt")) {
    Job job;
    job.name = recipe.substr(0, recipe.size() - 4);
    job.settings = inputs.of({recipe});
    job.edition = 6;
    job.megabytes = 150;
    // The recipe's name is copied because the loop moves on before the job runs; the plan is only
    // referred to and must outlive the job.
    job.make = [&plan, recipe](Results& results) {
      const Sheet sheet = drawSheet(plan, recipe, {});
      results.file("web" + sheet.path + ".xml", atlasXml(sheet.atlas, sheet.atlas.name + ".png"));
      addTexture(results, "web" + sheet.path + ".atf", sheet.atlas, Art::drawn, sheet.density);
      // These get no frame list of their own, so their pictures must be packed in the same places
      // as in the first sheet.
      for (const std::string accent : kAccents)
        addTexture(results, "web/" + accent + sheet.path + ".atf", drawSheet(plan, recipe, accent).atlas,
                   Art::drawn, sheet.density);
    };
    plan.add(std::move(job));
  }
}

}  // namespace quennary
