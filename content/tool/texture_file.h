#pragma once

#include <string>
#include <string_view>

#include "content/tool/atlas.h"
#include "content/tool/job.h"

namespace quennary {

/// How much a picture may lose when it is packed.
enum class Art {
  drawn,    ///< windows, signs, letters: nothing
  rendered  ///< ships, skies, explosions: what nobody can see, for a quarter of the size
};

/// Hands over a texture in the game's own format, and beside it one with half as many pixels each way for the
/// smallest devices, whose name begins with "c_". content/README.md describes the format byte by byte.
/// `scale` is the number of texture pixels that are shown as one unit of the game; 2 for art that is also
/// seen enlarged.
void addTexture(Results& results, const std::string& path, const Atlas& atlas, Art art, int scale = 1);
/// A picture that is a texture of its own.
void addTexture(Results& results, const std::string& path, const Bitmap& bitmap, Art art, int scale = 1);

/// How the pixels of a file are to be understood.
struct TextureLayout {
  int scale = 1, shrunk = 1;  ///< pixels of the full art for each unit, and for each pixel here, in a row
  int pageRows = 0;           ///< as Atlas::pageRows, in pixels of the file; 0: it is one page
};
std::string writeTexture(const Bitmap& bitmap, Art art, const TextureLayout& layout = {});
/// A WebP file, a third as large as a JPEG, for pictures that somebody waits for.
std::string writeWebp(const Bitmap& bitmap);

}  // namespace quennary
