#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "display/texture.h"
#include "game/core/text_map.h"

namespace quennary {

/// Where one picture lies in its atlas, in pixels. A frame without size: nothing was trimmed.
struct SubTextureRecord {
  std::string name;
  Rect region, frame;
  friend bool operator==(const SubTextureRecord&, const SubTextureRecord&) = default;
};

/// The description of one atlas, records in the order of their names.
struct AtlasRecords {
  std::string name;  ///< with "/" in front it is the path of a texture that lies elsewhere in the store
  int width = 0, height = 0;
  float scale = 1;      ///< pixels for each unit
  Point white{-1, -1};  ///< a spot of plain white for solid areas
  std::vector<SubTextureRecord> records;

  /// Every record whose name begins so, as a range of places. Frame numbers have leading zeros, so this is
  /// the order of the frames.
  std::pair<size_t, size_t> beginningWith(std::string_view prefix) const;

  friend bool operator==(const AtlasRecords&, const AtlasRecords&) = default;
};

/// The files of the asset store, by path without ending. One without records is a single picture.
using TextureList = std::map<std::string, AtlasRecords, std::less<>>;
/// Reads their joint description; none when it is broken.
std::shared_ptr<const TextureList> readTextureList(std::string_view xml);

/// A picture's name without its frame number: what the game asks for. "A_Fighter_G_0012" is a frame of
/// "A_Fighter_G".
std::string_view baseName(std::string_view record);

/// All atlases of the world and which of them holds a picture. It comes from the same recipes as the atlases
/// themselves, so both agree.
class StaticTextureAtlas {
 public:
  struct Atlas : AtlasRecords {
    bool preload = false;  ///< loaded before the game begins
    bool sector = false;   ///< given up when the ship docks or comes to another sector
    bool demand = false;   ///< one ship or outpost, held only as long as somebody shows it
    /// The pictures that are asked for here, each a list of records.
    std::vector<std::pair<std::string, std::vector<uint32_t>>> pictures;
  };
  struct Place {
    uint32_t atlas, picture;
  };

  /// Reads the table; none when it is broken.
  static std::shared_ptr<const StaticTextureAtlas> read(std::string_view json);

  const std::vector<Atlas>& atlases() const { return atlases_; }
  /// nullptr for a name that no atlas has.
  const Place* find(std::string_view picture) const;

 private:
  void mapPictures();

  std::vector<Atlas> atlases_;
  TextMap<Place> places_;
};

}  // namespace quennary
