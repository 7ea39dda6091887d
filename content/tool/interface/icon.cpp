/*
 * Turns icon recipes into layers of shapes with materials and draws these at the sizes asked for.
 * The constructor passes the recipes to learn() in order, so a colour must stand before its first
 * use, while icons may use icons that come later. picture() keeps finished bitmaps and calls
 * draw(), which first offers an upright icon in its own colours to drawModel() and otherwise draws
 * the layers one over another. For a relief, drawModel() gets the surface from raise(), which
 * walks the same layers. The stores of finished pictures are shared by all Icons objects, so their
 * keys hold a digest of the recipes.
 */
#include "content/tool/interface/icon.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <mutex>
#include <unordered_map>

#include "content/tool/colour.h"
#include "content/tool/world/art.h"

namespace quennary {

namespace {

/// Where a colour's name ends and its changes begin: a sign before a number. Names may hold a sign
/// themselves.
size_t endOfName(const std::string& word) {
  // Begins at 1 because a name has at least one character, and stops before the last because a
  // sign needs a digit behind it. "deep-blue-20" ends at 9, while "deep-blue" is a name to its
  // end.
  for (size_t i = 1; i + 1 < word.size(); ++i)
    if ((word[i] == '+' || word[i] == '-' || word[i] == '/') && std::isdigit(uint8_t(word[i + 1]))) return i;
  return word.size();
}

}  // namespace

// Takes the colour before the first change and applies the changes from left to right, in
// hundredths. "#204060+20/50" is made lighter by 0.2, and then its alpha is halved.
Ink readColour(const std::string& word, const Colours& named, const Statement& where) {
  const size_t end = endOfName(word);
  Ink colour;
  if (word.starts_with('#')) {
    // One hash and six digits: with fewer or more, the changes would not begin at 7.
    if (end != 7) where.fail(fmt::format("\"{}\" is no colour", word));
    colour = ink(uint32_t(std::strtoul(word.c_str() + 1, nullptr, 16)));
  } else {
    const auto found = named.find(std::string_view(word).substr(0, end));
    if (found == named.end()) where.fail(fmt::format("nobody knows the colour \"{}\"", word));
    colour = found->second;
  }
  for (size_t i = end; i < word.size();) {
    const char sign = word[i];
    char* rest = nullptr;
    const float part = std::strtof(word.c_str() + i + 1, &rest) / 100;
    const size_t next = size_t(rest - word.c_str());
    // strtof leaves rest where it began if it finds no number, as at the x of "blue+20x".
    if (next == i + 1) where.fail(fmt::format("\"{}\" is no colour", word));
    if (sign == '/') {
      colour.a *= part;
    } else {
      colour = sign == '+' ? lighter(colour, part) : darker(colour, part);
    }
    i = next;
  }
  return colour;
}

namespace {

/// How many numbers each shape begins with; what follows are its further words.
Shape readPlainShape(const Statement& line, size_t& at) {
  const std::string kind = line.word(at++);
  // C++ does not fix the order in which a call's arguments are evaluated. So each call below has
  // at most one next() among its arguments, and earlier numbers are read into variables first.
  const auto next = [&] { return line.number(at++); };
  // Tells an optional number from a further word by its first character, so no further word may
  // begin with a digit, a minus or a dot.
  const auto more = [&] {
    return at < line.words.size() &&
           (std::isdigit(uint8_t(line.words[at][0])) || line.words[at][0] == '-' || line.words[at][0] == '.');
  };
  const auto points = [&] {
    std::vector<Vec2> list;
    while (more()) {
      const float x = next();
      list.push_back({x, next()});
    }
    if (list.size() < 2) line.fail("a line needs two points at least");
    return list;
  };
  if (kind == "box") {
    const float x = next(), y = next(), width = next(), height = next();
    Corners corners;
    if (more()) {
      const float first = next();
      // One number serves all four corners; otherwise four are needed, clockwise from the top
      // left.
      corners = {first, first, first, first};
      if (more()) corners.topRight = next(), corners.bottomRight = next(), corners.bottomLeft = next();
    }
    return cutBox({x, y, width, height}, corners);
  }
  if (kind == "round") {
    const float x = next(), y = next(), width = next(), height = next();
    return roundBox({x, y, width, height}, next());
  }
  if (kind == "disc" || kind == "ring") {
    const float x = next(), y = next(), radius = next();
    const Shape whole = disc({x, y}, radius);
    return kind == "disc" ? whole : whole.outlined(next());
  }
  if (kind == "gon" || kind == "star") {
    const float x = next(), y = next(), radius = next();
    const int corners = int(next());
    // In a recipe a star's inner number comes before the optional last one, though gon() takes
    // them the other way round.
    const float inner = kind == "star" ? next() : 1;
    return gon({x, y}, radius, corners, more() ? next() : 0, inner);
  }
  if (kind == "poly") return polygon({points()});
  if (kind == "line") {
    // The width stands before the points because points() takes all the numbers that follow.
    const float width = next();
    return stroke(points(), width);
  }
  if (kind == "arc") {
    const float x = next(), y = next(), radius = next(), width = next(), from = next();
    return arc({x, y}, radius, width, from, next());
  }
  line.fail(fmt::format("\"{}\" is no shape", kind));
}

// Applies the further words in the order they are written, each to the shape as it is by then.
// facet is only ever set to true, so the caller must begin with false.
Shape readShape(const Statement& line, size_t at, bool& facet) {
  Shape shape = readPlainShape(line, at);
  while (at < line.words.size()) {
    const std::string& word = line.words[at++];
    if (word == "turn") {
      // Turns about the middle of the shape's own box, unlike "around", which turns about the
      // middle of the icon at 50, 50.
      shape = shape.turned(line.number(at++), shape.around().centre());
    } else if (word == "mirror") {
      const Box box = shape.around();
      // The lambda needs its own copy, as shape is replaced below. The mirror stands at x = 50: a
      // point at 80 asks the original at 20, and a box that ends at 40 has its twin begin at 60.
      // The original stays.
      const Shape other{[shape](Vec2 p) {
                          return shape({100 - p.x, p.y});
                        },
                        {100 - box.right(), box.y, box.width, box.height}};
      shape = shape.with(other);
    } else if (word == "around") {
      const int count = int(line.number(at++));
      // The copies are turned from the first one, not from the growing sum. "around 6" adds five
      // copies, 60 degrees apart; a count of 1 changes nothing.
      const Shape one = shape;
      for (int i = 1; i < count; ++i) shape = shape.with(one.turned(360.f * i / count, {50, 50}));
    } else if (word == "hollow") {
      shape = shape.outlined(line.number(at++));
    } else if (word == "facet") {
      facet = true;
    } else if (word == "soft") {
      const float by = line.number(at++);
      shape = shape.grown(-by).grown(by);
    } else {
      line.fail(fmt::format("what is \"{}\" here?", word));
    }
  }
  return shape;
}

}  // namespace

// Puts a model's statement into the form in which models are drawn, with "hull" before its name.
// Each further word is split at its first equals sign, and a setting given twice keeps the later
// value.
RecipeLine modelLine(const Statement& statement) {
  RecipeLine line;
  line.words = {"hull", statement.word(1)};
  line.place = fmt::format("{}:{}", statement.file, statement.line);
  for (size_t i = 2; i < statement.words.size(); ++i) {
    const std::string& word = statement.words[i];
    const size_t equals = word.find('=');
    if (equals == std::string::npos) statement.fail(fmt::format("\"{}\" is no setting of a model", word));
    line.settings[word.substr(0, equals)] = word.substr(equals + 1);
  }
  return line;
}

Icons::Icons(const Plan& plan, const std::vector<Statement>& recipes) : plan_(plan) {
  for (const Statement& statement : recipes) {
    learn(statement);
    // Depends on the recipes' order as well as their words. It goes into the keys of the stored
    // pictures, so that changed recipes do not find old ones.
    digest_ = digest_ * 31 + std::hash<std::string>()(describe(statement));
  }
  // A model needs an icon made of shapes under the same name, which is drawn where the model would
  // be too small.
  for (const auto& [name, line] : models_)
    if (!has(name)) line.fail(fmt::format("there is no icon \"{}\"", name));
  for (const auto& [name, line] : uses_)
    if (!has(name)) line->fail(fmt::format("there is no icon \"{}\"", name));
  // The entries point into the caller's recipes, which need not live longer than this constructor.
  uses_.clear();
}

std::vector<std::string> Icons::names() const {
  std::vector<std::string> names;
  for (const auto& [name, layers] : icons_) names.push_back(name);
  return names;
}

std::vector<std::string> Icons::select(const std::vector<std::string>& patterns) const {
  std::vector<std::string> selected;
  // Goes through the names first and the patterns second, so a name that fits several patterns is
  // listed once.
  for (const auto& [name, file] : files_)
    for (const std::string_view pattern : patterns) {
      // "*-big" fits names with that ending and "ship*" names with that beginning. A word without
      // a star means the icons of one recipe file, except those whose names begin with "sign-".
      const bool matches =
          pattern.starts_with('*') ? name.ends_with(pattern.substr(1))
          : pattern.ends_with('*')
              ? name.starts_with(pattern.substr(0, pattern.size() - 1))
              : file == fmt::format("interface/icons/{}.txt", pattern) && !name.starts_with("sign-");
      if (!matches) continue;
      selected.push_back(name);
      break;
    }
  return selected;
}

// Gloss and glow come from the name alone, the colour from the whole word: "steel/50" keeps the
// gloss of steel at half its alpha. A plain colour keeps the default gloss and glow; an unknown
// name fails in readColour.
Icons::Material Icons::material(const std::string& word, const Statement& where) const {
  const size_t end = endOfName(word);
  const auto known = materials_.find(std::string_view(word).substr(0, end));
  Material material;
  if (known != materials_.end()) material = known->second;
  material.colour = readColour(word, colours_, where);
  return material;
}

void Icons::learn(const Statement& statement) {
  const std::string& kind = statement.kind();
  if (kind == "colour" || kind == "material") {
    const std::string name = statement.word(1);
    // The right side is evaluated first, so a colour may be made from its own earlier value, and
    // an unknown name fails before an entry exists for it. Materials are entered here too, which
    // lets readColour find them.
    colours_[name] = readColour(statement.word(2), colours_, statement);
    if (kind == "colour") return;
    // An entry that exists is kept, so a second statement for a material changes only the settings
    // it names. Its colour is not stored here, because material() takes it from colours_.
    Material& material = materials_[name];
    for (size_t i = 3; i + 1 < statement.words.size(); i += 2) {
      if (statement.words[i] == "gloss") material.gloss = statement.number(i + 1);
      if (statement.words[i] == "glow") material.glow = statement.number(i + 1);
    }
    return;
  }
  if (kind == "relief") {
    // The set holds file names and icon names together. A bare "relief" marks all icons of its
    // file, and drawModel asks for both.
    if (statement.words.size() == 1) reliefs_.insert(statement.file);
    reliefs_.insert(statement.words.begin() + 1, statement.words.end());
    return;
  }
  if (kind == "model") {
    RecipeLine& line = models_[statement.word(1)] = modelLine(statement);
    for (const char* material : {"hull", "trim", "hot", "lamp"}) {  // also by the names that icons use
      const auto colour = line.settings.find(material);
      // Only values that begin with a known colour are replaced; others stay as they are written.
      if (colour == line.settings.end() ||
          !colours_.contains(std::string_view(colour->second).substr(0, endOfName(colour->second))))
        continue;
      const Ink named = readColour(colour->second, colours_, statement);
      // Rounds to the nearest of 256 steps: 0.5 gives 127.5, so 128, written as 80.
      const auto part = [](float channel) { return int(std::lround(channel * 255)); };
      colour->second = fmt::format("{:02X}{:02X}{:02X}", part(named.r), part(named.g), part(named.b));
    }
    return;
  }
  if (kind != "icon") statement.fail(fmt::format("\"{}\" is nothing an icon recipe knows", kind));
  files_[statement.word(1)] = statement.file;
  std::vector<Layer>& layers = icons_[statement.word(1)];
  // A later icon of the same name replaces the earlier one instead of adding to it.
  layers.clear();
  for (const Statement& line : statement.inside) {
    Layer layer;
    if (line.kind() == "use") {
      layer.kind = Layer::Kind::icon;
      layer.icon = line.word(1);
      // Without numbers the used icon fills the whole field of 100 by 100.
      const float x = line.number(2, 0), y = line.number(3, 0), size = line.number(4, 100);
      layer.box = {x, y, size, size};
      // Checked only when all recipes are read, so the used icon may still follow.
      uses_.emplace_back(layer.icon, &line);
      // A gloss below zero marks a used icon that is to be drawn flat in this one colour; draw()
      // looks for it. The colour is the sixth word, so place and size must be written out before
      // it.
      if (line.words.size() > 5) layer.material = material(line.words[5], line), layer.material.gloss = -1;
    } else {
      layer.kind = line.kind() == "hole" ? Layer::Kind::hole : Layer::Kind::solid;
      // The line's first word is its material, as in "steel box 10 10 80 80".
      if (layer.kind == Layer::Kind::solid) layer.material = material(line.kind(), line);
      bool facet = false;
      layer.shape.push_back(readShape(line, 1, facet));
      // Without gloss, draw() leaves out the dark rim and the shading, and raise() treats the
      // layer as a mark on the surface.
      if (facet) layer.material.gloss = 0;
    }
    layers.push_back(std::move(layer));
  }
}

namespace {

// In units of the icon: how far the dark rim reaches beyond a shape, and how wide the bent band
// inside its edge is.
constexpr float kRim = 2.6f, kBevel = 7;

/// The light comes from the top left, as for everything else in the game.
Ink lit(const Shape& shape, Ink colour, float gloss, Vec2 place, float distance) {
  const Box& box = shape.around();
  const float down = box.height > 0 ? std::clamp((place.y - box.y) / box.height, 0.f, 1.f) : 0.5f;
  // With a gloss of 1 this gives 0.17 at the top, nothing in the middle and -0.17 at the bottom. A
  // shape without height counts as its middle.
  float light = gloss * 0.34f * (0.5f - down);
  if (distance < kBevel) {  // near the edge the surface bends away
    const float step = 0.8f;
    // The distance grows inwards, so its slope points away from the nearest edge. At a top left
    // edge it points right and down, which makes facing positive and the edge light.
    const Vec2 slope{shape({place.x + step, place.y}) - shape({place.x - step, place.y}),
                     shape({place.x, place.y + step}) - shape({place.x, place.y - step})};
    // The lower limit prevents a division by zero where the slope vanishes, as midway between two
    // edges.
    const float facing = (slope.x * 0.62f + slope.y * 0.78f) / std::max(0.001f, length(slope));
    light += gloss * 0.75f * facing * std::clamp(1 - distance / kBevel, 0.f, 1.f);
  }
  return light > 0 ? lighter(colour, std::min(light, 0.85f)) : darker(colour, std::min(-light, 0.85f));
}

}  // namespace

// Adds to one point of a relief what the icon's layers do there, from the lowest up. place is in
// the icon's own units; scale says how many units of the outermost icon one of them makes.
void Icons::raise(const std::string& name, Vec2 place, float scale, Hull::Point& point) const {
  // Leaves out used icons below a twentieth of the full size and places beyond -10 to 110, the
  // same margin that draw() keeps.
  if (scale < 0.05f || std::abs(place.x - 50) > 60 || std::abs(place.y - 50) > 60) return;
  for (const Layer& layer : icons_.find(name)->second) {
    if (layer.kind == Layer::Kind::icon) {
      // For an icon used at 30, 20 with size 50, the place 55, 45 becomes 50, 50, its middle, and
      // the scale is halved.
      const float part = layer.box.width / 100;
      raise(layer.icon, Vec2{place.x - layer.box.x, place.y - layer.box.y} * (1 / part), scale * part, point);
      continue;
    }
    // Measured in units of the outermost icon, so edges are equally round on large and small
    // parts.
    const float inside = layer.shape.front()(place) * scale;
    if (inside <= 0) continue;
    // Clears height and colour together; a later layer then begins from the ground again.
    if (layer.kind == Layer::Kind::hole) {
      point = {};
      continue;
    }
    const Material& material = layer.material;
    const Vec3 colour{toLinear(material.colour.r), toLinear(material.colour.g), toLinear(material.colour.b)};
    // The lowest layer takes its full colour whatever its alpha, as there is nothing below to mix
    // with.
    point.colour = mix(point.colour, colour, point.height > 0 ? material.colour.a : 1);
    point.glow = material.glow * 4;
    if (material.gloss <= 0) {  // a mark on the surface
      point.height += 0.3f;
      continue;
    }
    constexpr float kEdge = 3.2f;
    const float thick = point.height > 0 ? 4.5f : 11, edge = unitRange(inside / kEdge);
    // The edge rises as a quarter circle over 3.2 units. On bare ground, 1.6 units inside give
    // 0.87 of 11, about 9.5; layers on top of others rise by 4.5 at most.
    point.height += thick * std::sqrt(1 - squared(1 - edge));
    point.rough = 0.55f - 0.35f * material.gloss;
    point.metal = material.gloss >= 0.6f ? 0.6f : 0.15f;
  }
}

// Draws the icon from a model or as a relief. Returns false without touching the canvas if it has
// neither or is too small, and draw() then uses the shapes.
bool Icons::drawModel(Canvas& canvas, const std::string& name, Box box) const {
  constexpr int kLeast = 80;         // pixels, and
  constexpr float kLeastUnits = 60;  // units: in anything smaller shapes are clearer
  constexpr int kDrawn = 340;
  const auto model = models_.find(name);
  const auto file = files_.find(name);
  // A model comes before a relief if an icon has both.
  const bool relief = model == models_.end() && file != files_.end() &&
                      (reliefs_.contains(file->second) || reliefs_.contains(name));
  const int side = int(std::lround(box.width * canvas.density()));
  if (side < kLeast || box.width < kLeastUnits || (model == models_.end() && !relief)) return false;

  // One run draws it in many sizes.
  static std::mutex mutex;
  static std::unordered_map<std::string, std::shared_ptr<const Picture>> drawn;
  // Sizes up to 340 pixels share one picture and are scaled down from it; larger ones get their
  // own.
  const int size = std::max(side, kDrawn);
  const std::string key = fmt::format("{} {} {}", relief ? name : model->second.all(), size, digest_);
  std::shared_ptr<const Picture> large;
  {
    const std::lock_guard lock(mutex);
    // Enters an empty pointer for a new key, which means that it is still to be drawn.
    large = drawn[key];
  }
  // Drawn without the lock, so other pictures need not wait. Two threads may draw the same one;
  // the later replaces the earlier, and each keeps its own alive.
  if (!large) {
    if (relief) {
      const Hull hull = buildRelief([&](Vec2 place) {
        Hull::Point point;
        // Reliefs count from their middle, icons from their top left corner.
        raise(name, place + Vec2{50, 50}, 1, point);
        return point;
      });
      large = std::make_shared<const Picture>(drawHull(hull, closeUp(hull, -0.2f, size, size, kMovingRays)));
    } else {
      large = std::make_shared<const Picture>(drawPortrait(plan_, model->second, size));
    }
    const std::lock_guard lock(mutex);
    drawn[key] = large;
  }
  canvas.picture().draw(large->scaled(side, side),
                        int(std::lround((box.x - canvas.corner().x) * canvas.density())),
                        int(std::lround((box.y - canvas.corner().y) * canvas.density())));
  return true;
}

void Icons::draw(Canvas& canvas, const std::string& name, Box box, std::optional<Ink> flat,
                 float turn) const {
  const auto found = icons_.find(name);
  if (found == icons_.end()) throw std::runtime_error(fmt::format("there is no icon \"{}\"", name));

  // Only the shapes can be turned or given a single colour, so such icons skip the models.
  if (!flat && turn == 0 && drawModel(canvas, name, box)) return;
  if (box.width * canvas.density() < 1) return;  // also where icons use each other without end
  // Drawn beside the canvas first: holes go through all layers of this icon, but not through what lies below
  // it.
  const float units = box.width / 100, density = canvas.density();
  // Rounds down below zero as well, where a plain cast would round towards zero and shift the icon
  // by a pixel.
  const auto pixel = [&](float place, float corner) { return int(std::floor((place - corner) * density)); };
  // A tenth of the size is added on each side for rims and glow, which reach beyond the icon's
  // field.
  const int left = pixel(box.x - box.width * 0.1f, canvas.corner().x);
  const int top = pixel(box.y - box.height * 0.1f, canvas.corner().y);
  const int side = int(std::ceil(box.width * 1.2f * density)) + 2;
  Picture own(side, side);
  // Its corner comes from the rounded pixel, not from the box, so both grids match and nothing is
  // resampled. With density 2, a canvas corner at 0 and a box at 10 of width 50, left is 10 and
  // the inner corner is -10.
  Canvas inner(own, density * units,
               {(canvas.corner().x + left / density - box.x) / units,
                (canvas.corner().y + top / density - box.y) / units});

  for (const Layer& layer : found->second) {
    if (layer.kind == Layer::Kind::icon) {
      // A flat colour from the caller goes down through all used icons and wins over a layer's
      // own.
      std::optional<Ink> colour = flat;
      if (!flat && layer.material.gloss < 0) colour = layer.material.colour;
      draw(inner, layer.icon, layer.box, colour);
      continue;
    }
    const Shape shape = turn == 0 ? layer.shape.front() : layer.shape.front().turned(turn, {50, 50});
    const Material& material = layer.material;
    if (layer.kind == Layer::Kind::hole) {
      for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
          const Vec2 place{inner.corner().x + (x + 0.5f) / inner.density(),
                           inner.corner().y + (y + 0.5f) / inner.density()};
          // The distance in pixels from the pixel's centre: on the edge itself it is 0, so half of
          // the pixel is taken away.
          const float cover = std::clamp(shape(place) * inner.density() + 0.5f, 0.f, 1.f);
          if (cover > 0) own.at(x, y) = own.at(x, y) * (1 - cover);
        }
    } else if (flat) {
      inner.fill(shape, *flat);
    } else {
      // Drawn before the shape, which covers all but the part that sticks out.
      if (material.gloss > 0) inner.fill(shape.grown(kRim), ink(0x04080E, 0.75f * material.colour.a));
      if (material.gloss > 0)
        inner.fillDeep(shape, [&](Vec2 place, float distance) {
          return lit(shape, material.colour, material.gloss, place, distance);
        });
      else
        inner.fill(shape, material.colour);
      if (material.glow > 0) inner.glow(shape, material.colour.faded(material.glow), 9);
    }
  }
  canvas.picture().draw(own, left, top);
}

