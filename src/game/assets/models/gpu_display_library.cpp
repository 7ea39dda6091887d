/*
 * Loads the atlases needed from the start and swaps atlases for their faction colours. Both work
 * from the list in data(), which is empty until init() has brought the descriptions: before that
 * createModels() is done at once and setFaction() replaces nothing.
 */
#include "game/assets/models/gpu_display_library.h"

#include <fmt/format.h>

#include <algorithm>

namespace quennary {

bool GpuDisplayLibrary::follows(std::string_view atlas) const {
  return atlas == "uitexture_space_2" || atlas == "uitexture_space_3";
}

std::vector<std::string> GpuDisplayLibrary::startAtlases() const {
  std::vector<std::string> atlases = data()->atlases;
  std::erase_if(atlases, [this](const std::string& atlas) { return !lasts(atlas) || follows(atlas); });
  return atlases;
}

void GpuDisplayLibrary::prepareWindows() {
  for (const std::string& atlas : data()->atlases)
    if (follows(atlas)) prepare(atlas);
}

void GpuDisplayLibrary::createModels(Scope& scope, std::function<void()> step, std::function<void()> done) {
  const std::vector<std::string> atlases = startAtlases();
  // Holds the full count before the first load, because an atlas can answer at once: with three it
  // goes 2, 1, 0, and `done` runs at 0.
  const auto left = std::make_shared<size_t>(atlases.size());
  if (atlases.empty()) return done();
  for (const std::string& atlas : atlases)
    loadDynamicTexture(scope, atlas, [left, step, done] {
      if (step) step();
      if (--*left == 0) done();
    });
}

void ClassLoaderLib::setFaction(int faction) {
  for (const std::string& atlas : data()->atlases) {
    const bool coloured = (faction == 1 || faction == 2) && atlas != "library";
    // The key stays the plain path: for faction 1, "library/shop.atf" is replaced by
    // "ui/textures/faction1/shop.atf".
    store_.replace(pathOf(atlas),
                   coloured ? fmt::format("ui/textures/faction{}/{}.atf", faction, atlas) : pathOf(atlas));
  }
}

void GpuDisplayLibrary::setFaction(int faction) {
  const std::string folder = faction == 1 || faction == 2 ? fmt::format("faction{}/", faction) : "";
  for (const std::string& atlas : data()->atlases) store_.replace(pathOf(atlas), pathOf(atlas, folder));
}

}  // namespace quennary
