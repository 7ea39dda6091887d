#pragma once

#include <string>
#include <string_view>

#include "content/tool/picture.h"

namespace quennary {

/// Writes the game's own texture file, served under the ending .atf: lossless, quick to decode in strips of
/// rows, and cut or damaged files are noticed. content/README.md describes it byte by byte. `scale` is the
/// number of texture pixels that are shown as one unit of the game; 2 for art that is also seen enlarged.
std::string writeTexture(const Bitmap& bitmap, int scale = 1);

/// Reads such a file back; throws when it is not one or is damaged.
Bitmap readTexture(std::string_view file, int* scale = nullptr);

}  // namespace quennary
