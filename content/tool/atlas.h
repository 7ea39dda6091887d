#pragma once

#include <string>
#include <utility>
#include <vector>

#include "content/tool/job.h"
#include "content/tool/picture.h"

namespace quennary {

/// Where one picture lies in an atlas and how it was trimmed: the region's top left corner lies at -frameX,
/// -frameY of the whole picture, which is frameWidth by frameHeight. All four 0: nothing was trimmed.
struct AtlasFrame {
  std::string name;
  int x = 0, y = 0, width = 0, height = 0;
  int frameX = 0, frameY = 0, frameWidth = 0, frameHeight = 0;
};

struct Atlas {
  std::string name;
  Bitmap image;
  std::vector<AtlasFrame> frames;  ///< by name
  /// The middle of a small opaque white block: solid rectangles and lines use it, so they need no other
  /// texture.
  int whiteX = 0, whiteY = 0;
  /// No picture lies across a multiple of so many rows. There the game divides the atlas into textures that
  /// can be made one by one.
  int pageRows = 0;
};

/// Collects pictures and packs them tightly into one image.
class AtlasPacker {
 public:
  enum class Edges {
    trimmed,  ///< a free-standing picture: transparent edges are cut off, neighbours are kept away
    whole     ///< a part that joins others or is stretched: kept whole, its border pixels repeated outside
  };
  /// `overhang`: so many pixels on each side are shown, but don't count for the picture's size.
  void add(std::string name, Bitmap picture, Edges edges = Edges::trimmed, int overhang = 0);
  void add(std::string name, const Picture& picture, Edges edges = Edges::trimmed) {
    add(std::move(name), toBitmap(picture), edges);
  }
  /// Throws when the pictures do not fit into one image of that size.
  Atlas pack(std::string name, int largestSide = 4096);

 private:
  struct Item {
    AtlasFrame frame;
    Bitmap picture;
    Edges edges;
  };
  std::vector<Item> items_;
};

/// The description of an atlas for the game's asset store, an XML file. `image` says where its texture lies:
/// beside it, or from the content's top folder on if it begins with "/".
std::string atlasXml(const Atlas& atlas, const std::string& image);
/// The atlas as one entry of the atlas table (Results::part("atlases", ...)). `use` tells the client when to
/// load it: any of preload, sector, demand.
std::string atlasEntry(const Atlas& atlas, const std::vector<std::string>& use = {});

}  // namespace quennary
