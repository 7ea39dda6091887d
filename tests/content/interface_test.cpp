/*
 * Checks the path from interface recipes to finished windows: text becomes statements, templates
 * are expanded, a reader turns statements into elements, and layOut gives these their boxes.
 * Further tests draw whole atlases and compare regions, faction colours, the room for translated
 * words and the likeness of icons. The fixture's plan reads the real content folder, so these
 * tests also judge the recipes and texts in it, and must run where that folder can be found.
 */
#include <gmock/gmock.h>

#include <set>

#include "content/tool/colour.h"
#include "content/tool/interface/interface.h"
#include "content/tool/interface/recipes.h"

namespace quennary {
namespace {

using testing::HasSubstr;

// The templates have to be learned before expand can put them in. Each resulting statement becomes
// one line, with the statements inside it in brackets, which makes nested results easy to compare.
std::string expanded(const std::string& text) {
  Templates templates;
  std::vector<Statement> statements = readStatements(text, "here");
  templates.learn(statements);
  std::string all;
  for (const Statement& statement : templates.expand(statements)) all += describe(statement) + '\n';
  return all;
}

TEST(InterfaceRecipe, PutsTemplatesInTheirPlace) {
  // The words of a use fill the parameters in turn, and rest takes all that remain, such as "10x20
  // at 3 4". A dash stands for nothing: without a hint the text line loses its name and goes, even
  // if a key is given, while without a key only the @ word goes. Lines indented under the use take
  // the place of content.
  const std::string field =
      "define field box hint key rest\n"
      "  stack $rest\n"
      "    image $box frame\n"
      "    text $hint small @$key\n"
      "    content\n";
  const struct {
    const char *use, *result;
  } cases[] = {
      {"field a b c 10x20 at 3 4\n", "stack 10x20 at 3 4 (image a frame )(text b small @c )\n"},
      {"field a - c\n", "stack (image a frame )\n"},                 // nothing to name: the whole line goes
      {"field a b -\n", "stack (image a frame )(text b small )\n"},  // only the word goes
      {"field a -\n  area x\n", "stack (image a frame )(area x )\n"},
      {"define two\n  row\n    content\ntwo\n  field a -\n", "row (stack (image a frame ))\n"},
  };
  for (const auto& [use, result] : cases) EXPECT_EQ(expanded(field + use), result) << use;
  // Expanding this would never end, so it has to throw.
  EXPECT_THROW(expanded("define a\n  a\na\n"), std::runtime_error) << "a template that uses itself";
}

class Interface : public testing::Test {
 protected:
  Plan plan{"content"};

