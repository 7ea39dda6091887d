#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "display/texture.h"

namespace quennary {

constexpr int kLongestPictureSide = 8192;
constexpr int64_t kMostPicturePixels = 64 << 20;

/// Reads a PNG, JPEG or WebP file. Nothing, with a log line that names it, when it is broken or too large. It
/// may come from anywhere: its size is checked before memory is taken. Safe on every thread.
std::optional<Picture> decodePicture(std::string_view bytes, std::string_view name);

/// Writes a picture as a PNG file, for screenshots. Empty when there is nothing to write.
std::string encodePng(const Picture& picture);

}  // namespace quennary
