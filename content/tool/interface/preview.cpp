/*
 * Draws chosen windows, sheets and icons into one bitmap to look at. previewInterface splits its
 * list of names into switches and wishes, gathers a picture for what matches, and lets sheetOf lay
 * the pictures out. Icons and sheets are drawn straight from the recipes, while windows pass
 * through drawInterface first and are then drawn by Preview from the records and the atlas it
 * returns. Preview's measure and draw walk the records alike, because the first decides the size
 * and corner of the canvas that the second fills.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <optional>
#include <set>
#include <stdexcept>

#include "content/tool/interface/interface.h"
#include "content/tool/interface/recipes.h"
#include "content/tool/interface/type.h"

namespace quennary {

namespace {

float real(const Value& value, float fallback = 0) { return float(value.real(fallback)); }

/// Draws records from the finished atlas, so that what one sees is what the game gets.
class Preview {
 public:
  /// Of `switches`, "+PART" shows what is hidden at first, and "-PART" hides what isn't.
  Preview(const Plan& plan, const Atlas& atlas, std::string language, std::set<std::string> switches)
      : type_(plan.folder() / "fonts"),
        texts_(plan),
        atlas_(atlas),
        language_(std::move(language)),
        switches_(std::move(switches)) {}

  /// What a record covers, texts included.
  void measure(const Value& record, Vec2 at, Box& all) const {
    if (hidden(record)) return;
    // Places are relative to the parent, so they add up on the way down. draw does the same.
    at = at + place(record);
    record["c"].each([&](const Value& child) { measure(child, at, all); });
    if (record["t"] == "b") measure(record["u"], at, all);
    const Vec2 size = shownSize(record);
    // A part without a width of its own adds nothing here, but its children were counted above.
    if (size.x <= 0) return;
    // The far edges come from the box as it was, so they are worked out before x and y move.
    const float right = std::max(all.right(), at.x + size.x), bottom = std::max(all.bottom(), at.y + size.y);
    all.x = std::min(all.x, at.x), all.y = std::min(all.y, at.y);
    all.width = right - all.x, all.height = bottom - all.y;
  }

  void draw(Canvas& canvas, const Value& record, Vec2 at, float alpha) const {
    if (hidden(record)) return;
    at = at + place(record);
    const std::string kind = record["t"].text();
    if (kind != "i" || record["ht"].flag()) alpha *= real(record["a"], 1);
    if (kind == "dc") {
      // Alpha multiplies on the way down: a picture with 0.5 inside a container with 0.5 is drawn
      // at 0.25.
      record["c"].each([&](const Value& child) { draw(canvas, child, at, alpha); });
    } else if (kind == "b") {
      draw(canvas, record["u"], at, alpha);
    } else if (kind == "i" && record["ht"].flag()) {
      drawPicture(canvas, record["r"], record["f"], record, at, alpha);
    } else if (kind == "mc") {
      // A clip stands still here: its first frame is the one that is drawn, and shownSize measures
      // the same one.
      const Value& frame = record["f"].at(0);
      drawPicture(canvas, frame["region"], frame["framerect"], record, at, alpha);
    } else if (kind == "tf") {
      drawText(canvas, record, at);
    }
  }

 private:
  bool hidden(const Value& record) const {
    const std::string name = record["n"].text();
    return record["hidden"].flag() ? !switches_.contains("+" + name) : switches_.contains("-" + name);
  }

  static Vec2 place(const Value& record) { return {real(record["tm"]["tx"]), real(record["tm"]["ty"])}; }

  static Vec2 shownSize(const Value& record) {
    // A size given in the record wins. Otherwise it comes from the frame if that has a width, else
    // from the region, and is turned from pixels into units: 128 pixels with "s" 2 show as 64
    // units.
    if (record["t"] == "tf" || record["w"].isNumber()) return {real(record["w"]), real(record["h"])};
    const bool clip = record["t"] == "mc";
    const Value& region = clip ? record["f"].at(0)["region"] : record["r"];
    const Value& frame = clip ? record["f"].at(0)["framerect"] : record["f"];
    const Value& size = frame["w"].real() > 0 ? frame : region;
    const float scale = real(record["s"], 1);
    return {real(size["w"]) / scale, real(size["h"]) / scale};
  }

  /// A pixel of the atlas between four neighbours, as the graphics card reads it.
  Pixel sample(float x, float y) const {
    const auto at = [&](int u, int v) {
      const uint8_t* p = atlas_.image.row(std::clamp(v, 0, atlas_.image.height - 1)) +
                         std::clamp(u, 0, atlas_.image.width - 1) * 4;
      return Pixel{float(p[0]) / 255, float(p[1]) / 255, float(p[2]) / 255, float(p[3]) / 255};
    };
    // Pixel centres lie at halves. At x = 10.5 this gives u = 10 and a = 0, so pixel 10 alone
    // counts; at x = 10 it gives u = 9 and a = 0.5, an equal mix of 9 and 10. Neighbours beyond
    // the edge repeat the edge.
    x -= 0.5f, y -= 0.5f;
    const int u = int(std::floor(x)), v = int(std::floor(y));
    const float a = x - float(u), b = y - float(v);
    return (at(u, v) * (1 - a) + at(u + 1, v) * a) * (1 - b) +
           (at(u, v + 1) * (1 - a) + at(u + 1, v + 1) * a) * b;
  }

  void drawPicture(Canvas& canvas, const Value& region, const Value& frame, const Value& record, Vec2 at,
                   float alpha) const {
    const float scale = real(record["s"], 1), left = real(region["x"]), top = real(region["y"]);
    const float offX = real(frame["x"]), offY = real(frame["y"]);
    const float width = real(region["w"]), height = real(region["h"]);
    const Vec2 size = shownSize(record);
    const Value& grid = record["scale9"];
    // From a place on the screen, in units, to one in the picture, in its pixels.
    const auto along = [&](float place, float shown, float natural, float from, float middle) {
      // Without a grid, places only scale. With one, the two borders keep their size and the
      // middle stretches. Take a natural length of 30, a border of 10, a middle of 10 and a shown
      // length of 100, at scale 1: place 5 stays 5, 50 becomes 10 + 40 * 10 / 80 = 15, and 95
      // becomes 25. The lower limit of 0.01 keeps the division valid when the borders fill the
      // whole part.
      if (grid.isNone()) return place * scale;
      const float to = natural - from - middle, stretched = shown - from - to;
      if (place < from) return place * scale;
      if (place > shown - to) return (place - shown + natural) * scale;
      return (from + (place - from) * middle / std::max(0.01f, stretched)) * scale;
    };
    const float density = canvas.density();
    // Rounding down here and up below, with one more pixel, covers parts that start within a
    // pixel. The tests on u and v drop the samples that lie outside.
    const int x0 = int(std::floor((at.x - canvas.corner().x) * density)),
              y0 = int(std::floor((at.y - canvas.corner().y) * density));
    const int across = int(std::ceil(size.x * density)) + 1, down = int(std::ceil(size.y * density)) + 1;
    // Four samples a pixel stand for what the screen's own filter does when art is shown smaller than drawn.
    for (int y = y0; y < y0 + down; ++y)
      for (int x = x0; x < x0 + across; ++x) {
        if (!canvas.picture().holds(x, y)) continue;
        Pixel sum;
        for (int i = 0; i < 4; ++i) {
          // The two bits of i pick the offsets 0.25 and 0.75 in each direction. Dividing by the
          // density turns canvas pixels into units, measured from the part's own corner.
          const float u = (x + 0.25f + 0.5f * float(i & 1)) / density + canvas.corner().x - at.x;
          const float v = (y + 0.25f + 0.5f * float(i >> 1)) / density + canvas.corner().y - at.y;
          if (u < 0 || v < 0 || u > size.x || v > size.y) continue;
          // The frame's offset moves the place into the region. With a frame x of -4, the first 4
          // pixels of the picture fall before the region and stay empty.
          const float s = along(u, size.x, width / scale, real(grid["x"]), real(grid["w"])) + offX;
          const float t = along(v, size.y, height / scale, real(grid["y"]), real(grid["h"])) + offY;
          if (s < 0 || t < 0 || s > width || t > height) continue;
          sum = sum + sample(left + s, top + t) * (0.25f * alpha);
        }
        Pixel& below = canvas.picture().at(x, y);
        // Skipped samples still count as a quarter that adds nothing, so with two of four samples
        // inside an opaque picture the pixel gets half its cover. The colours are taken as already
        // multiplied by their alpha.
        below = sum + below * (1 - sum.a);
      }
  }

  void drawText(Canvas& canvas, const Value& record, Vec2 at) const {
    TextStyle style;
    const bool heading = record["f"] == "heading", bold = record["bold"].flag();
    style.face = heading ? (bold ? "head-bold" : "head") : (bold ? "bold" : "body");
    style.size = real(record["fs"], 20);
    style.colour = uint32_t(record["fc"].integer());
    style.across = record["ha"].text("left"), style.down = record["va"].text("center");
    style.capitals = record["caps"].flag(), style.wraps = record["wrap"].flag();
    style.spacing = real(record["ls"]), style.shadow = real(record["sh"], 0.6f);
    const std::string key = record["k"].text();
    // A key wins over the literal text and is looked up in the chosen language.
    std::string text = key.empty() ? record["tx"].text() : texts_.text(language_, key);
    if (text.empty() && !record["in"].flag()) {  // the game fills it in: show which part it is
      text = record["n"].text();
      style.colour = 0x6C8AA8, style.capitals = false;
    }
    type_.draw(canvas, style, text, {at.x, at.y, real(record["w"]), real(record["h"])});
  }

  Type type_;
  Texts texts_;
  const Atlas& atlas_;
  std::string language_;
  std::set<std::string> switches_;
};

/// Puts pictures side by side, in lines of about equal length.
Picture sheetOf(const std::vector<Picture>& pictures, Pixel ground) {
  int widest = 0;
  float area = 0;
  for (const Picture& one : pictures) {
    widest = std::max(widest, one.width());
    area += float(one.width()) * float(one.height());
  }
  // Aims at a sheet somewhat wider than high, but never narrower than the widest picture. Four
  // pictures of 100 by 100 have an area of 40000, so the room is 260 and two fit in a line.
  const int room = std::max(widest, int(std::sqrt(area) * 1.3f));
  std::vector<std::pair<int, int>> places;
  int x = 0, y = 0, line = 0, right = 0;
  for (const Picture& one : pictures) {
    if (x > 0 && x + one.width() > room) x = 0, y += line, line = 0;
    places.emplace_back(x, y);
    x += one.width();
    right = std::max(right, x), line = std::max(line, one.height());
  }
  Picture sheet(right, y + line, ground);
  for (size_t i = 0; i < pictures.size(); ++i) sheet.draw(pictures[i], places[i].first, places[i].second);
  return sheet;
}

/// Every icon at the size of a slot and large, to see whether one tells them apart.
std::vector<Picture> iconPictures(const Plan& plan, const std::function<bool(const std::string&)>& wanted,
                                  float scale) {
  const InterfaceRecipes recipes(plan);
  const std::vector<std::string> names = recipes.icons.names();
  std::vector<Picture> pictures;
  // The pictures are made first and drawn in a second pass. Both loops need the same test, since
  // `next` steps along by position and would pair names with the wrong pictures.
  for (const std::string& name : names)
    if (wanted("icons") || wanted(name)) pictures.emplace_back(int(170 * scale), int(122 * scale));
  size_t next = 0;
  for (const std::string& name : names) {
    if (!wanted("icons") && !wanted(name)) continue;
    Canvas canvas(pictures[next++], scale);
    recipes.icons.draw(canvas, name, {8, 8, 92, 92});
    recipes.icons.draw(canvas, name, {112, 30, 48, 48});
    TextStyle style;
    style.size = 14, style.across = "center";
    recipes.type.draw(canvas, style, name, {2, 102, 166, 18});
  }
  return pictures;
}

/// The pictures of a sheet, each with its name.
void sheetPictures(const Plan& plan, const std::string& recipe, const std::string& accent, float scale,
                   std::vector<Picture>& pictures) {
  const InterfaceRecipes recipes(plan, accent);
  TextStyle style;
  style.size = 13, style.across = "center";
  for (const Statement& line : recipes.expand(plan, {recipe})) {
    if (line.kind() != "picture") continue;
    const Picture one = drawPicture(line, recipes, scale);
    const int width = std::max(one.width(), int(120 * scale)), label = int(18 * scale);
    Picture picture(width + 12, one.height() + label + 12);
    picture.draw(one, (width + 12 - one.width()) / 2, 6);
    Canvas canvas(picture, scale);
    // The canvas takes units while the picture was laid out in pixels, hence the divisions by the
    // scale. The name goes in the strip kept free below the drawing.
    recipes.type.draw(canvas, style, line.word(1),
                      {0, float(one.height() + 6) / scale, float(width + 12) / scale, 18});
    pictures.push_back(std::move(picture));
  }
}

}  // namespace

// Names are parted by commas. "+PART" and "-PART" become switches, "NAME@X:Y" puts a window at
// that place on a shared screen, and a name that ends in * matches whatever begins with the rest.
// A place that can't be read, as in "shop@3", counts as none, and "shop" gets a picture of its
// own.
Bitmap previewInterface(const Plan& plan, const std::string& names, const std::string& language,
                        float scale) {
  constexpr Pixel kGround{0.05f, 0.075f, 0.12f, 1};
  std::set<std::string> switches;
  std::vector<std::pair<std::string, std::optional<Vec2>>> list;  // names, and places on one screen
  for (std::string_view rest = names; !rest.empty();) {
    const std::string one(rest.substr(0, rest.find(',')));
    // The last name has no comma after it, so the step is limited to what is left.
    rest.remove_prefix(std::min(rest.size(), one.size() + 1));
    if (one.starts_with('+') || one.starts_with('-')) {
      switches.insert(one);
      continue;
    }
    const size_t sign = one.find('@');
    float x = 0, y = 0;
    const bool placed = sign != std::string::npos && std::sscanf(one.c_str() + sign, "@%f:%f", &x, &y) == 2;
    list.emplace_back(one.substr(0, sign), placed ? std::optional(Vec2{x, y}) : std::nullopt);
  }
  const auto wanted = [&](const std::string& text) {
    return std::any_of(list.begin(), list.end(), [&](const auto& one) {
      const std::string& name = one.first;
      return text == name || (name.ends_with('*') && text.starts_with(name.substr(0, name.size() - 1)));
    });
  };
  std::string accent;
  // An accent is picked by naming it in the same list. Where several match, as with "*", the last
  // of kAccents wins.
  for (const char* one : kAccents)
    if (wanted(one)) accent = one;
  std::vector<Picture> pictures = iconPictures(plan, wanted, scale);
  Picture screen(0, 0);
  // sizeof counts the closing zero of the literal, which makes up for the slash:
  // "interface/sheets/buttons.txt" is compared as "sheets/buttons".
  for (const std::string& recipe : plan.list("interface/sheets", ".txt"))
    if (wanted(recipe.substr(sizeof("interface"), recipe.size() - sizeof("interface") - 4)))
      sheetPictures(plan, recipe, accent, scale, pictures);
  for (const std::string& folder : interfaceFolders(plan)) {
    // Drawing a folder takes a moment; its text tells quickly whether a window is there.
    bool there = wanted(folder);
    for (const std::string& recipe : plan.list("interface/" + folder, ".txt"))
      for (const Statement& line : readStatements(plan.read(recipe), recipe))
        there = there || wanted(line.word(1));
    if (!there) continue;
    const InterfaceAtlas made = drawInterface(plan, folder, accent, true);
    // The preview holds a reference to the atlas, so `made` has to outlive it.
    const Preview preview(plan, made.atlas, language, switches);
    for (const auto& [model, record] : made.models) {
      if (!wanted(model) && !wanted(folder)) continue;
      bool placed = false;
      // A window listed with several places is drawn at each of them. The shared screen is made
      // when the first such window turns up, and its size is in units times the scale.
      for (const auto& [name, place] : list)
        if (name == model && place) {
          if (screen.width() == 0) screen = Picture(int(1024 * scale), int(700 * scale), kGround);
          Canvas canvas(screen, scale);
          preview.draw(canvas, record, *place, 1);
          placed = true;
        }
      if (placed) continue;
      // Starting from one unit at the origin gives even an empty window a picture with a size. The
      // margin of 12 follows, and the box's corner becomes the canvas corner, so a part that
      // starts at -20 lies 12 units from the left edge.
      Box all{0, 0, 1, 1};
      preview.measure(record, {}, all);
      all = all.inset(-12);
      Picture picture(int(all.width * scale), int(all.height * scale), kGround);
      Canvas canvas(picture, scale, {all.x, all.y});
      preview.draw(canvas, record, {}, 1);
      pictures.push_back(std::move(picture));
    }
  }
  if (screen.width() > 0) pictures.push_back(std::move(screen));
  if (pictures.empty()) throw std::runtime_error("no recipe makes \"" + names + "\"");
  return toBitmap(sheetOf(pictures, kGround));
}

}  // namespace quennary