  static const Value* child(const Value& record, std::string_view name) {
    for (const Value& one : record["c"].items())
      if (one["n"] == name) return &one;
    return nullptr;
  }
};

TEST_F(Interface, NamesTheLineOfAMistake) {
  const InterfaceRecipes recipes(plan);
  // The first pair is spelled out so that the type of the whole list can be worked out from it.
  for (const auto& [line, complaint] : {std::pair("text title nonsense", "here:1: what is \"nonsense\""),
                                        {"image", "its name is missing"},
                                        {"balloon x", "there is no part"}}) {
    try {
      recipes.reader.read(readStatements(line, "here").front());
      ADD_FAILURE() << line;
    } catch (const std::exception& failure) {
      EXPECT_THAT(failure.what(), HasSubstr(complaint));
    }
  }
}

TEST_F(Interface, GivesRowsAndColumnsTheirRoom) {
  const InterfaceRecipes recipes(plan);
  const std::vector<Statement> lines = readStatements(
      "group window 400x100\n"
      "  row pad 10 gap 5\n"
      "    text wide \"A title that is much too long for what is left of the row, and longer\" fill\n"
      "    area first 50x20\n"
      "    area last 50x20 top\n"
      "  area corner 30x30 at -40 10\n",
      "here");
  Element window = recipes.reader.read(lines.front());
  // Reading only builds the tree; the boxes checked below are set here.
  layOut(window, recipes.style, recipes.type);
  const std::vector<Element>& row = window.inside[0].inside;
  // The text gets what is left of 400 after two pads of 10, two areas of 50 and two gaps of 5,
  // which is 270. The last area ends at 400 - 10 = 390. The first stands at (100 - 20) / 2 = 40,
  // while the one marked top stays at the pad.
  EXPECT_FLOAT_EQ(row[0].box.width, 400 - 20 - 100 - 10) << "a growing part also shrinks";
  EXPECT_FLOAT_EQ(row[2].box.right(), 390);
  EXPECT_FLOAT_EQ(row[1].box.y, 40) << "in the middle of the row";
  EXPECT_FLOAT_EQ(row[2].box.y, 10);
  // A negative place counts back from the far side: 400 - 40 = 360.
  EXPECT_FLOAT_EQ(window.inside[1].box.x, 360) << "from the right edge";
}

TEST_F(Interface, CutsEveryPictureOfAWindowFromTheAtlas) {
  const InterfaceAtlas made = drawInterface(plan, "library");
  size_t pictures = 0;
  // A std::function, because the visit calls itself for the records inside. The path grows on the
  // way down and serves only to name the culprit in a failure.
  const std::function<void(const Value&, const std::string&)> visit = [&](const Value& record,
                                                                          const std::string& path) {
    for (const char* list : {"c", "f"})
      for (const Value& one : record[list].items()) visit(one, path + '/' + one["n"].text());
    for (const char* state : {"u", "o", "d"})
      if (record[state].isObject()) visit(record[state], path + '/' + state);
    // The flag decides under which key a record keeps its region. Records without one are passed
    // over.
    const Value& region = record["ht"].flag() ? record["r"] : record["region"];
    if (!region.isObject()) return;
    ++pictures;
    EXPECT_GT(region["w"].integer() * region["h"].integer(), 0) << path;
    EXPECT_LE(region["x"].integer() + region["w"].integer(), made.atlas.image.width) << path;
    EXPECT_LE(region["y"].integer() + region["h"].integer(), made.atlas.image.height) << path;
  };
  for (const auto& [name, model] : made.models) visit(model, name);
  // Without this the test would also pass if the visit found no regions at all.
  EXPECT_GT(pictures, 100u);
}

TEST_F(Interface, KeepsEveryPlaceInTheColoursOfAFaction) {
  const Atlas plain = drawInterface(plan, "library").atlas,
              red = drawInterface(plan, "library", "faction1").atlas;
  ASSERT_EQ(plain.frames.size(), red.frames.size());
  for (size_t i = 0; i < plain.frames.size(); ++i) {
    const AtlasFrame &a = plain.frames[i], &b = red.frames[i];
    EXPECT_EQ(std::tie(a.name, a.x, a.y, a.width, a.height, a.frameX),
              std::tie(b.name, b.x, b.y, b.width, b.height, b.frameX));
  }
  // The places must agree, but equal pixels would mean that the faction's colours were never
  // applied.
  EXPECT_NE(plain.image.bytes, red.image.bytes);
}

TEST_F(Interface, WordsOfAllLanguagesFitTheirFields) {
  const InterfaceRecipes recipes(plan);
  const std::function<void(const std::string&, const Element&)> visit = [&](const std::string& path,
                                                                            const Element& element) {
    for (const Element& one : element.inside) visit(one.name.empty() ? path : path + '/' + one.name, one);
    const bool writes = element.kind == Element::Kind::text || element.kind == Element::Kind::input;
    if (!writes || element.key.empty()) return;
    for (const auto& [language, all] : recipes.texts.languages()) {
      const std::string text = recipes.texts.text(language, element.key);
      // Each text may shrink to six tenths of its size to fit its box, but no further. The key is
      // looked up anew in each language, so the same box is tried with all of them.
      const float part = recipes.type.fitting(element.style, text, element.box.width, element.box.height);
      EXPECT_GE(part, 0.6f) << path << " in " << language << ": " << text;
    }
  };
  for (const std::string& folder : interfaceFolders(plan)) recipes.forEachWindow(plan, folder, false, visit);
}

/// A pixel on a dark ground to somebody without green cones (Machado, Oliveira and Fernandes, 2009).
Vec3 seenWithoutGreen(const Pixel& pixel) {
  // The weights apply to linear light, so the colour is converted before and after. Each row adds
  // up to 1, as in 0.367 + 0.861 - 0.228, which leaves greys as they are.
  const Vec3 light{toLinear(pixel.r), toLinear(pixel.g), toLinear(pixel.b)};
  return {toDisplay(dot(light, {0.367f, 0.861f, -0.228f})), toDisplay(dot(light, {0.280f, 0.673f, 0.047f})),
          toDisplay(dot(light, {-0.012f, 0.043f, 0.969f}))};
}

TEST_F(Interface, TellsItemsApartInASlot) {
  const InterfaceRecipes recipes(plan);
  std::vector<std::pair<std::string, std::vector<Vec3>>> icons;
  for (const std::string& name : recipes.icons.select({"materials", "parts", "Keycard*"})) {
    Picture picture(48, 48);
    Canvas canvas(picture, 1);
    recipes.icons.draw(canvas, name, {0, 0, 48, 48});
    std::vector<Vec3> seen;
    for (const Pixel& pixel : picture.pixels()) seen.push_back(seenWithoutGreen(pixel));
    icons.emplace_back(name, std::move(seen));
  }
  for (size_t i = 0; i < icons.size(); ++i)
    for (size_t j = i + 1; j < icons.size(); ++j) {
      // Sums the differences of the three channels and takes the mean over all pixels, empty ones
      // included. Two icons that differ by 0.35 on a tenth of their pixels reach only 0.035 and
      // count as too alike.
      float difference = 0;
      for (size_t k = 0; k < 48 * 48; ++k) {
        const Vec3 apart = icons[i].second[k] - icons[j].second[k];
        difference += std::abs(apart.x) + std::abs(apart.y) + std::abs(apart.z);
      }
      EXPECT_GT(difference / (48 * 48), 0.07f) << icons[i].first << " looks like " << icons[j].first;
    }
}

TEST(Texts, ReadsWhatTranslatorsWrite) {
  // A line is split at its first " = ", so a later one belongs to the text. The escapes stand for
  // a line break and a space, here one at the end of the line. A key given twice or an equals sign
  // without spaces is refused.
  const Texts::Language texts = readTexts("# remark\n\na.b = One = two\nc = first\\nsecond\\s\n", "here");
  EXPECT_EQ(texts.at("a.b"), "One = two");
  EXPECT_EQ(texts.at("c"), "first\nsecond ");
  EXPECT_THROW(readTexts("a = 1\na = 2\n", "here"), std::runtime_error);
  EXPECT_THROW(readTexts("a=1\n", "here"), std::runtime_error);
}

}  // namespace
}  // namespace quennary
