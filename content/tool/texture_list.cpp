#include "content/tool/texture_list.h"

#include <fmt/format.h>

#include <algorithm>
#include <fstream>

#include "content/tool/cache.h"

namespace quennary {
namespace {

struct Header {
  int scale, width, height;
};

/// The beginning of a texture file; README.md describes it byte by byte.
Header headerOf(const std::filesystem::path& file) {
  uint8_t bytes[13] = {};
  std::ifstream(file, std::ios::binary).read(reinterpret_cast<char*>(bytes), sizeof bytes);
  return {bytes[5], bytes[9] | bytes[10] << 8, bytes[11] | bytes[12] << 8};
}

}  // namespace

std::string textureList(const std::filesystem::path& store, const std::vector<std::string>& files) {
  constexpr std::string_view kFolder = "web", kAtlas = "<TextureAtlas", kImage = "imagePath=\"";
  std::string list = "<Textures>\n";
  for (const std::string& file : files) {
    const size_t dot = file.rfind('.'), name = file.rfind('/') + 1;
    const bool listed = file.starts_with("web/") && name > kFolder.size() + 1;  // and not this list itself
    if (!listed || file.starts_with("web/faction") || dot == file.npos) continue;
    const std::string path = file.substr(kFolder.size(), dot - kFolder.size());
    if (file.ends_with(".xml")) {
      const std::string xml = readFile(store / file);
      const size_t begin = xml.find(kAtlas) + kAtlas.size(), image = xml.find(kImage) + kImage.size();
      // Its texture lies beside it, or from the store's top folder on.
      const bool elsewhere = xml[image] == '/';
      const std::string texture =
          elsewhere ? xml.substr(image + 1, xml.find('.', image) - image - 1) : file.substr(0, dot);
      list += fmt::format("{} path=\"{}\" scale=\"{}\"{}", kAtlas, path,
                          headerOf(store / (texture + ".atf")).scale, xml.substr(begin));
    } else if (file.ends_with(".atf") && file.compare(name, 2, "c_") != 0 &&
               !std::ranges::binary_search(files, file.substr(0, dot) + ".xml")) {
      const Header header = headerOf(store / file);
      list += fmt::format("<Texture path=\"{}\" width=\"{}\" height=\"{}\" scale=\"{}\"/>\n", path,
                          header.width, header.height, header.scale);
    }
  }
  return list + "</Textures>\n";
}

}  // namespace quennary
