/*
 * Turns two kinds of description into atlas records that can be searched by name.
 * readTextureList() takes the XML list of files, StaticTextureAtlas::read() the JSON table of
 * atlases; both pass each atlas through order(), on whose sorting beginningWith() relies. For the
 * JSON table mapPictures() then groups the records into pictures and notes in places_ where each
 * name is, which find() looks up. Pictures refer to records by index, so records must not be moved
 * or removed after that.
 */
#include "game/assets/textures/static_texture_atlas.h"

#include <algorithm>
#include <numeric>
#include <pugixml.hpp>

#include "base/json.h"

namespace quennary {
namespace {

bool isDigit(char letter) { return letter >= '0' && letter <= '9'; }

/// Whether it lies in the atlas; what doesn't would show whatever is there.
bool fits(const AtlasRecords& atlas, const Rect& region) {
  // A region may touch the border: in an atlas 100 wide, x 90 with width 10 fits, and width 11
  // doesn't.
  return region.x >= 0 && region.y >= 0 && region.width >= 1 && region.height >= 1 &&
         region.right() <= float(atlas.width) && region.bottom() <= float(atlas.height);
}

void order(AtlasRecords& atlas) {
  // The regions are held against the atlas's width and height, so those have to be read before.
  std::erase_if(atlas.records, [&](const SubTextureRecord& record) {
    return record.name.empty() || !fits(atlas, record.region);
  });
  std::stable_sort(atlas.records.begin(), atlas.records.end(),
                   [](const auto& a, const auto& b) { return a.name < b.name; });
}

}  // namespace

std::string_view baseName(std::string_view record) {
  // Cuts at the first underscore with a digit behind it, not at the last: "gun_2_left_01" gives
  // "gun".
  for (size_t at = record.find('_'); at != record.npos; at = record.find('_', at + 1))
    if (at + 1 < record.size() && isDigit(record[at + 1])) return record.substr(0, at);
  return record;
}

std::pair<size_t, size_t> AtlasRecords::beginningWith(std::string_view prefix) const {
  // Names with the same beginning stand together in sorted records: of "a_01", "a_02" and "b_01",
  // the prefix "a_" gives {0, 2}. When there is none, both numbers are equal.
  const auto from =
      std::lower_bound(records.begin(), records.end(), prefix,
                       [](const auto& record, std::string_view key) { return record.name < key; });
  const auto to = std::find_if(from, records.end(),
                               [prefix](const auto& record) { return !record.name.starts_with(prefix); });
  return {size_t(from - records.begin()), size_t(to - records.begin())};
}

std::shared_ptr<const TextureList> readTextureList(std::string_view xml) {
  pugi::xml_document document;
  if (!document.load_buffer(xml.data(), xml.size()) || !document.child("Textures")) return nullptr;
  const auto list = std::make_shared<TextureList>();
  for (const pugi::xml_node root : document.child("Textures")) {
    AtlasRecords& atlas = (*list)[root.attribute("path").as_string()];
    const std::string_view image = root.attribute("imagePath").as_string();
    atlas.name = image.substr(0, image.rfind('.'));
    atlas.width = root.attribute("width").as_int();
    atlas.height = root.attribute("height").as_int();
    atlas.scale = std::max(root.attribute("scale").as_float(1), 1.f);
    atlas.white = {root.attribute("whiteX").as_float(-1), root.attribute("whiteY").as_float(-1)};
    for (const pugi::xml_node node : root.children("SubTexture")) {
      const auto rect = [&](const char* x, const char* y, const char* width, const char* height) {
        return Rect{node.attribute(x).as_float(), node.attribute(y).as_float(),
                    node.attribute(width).as_float(), node.attribute(height).as_float()};
      };
      // Missing attributes read as 0 or as empty text. So a record without frame attributes counts
      // as not trimmed, and one without a name or a size is dropped by order().
      atlas.records.push_back({node.attribute("name").as_string(), rect("x", "y", "width", "height"),
                               rect("frameX", "frameY", "frameWidth", "frameHeight")});
    }
    order(atlas);
  }
  return list;
}

std::shared_ptr<const StaticTextureAtlas> StaticTextureAtlas::read(std::string_view json) {
  const auto document = parseJson(json);
  if (!document || !(*document)["atlases"].isList()) return nullptr;
  const auto table = std::make_shared<StaticTextureAtlas>();
  for (const Value& row : (*document)["atlases"].items()) {
    Atlas& atlas = table->atlases_.emplace_back();
    atlas.name = row["name"].text();
    atlas.width = row["width"].number();
    atlas.height = row["height"].number();
    atlas.scale = float((*document)["scales"][atlas.name].number(1));
    if (const Value& white = row["white"]; white.size() == 2)
      atlas.white = {float(white.at(0).real()), float(white.at(1).real())};
    for (const Value& use : row["use"].items()) {
      atlas.preload |= use.view() == "preload";
      atlas.sector |= use.view() == "sector";
      atlas.demand |= use.view() == "demand";
    }
    atlas.records.reserve(row["frames"].size());
    for (const Value& frame : row["frames"].items()) {
      // A row begins with the name at 0; the region's four numbers follow from 1, the frame's four
      // from 5.
      const auto rect = [&frame](size_t first) {
        return Rect{float(frame.at(first).number()), float(frame.at(first + 1).number()),
                    float(frame.at(first + 2).number()), float(frame.at(first + 3).number())};
      };
      atlas.records.push_back({frame.at(0).text(), rect(1), rect(5)});
    }
    order(atlas);
  }
  table->mapPictures();
  return table;
}

void StaticTextureAtlas::mapPictures() {
  for (uint32_t i = 0; i < atlases_.size(); ++i) {
    Atlas& atlas = atlases_[i];
    const auto add = [&](std::string_view name) {
      const auto [found, isNew] = places_.try_emplace(std::string(name));
      // Twelve frames of one picture bring its name here twelve times; the first time lists them
      // all, and the others find that done.
      if (!isNew && found->second.atlas == i) return;
      // One that two atlases have belongs to the later one: podest_weapons has a still of each turret.
      found->second = {i, uint32_t(atlas.pictures.size())};
      // The underscore keeps "shipyard_01" out of "ship" where there is a "ship_01". A still
      // without a number may have no such record, and is then looked for by its bare name.
      auto [from, to] = atlas.beginningWith(std::string(name) + '_');
      if (from == to) std::tie(from, to) = atlas.beginningWith(name);
      std::vector<uint32_t> records(to - from);
      std::iota(records.begin(), records.end(), uint32_t(from));
      atlas.pictures.emplace_back(name, std::move(records));
    };
    // Such an atlas is one picture, whatever numbers its name has.
    if (atlas.demand && !atlas.records.empty()) {
      add(atlas.name);
      continue;
    }
    for (const SubTextureRecord& record : atlas.records) add(baseName(record.name));
  }
}

const StaticTextureAtlas::Place* StaticTextureAtlas::find(std::string_view picture) const {
  // The pointer is good as long as the table lives, since places_ is no longer changed once read()
  // has given the table out.
  const auto found = places_.find(picture);
  return found == places_.end() ? nullptr : &found->second;
}

}  // namespace quennary
