#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "display/texture.h"

namespace quennary {

/// Reads a PNG or JPEG file. Nothing, with a log line that names it, when it is broken or too large.
std::optional<Picture> decodePicture(std::string_view bytes, std::string_view name);

/// Writes a picture as a PNG file, for screenshots.
std::string encodePng(const Picture& picture);

}  // namespace quennary