// Draws an icon with a border of rim units around it, or returns the stored bitmap if the same was
// asked for before.
std::shared_ptr<const Bitmap> Icons::picture(const std::string& name, float side, float rim, float density,
                                             std::optional<Ink> flat, float turn) const {
  static std::mutex mutex;
  static std::unordered_map<std::string, std::shared_ptr<const Bitmap>> drawn;
  std::string key = fmt::format("{} {} {} {} {} {}", digest_, name, side, rim, density, turn);
  if (flat) key += fmt::format(" {} {} {} {}", flat->r, flat->g, flat->b, flat->a);
  {
    const std::lock_guard lock(mutex);
    if (const auto found = drawn.find(key); found != drawn.end()) return found->second;
  }
  // A side of 32 with a rim of 4 at density 2 needs 80 pixels. Parts of a pixel are rounded up so
  // that nothing is cut off.
  const int pixels = int(std::ceil((side + 2 * rim) * density));
  Picture picture(pixels, pixels);
  Canvas canvas(picture, density, {-rim, -rim});
  draw(canvas, name, {0, 0, side, side}, flat, turn);
  auto made = std::make_shared<const Bitmap>(toBitmap(picture));
  const std::lock_guard lock(mutex);
  // If another thread was faster, its bitmap stays and this one is dropped, so all callers share
  // the same one.
  return drawn.try_emplace(std::move(key), std::move(made)).first->second;
}

}  // namespace quennary
