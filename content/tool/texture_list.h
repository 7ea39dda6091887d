#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace quennary {

/// The joint description of all textures below the store's folder "web": their sizes, and the places of the
/// pictures in those that are atlases. The game reads it before it needs the first of them, so it knows how
/// large each picture is, however late that comes. `files` are all paths of the store, in order.
std::string textureList(const std::filesystem::path& store, const std::vector<std::string>& files);

}  // namespace quennary
