/*
 * Turns laid-out elements into nested records and draws the pictures they show. add takes one
 * window, and records and record walk down its tree; each look or icon goes through drawing, which
 * draws a picture once and gives it to the packer. Where a picture lies in the atlas is known only
 * after packing, so such records wait in open_ with the key of their picture. finish packs, fills
 * in these places and hands out the models, so it has to come after the last add.
 */
#include "content/tool/interface/model.h"

#include <fmt/format.h>

#include <cmath>

namespace quennary {

namespace {

// Rounds to two decimals in double: 0.1f gives 0.1, where a float merely widened would give
// 0.10000000149 and so on.
double rounded(float value) { return std::round(double(value) * 100) / 100; }

Value moved(float x, float y) {
  return Value::object({{"a", 1}, {"b", 0}, {"c", 0}, {"d", 1}, {"tx", rounded(x)}, {"ty", rounded(y)}});
}

Value rectangle(double x, double y, double width, double height) {
  return Value::object({{"x", x}, {"y", y}, {"w", width}, {"h", height}});
}

}  // namespace

ModelWriter::ModelWriter(std::string atlas, const Style& style, const Icons& icons, bool library,
                         float density)
    : atlas_(std::move(atlas)), style_(style), icons_(icons), library_(library), density_(density) {}

// The key decides which pictures are shared. For an icon it holds the smaller side of the box, the
// colour and the turn; for a look the measured size, so boxes that measure alike use one picture.
// The reference returned points into drawings_.
const ModelWriter::Drawing& ModelWriter::drawing(const std::string& look, float width, float height,
                                                 const Element& element, float turn) {
  const Statement& where = *element.source;
  const std::string& colour = element.colour;
  const float density = element.rough ? 1 : density_;
  const bool icon = !style_.hasLook(look);
  if (icon && !icons_.has(look)) where.fail(fmt::format("there is no look or icon \"{}\"", look));
  Drawing made;
  if (icon) {
    // Rounded up to whole units: a side of 48 gives 3.84, so 4 units of room and a picture 56
    // units wide.
    const float side = std::min(width, height), rim = std::ceil(side * 0.08f);
    made = {fmt::format("{}-{}{}{}{}", look, side, colour, element.rough ? "-rough" : "",
                        turn != 0 ? fmt::format("-{}", turn) : ""),
            {rim, rim, rim, rim},
            side,
            side,
            {},
            false,
            density};
  } else {
    // Measuring comes first because the key needs the size; the look is drawn further below, and
    // only if that key is new.
    const Part part = style_.measure(look, width, height, density, element.whole);
    made = {fmt::format("{}-{}x{}{}", look, part.width, part.height, element.rough ? "-rough" : ""),
            part.spread,
            part.width,
            part.height,
            part.fixed,
            part.stretches,
            part.density};
  }
  const auto [place, fresh] = drawings_.try_emplace(made.key, made);
  if (!fresh) return place->second;

  if (icon) {
    std::optional<Ink> flat;
    if (!colour.empty()) flat = style_.colour(colour, where);
    packer_.add(made.key, *icons_.picture(look, made.width, made.spread.left, density, flat, turn));
  } else {
    const Part part = style_.draw(look, width, height, density, element.whole);
    packer_.add(made.key, part.picture, AtlasPacker::Edges::whole);
  }
  return place->second;
}

// `drawn.width` leaves out the room around the look, but the picture has it, so the spread is
// added here. A look 30 wide with a spread of 4 and 10 fixed on each side, in a box of 200, gets a
// "w" of 208 and a middle that starts at 14 and is 10 wide.
void ModelWriter::stretch(Value& record, const Drawing& drawn, Box box) const {
  if (!drawn.stretches) return;
  const Edges &spread = drawn.spread, &fixed = drawn.fixed;
  record.set("w", rounded(box.width + spread.left + spread.right));
  record.set("h", rounded(box.height + spread.top + spread.bottom));
  record.set("scale9", rectangle(rounded(spread.left + fixed.left), rounded(spread.top + fixed.top),
                                 rounded(drawn.width - fixed.left - fixed.right),
                                 rounded(drawn.height - fixed.top - fixed.bottom)));
}

Value ModelWriter::picture(const std::string& look, const Element& element, Box box, Vec2 origin) {
  const Drawing& drawn = drawing(look, box.width, box.height, element);
  const Edges& spread = drawn.spread;
  if (!style_.hasLook(look)) {  // icons stay square
    // Centred in the box: in one of 60 by 40 the icon is 40 wide and moves 10 to the right.
    box = {box.x + (box.width - drawn.width) / 2, box.y + (box.height - drawn.height) / 2, drawn.width,
           drawn.height};
  }
  Value record = Value::object({{"t", "i"},
                                {"n", "image"},
                                {"a", rounded(element.alpha)},
                                {"tm", moved(box.x - spread.left - origin.x, box.y - spread.top - origin.y)},
                                {"ht", true},
                                {"tn", atlas_},
                                {"s", rounded(drawn.density)}});
  stretch(record, drawn, box);
  // The record goes out now and gets its place in the atlas in finish, so the one kept here and
  // the one returned have to refer to the same value.
  open_.emplace_back(record, drawn.key);
  return record;
}

// Gives the bare picture where that is enough. An icon on top or a touch area larger than the box
// needs a container: first the area, then the look, then the icon in the middle of the box. With
// 10 more above and below, a box of 100 by 30 is touched in 100 by 50.
Value ModelWriter::state(const Element& element, const std::string& look, Vec2 origin) {
  const Box box = element.box;
  Value shown = picture(look, element, box, origin);
  const Edges& touch = element.touch;
  const Box reach{box.x - touch.left, box.y - touch.top, box.width + touch.left + touch.right,
                  box.height + touch.top + touch.bottom};
  const bool reachesOut = reach.width > box.width || reach.height > box.height;
  if (element.icon.empty() && !reachesOut) return shown;
  Value parts = Value::list();
  if (reachesOut) {
    parts.push(Value::object({{"t", "i"},
                              {"n", "touch"},
                              {"a", 1},
                              {"tm", moved(reach.x - origin.x, reach.y - origin.y)},
                              {"ht", false},
                              {"w", rounded(reach.width)},
                              {"h", rounded(reach.height)},
                              {"ea", 0}}));
  }
  parts.push(std::move(shown));
  if (!element.icon.empty()) {
    const float side = element.iconSize;
    const Vec2 middle = box.centre();
    parts.push(
        picture(element.icon, element, {middle.x - side / 2, middle.y - side / 2, side, side}, origin));
  }
  return Value::object({{"t", "dc"}, {"n", "state"}, {"a", 1}, {"tm", moved(0, 0)}, {"c", std::move(parts)}});
}

Value ModelWriter::record(const Element& element, Vec2 origin) {
  using Kind = Element::Kind;
  const Box& box = element.box;
  // The number runs on through all models of this writer, so that names made here don't repeat
  // among themselves.
  const std::string name = element.name.empty() ? fmt::format("instance{}", ++unnamed_) : element.name;
  const auto begin = [&](const char* type, Vec2 at) {
    return Value::object({{"t", type},
                          {"n", name},
                          {"a", rounded(element.alpha)},
                          {"tm", moved(at.x - origin.x, at.y - origin.y)}});
  };
  const Vec2 corner{box.x, box.y};
  switch (element.kind) {
    case Kind::order:
      break;
    case Kind::group: {
      // Boxes share one system of coordinates, while a record counts from the container above it.
      // With a corner at 100,50 and a child at 120,60, the child is placed at 20,10.
      const Vec2 own = element.centred ? box.centre() : corner;
      Value record = begin("dc", own), parts = Value::list();
      for (const Element& child : element.inside) records(child, own, parts);
      record.set("c", std::move(parts));
      return record;
    }
    case Kind::text:
    case Kind::input: {
      const TextStyle& style = element.style;
      Value record = begin("tf", corner);
      record.set("w", rounded(box.width)), record.set("h", rounded(box.height));
      record.set("tx", element.text), record.set("fs", rounded(style.size)), record.set("fc", style.colour);
      record.set("ha", style.across), record.set("va", style.down);
      // The face is split in two here: "headbold" would give the font "heading" and the flag
      // "bold".
      const bool heading = style.face.starts_with("head");
      record.set("f", heading ? "heading" : "text");
      if (style.face.ends_with("bold")) record.set("bold", true);
      if (!element.key.empty()) record.set("k", element.key);
      if (element.kind == Kind::input) record.set("in", true);
      if (style.wraps) record.set("wrap", true), record.set("ld", rounded(style.size * (Type::kLine - 1)));
      if (style.capitals) record.set("caps", true);
      if (style.spacing != 0) record.set("ls", rounded(style.spacing));
      record.set("sh", rounded(style.shadow));
      return record;
    }
    case Kind::image: {
      if (element.looks.empty()) element.source->fail("what does it look like?");
      if (library_ || element.name.empty() || element.name == "image") {
        Value record = picture(element.looks.front(), element, box, origin);
        record.set("n", name);
        return record;
      }
      // The game names every picture "image" and finds it in a container of the name that the recipe gives.
      Value record = begin("dc", corner);
      // The picture inside carries the element's alpha already, so the container stays at 1.
      record.set("a", 1);
      record.set("c", Value::list({picture(element.looks.front(), element, box, corner)}));
      return record;
    }
    case Kind::button: {
      if (element.looks.empty()) element.source->fail("what does it look like?");
      Value record = begin("b", corner);
      const std::string& look = element.looks.front();
      const auto named = [&](const char* state) {
        // A state without a look of its own shows the plain one, so recipes may leave out ".over"
        // and ".down".
        return style_.hasLook(look + state) ? look + state : look;
      };
      record.set("u", state(element, look, corner));
      record.set("o", state(element, named(".over"), corner));
      record.set("d", state(element, named(".down"), corner));
      return record;
    }
    case Kind::frames:
    case Kind::spin: {
      if (element.looks.empty()) element.source->fail("what does it look like?");
      Value frames = Value::list(), labels = Value::list();
      // Points into drawings_ while the loop adds to it, so that has to be a map whose entries
      // stay in place.
      const Drawing* first = nullptr;
      const bool spins = element.kind == Kind::spin;
      // For a spin `gap` is the number of steps, at least two. With 8 the turns are 0, 45 and so
      // on up to 315; 360 would show the first picture again.
      const int count = spins ? std::max(2, int(element.gap)) : int(element.labels.size());
      for (int i = 0; i < count; ++i) {
        const std::string look =
            spins ? element.looks.front() : element.looks.front() + "." + element.labels[size_t(i)];
        const Drawing& drawn = drawing(look, box.width, box.height, element, spins ? 360.f * i / count : 0);
        if (!first) first = &drawn;
        // The record has one place for all frames, taken from the first, so a frame with other
        // room on the left or another width would jump.
        if (drawn.spread.left != first->spread.left || drawn.width != first->width)
          element.source->fail("all states need the same size and room around them");
        // Left without "t", by which finish tells a frame of a clip from an image.
        Value frame = Value::object();
        open_.emplace_back(frame, drawn.key);
        frames.push(std::move(frame));
        if (!spins) labels.push(element.labels[size_t(i)]);
      }
      Value record = begin("mc", {corner.x - first->spread.left, corner.y - first->spread.top});
      if (!spins) stretch(record, *first, box);
      record.set("tn", atlas_), record.set("s", rounded(first->density)), record.set("f", std::move(frames));
      if (!spins) record.set("l", std::move(labels));
      return record;
    }
    case Kind::area:
      return Value::object({{"t", "i"},
                            {"n", name},
                            {"a", 1},
                            {"tm", moved(corner.x - origin.x, corner.y - origin.y)},
                            {"ht", false},
                            {"w", rounded(box.width)},
                            {"h", rounded(box.height)},
                            {"ea", 0}});
  }
  return {};
}

void ModelWriter::records(const Element& element, Vec2 origin, Value& list) {
  if (element.kind == Element::Kind::order) {
    // The children join the list of the container above and keep its origin, so the order itself
    // leaves no record.
    for (const Element& child : element.inside) records(child, origin, list);
    return;
  }
  Value made = record(element, origin);
  if (element.hidden) made.set("hidden", true);
  list.push(std::move(made));
}

void ModelWriter::add(const std::string& name, Element root) {
  Vec2 origin;
  if (root.centred) origin = root.box.centre();
  // A given place wins over the centre. It is negated because the origin is subtracted later: with
  // a place of 10,20 a part at 5,5 comes to 15,25.
  if (root.place) origin = {-root.place->x, -root.place->y};
  if (root.kind != Element::Kind::group) {
    const bool image = root.kind == Element::Kind::image;
    if (root.looks.empty()) root.source->fail("what does it look like?");
    // An image goes straight to picture, since record may wrap a named one in a container.
    Value model = image ? picture(root.looks.front(), root, root.box, origin) : record(root, origin);
    model.set("n", name);
    models_.emplace_back(name, std::move(model));
    return;
  }
  Value parts = Value::list();
  for (const Element& child : root.inside) records(child, origin, parts);
  models_.emplace_back(
      name,
      Value::object({{"t", "dc"}, {"n", name}, {"a", 1}, {"tm", moved(0, 0)}, {"c", std::move(parts)}}));
}

Atlas ModelWriter::finish(std::vector<std::pair<std::string, Value>>& models) {
  Atlas atlas = packer_.pack(atlas_);
  // The keys are views of the names in atlas.frames, which must not change while this map is in
  // use.
  std::map<std::string_view, const AtlasFrame*> frames;
  for (const AtlasFrame& frame : atlas.frames) frames[frame.name] = &frame;
  for (auto& [record, key] : open_) {
    const AtlasFrame& frame = *frames.at(key);
    const bool clip = !record.has("t");
    record.set(clip ? "region" : "r", rectangle(frame.x, frame.y, frame.width, frame.height));
    record.set(clip ? "framerect" : "f",
               rectangle(frame.frameX, frame.frameY, frame.frameWidth, frame.frameHeight));
  }
  for (auto& model : models_) models.push_back(std::move(model));
  models_.clear();
  return atlas;
}

}  // namespace quennary
