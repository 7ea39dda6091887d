/*
 * Turns the JSON description of the models into flat arrays. ModelData::read() takes the atlas
 * names first, because each picture is resolved to an index in that list, and then one Reader
 * appends the models. Records stand with a parent before all that is inside it, while pictures and
 * texts go to arrays of their own that a record points into by index. Missing fields get defaults,
 * and a part of unknown kind or too deep down is dropped with all that is in it.
 */
#include "game/assets/models/model_data.h"

#include <algorithm>

#include "base/json.h"

namespace quennary {
namespace {

using Record = ModelData::Record;
using Kind = ModelData::Kind;

// read() calls itself once for each level, so this bounds the stack that a document can use.
constexpr int kDeepest = 40;
constexpr size_t kMostRecords = 200'000;

float real(const Value& value, double fallback = 0) { return float(value.real(fallback)); }

Rect rect(const Value& value) {
  return {real(value["x"]), real(value["y"]), real(value["w"]), real(value["h"])};
}

// Two types need a flag as well: "i" is an image only with `ht`, and "tf" an input only with `in`.
// An unknown type returns group, so `known` has to be looked at first.
Kind kindOf(const Value& from, bool& known) {
  const std::string_view type = from["t"].view();
  known = true;
  if (type == "dc") return Kind::group;
  if (type == "i") return from["ht"].flag() ? Kind::image : Kind::area;
  if (type == "mc") return Kind::clip;
  if (type == "b") return Kind::button;
  if (type == "tf") return from["in"].flag() ? Kind::input : Kind::text;
  known = false;
  return Kind::group;
}

class Reader {
 public:
  explicit Reader(ModelData& data) : data_(data) {}

  // Appends the record of `from` and then what is below it. When it returns false nothing has been
  // added, and both callers rely on that.
  bool read(const Value& from, int depth = 0) {
    bool known = false;
    Record record;
    record.kind = kindOf(from, known);
    if (!known || depth > kDeepest || data_.records.size() >= kMostRecords) return false;
    // Such names are made up by the drawing program.
    if (const std::string_view name = from["n"].view(); !name.starts_with("instance")) record.name = name;
    record.hidden = from["hidden"].flag();
    record.alpha = real(from["a"], 1);
    record.size = {real(from["w"]), real(from["h"])};
    const Value& place = from["tm"];
    record.matrix = {real(place["a"], 1), real(place["b"]),  real(place["c"]),
                     real(place["d"], 1), real(place["tx"]), real(place["ty"])};
    record.placed = !(record.matrix.a == 1 && record.matrix.d == 1 && record.matrix.upright());
    // Areas take their alpha from `ea` in place of `a`, and are fully transparent without it.
    if (record.kind == Kind::area) record.alpha = real(from["ea"]);
    if (record.kind == Kind::image || record.kind == Kind::clip) record.detail = pictures(from);
    if (record.kind == Kind::text || record.kind == Kind::input) record.detail = words(from);

    // An index and not a reference, since children make the vector grow and may move it. A group
    // of a text and a button with plain looks takes six records: group 0, text 1, button 2, looks
    // 3, 4 and 5. The ends are then 6, 2, 6, 4, 5 and 6.
    const size_t own = data_.records.size();
    data_.records.push_back(record);
    if (record.kind == Kind::group)
      for (const Value& child : from["c"].items()) read(child, depth + 1);
    // A button must have three children, because the builder takes three without looking at the
    // end.
    if (record.kind == Kind::button)
      for (const char* state : {"u", "o", "d"})
        if (!read(from[state], depth + 1)) {
          data_.records.emplace_back();  // nothing to see in that state
          data_.records.back().end = uint32_t(data_.records.size());
        }
    data_.records[own].end = uint32_t(data_.records.size());
    return true;
  }

 private:
  uint32_t pictures(const Value& from) {
    ModelData::Pictures all;
    const auto atlas = std::find(data_.atlases.begin(), data_.atlases.end(), from["tn"].view());
    // A name that isn't in the list gives the length of the list, an index that the library takes
    // as no atlas.
    all.atlas = uint16_t(atlas - data_.atlases.begin());
    all.scale = std::max(real(from["s"], 1), 0.1f);
    // A single picture becomes a list of one cut, so that later code treats images and clips
    // alike.
    if (from["f"].isList()) {
      for (const Value& frame : from["f"].items())
        all.cuts.push_back({rect(frame["region"]), rect(frame["framerect"])});
      for (const Value& label : from["l"].items()) all.labels.emplace_back(label.view());
    } else {
      all.cuts.push_back({rect(from["r"]), rect(from["f"])});
    }
    all.stretched = from["scale9"].isObject();
    if (all.stretched) all.grid = rect(from["scale9"]);
    data_.pictures.push_back(std::move(all));
    return uint32_t(data_.pictures.size() - 1);
  }

  uint32_t words(const Value& from) {
    ModelData::Words words{.text = from["tx"].text(), .key = from["k"].text(), .lines = from["wrap"].flag()};
    const std::string_view across = from["ha"].view(), down = from["va"].view();
    words.style = {.font = from["f"].text() == "heading" ? "heading" : "text",
                   .size = std::clamp(real(from["fs"], 20), 1.f, 400.f),
                   .color = Rgb(from["fc"].number(kWhite)) & 0xFFFFFF,
                   .bold = from["bold"].flag(),
                   .align = across == "right"    ? Align::right
                            : across == "center" ? Align::centre
                                                 : Align::left,
                   .vertical = down == "bottom" ? Vertical::bottom
                               : down == "top"  ? Vertical::top
                                                : Vertical::middle,
                   .leading = real(from["ld"]),
                   .spacing = real(from["ls"]),
                   .wrap = words.lines,
                   .capitals = from["caps"].flag(),
                   .shrink = true,
                   .shadow = real(from["sh"], 0.6)};
    data_.texts.push_back(std::move(words));
    return uint32_t(data_.texts.size() - 1);
  }

  ModelData& data_;
};

}  // namespace

std::vector<Rect> ModelData::regionsIn(size_t atlas) const {
  std::vector<Rect> regions;
  for (const Pictures& each : pictures)
    if (each.atlas == atlas)
      for (const Pictures::Cut& cut : each.cuts) regions.push_back(cut.region);
  return regions;
}

std::shared_ptr<const ModelData> ModelData::read(std::string_view json) {
  const auto document = parseJson(json);
  if (!document || !(*document)["models"].isObject() || !(*document)["textures"].isList()) return nullptr;
  const auto data = std::make_shared<ModelData>();
  for (const Value& atlas : (*document)["textures"].items()) {
    data->atlases.push_back(atlas.text());
    const Value& white = (*document)["white"][atlas.view()];
    data->white.push_back(white.size() == 2 ? Point{real(white.at(0)), real(white.at(1))} : Point{-1, -1});
  }
  Reader reader(*data);
  for (const auto& [name, model] : (*document)["models"].entries()) {
    // Taken before reading, because the model's own record lands at exactly this index.
    const uint32_t first = uint32_t(data->records.size());
    if (reader.read(model)) data->models.emplace(name.view(), first);
  }
  return data;
}

}  // namespace quennary
