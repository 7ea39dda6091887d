#include "game/assets/textures/global_assets.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/assets/missing.h"
#include "game/assets/textures/static_texture_atlas.h"

namespace quennary {
namespace {

constexpr std::string_view kFolder = "web";

std::string_view withoutEnding(std::string_view path) {
  const size_t dot = path.rfind('.'), slash = path.rfind('/');
  return dot == path.npos || (slash != path.npos && dot < slash) ? path : path.substr(0, dot);
}

/// Whether it fills the screen: a single texture of that size would hold up the frame in which it is made.
bool isBackdrop(std::string_view path) {
  return path.starts_with("/game/bg_") || path.ends_with("_deck") || path.ends_with("_dock");
}

}  // namespace

std::string_view fileName(std::string_view path) {
  path = path.substr(0, path.find('?'));
  return withoutEnding(path.substr(path.find_last_of("/\\") + 1));
}

GlobalAssets::GlobalAssets(ContentStore& content, TextureStore& store) : content_(content), store_(store) {}

void GlobalAssets::loadAssets(Scope& scope, const std::vector<std::string>& paths,
                              std::function<void()> done) {
  // An atlas is often named twice, by its picture and by its description.
  std::map<std::string, bool, std::less<>> wanted;
  for (const std::string& path : paths) wanted[std::string(withoutEnding(path))] |= path.ends_with(".xml");
  const auto left = std::make_shared<size_t>(wanted.size() + 1);
  const auto count = [left, done = std::move(done)] {
    if (--*left == 0 && done) done();
  };
  for (const auto& [path, atlas] : wanted) {
    const std::string name(fileName(path + ".png"));
    File& file = files_[name];
    if (file.ready) {
      count();
      continue;
    }
    file.path = path;
    file.waiting.push_back(std::make_shared<Callback<>>(scope, count));
    if (file.waiting.size() == 1) load(name, atlas);
  }
  count();
}

void GlobalAssets::load(const std::string& name, bool atlas) {
  ++loading_;
  const std::string path = addressOf(files_[name].path);
  recolour(files_[name].path);
  const auto art =
      !atlas && isBackdrop(files_[name].path) ? TextureStore::Art::backdrop : TextureStore::Art::usual;
  const auto picture = [this, name, path, art](const std::shared_ptr<const AtlasRecords>& records) {
    const bool elsewhere = records && records->name.starts_with('/');
    store_.request(
        scope_, (elsewhere ? records->name.substr(1) : path) + ".atf",
        [this, name, records](const TextureSheetPtr& sheet) { arrived(name, sheet, records); }, art);
  };
  if (!atlas) return picture(nullptr);
  content_.load<const AtlasRecords>(
      scope_, path + ".xml", ContentStore::Keep::cached,
      [](const ContentStore::Bytes& bytes) { return AtlasRecords::readXml(*bytes); },
      [this, name, picture](const std::shared_ptr<const AtlasRecords>& records) {
        if (records) return picture(records);
        arrived(name, nullptr, nullptr);  // it stays absent, so the next request tries again
      });
}

void GlobalAssets::arrived(const std::string& name, const TextureSheetPtr& sheet,
                           const std::shared_ptr<const AtlasRecords>& records) {
  File& file = files_[name];
  const auto waits = [](const CallbackPtr<>& callback) { return callback->live(); };
  if (!file.ready && std::ranges::none_of(file.waiting, waits)) {
    files_.erase(name);  // its window has been closed meanwhile
    if (--loading_ == 0) onLoad();
    return;
  }
  const auto add = [&](const std::string& picture, TexturePtr texture) {
    pictures_[picture] = file.pictures[picture] = std::move(texture);
  };
  if (sheet) {
    file.pictures.clear();
    file.ready = true;
    if (records) {
      sheet->setWhite(records->white);
      for (const SubTextureRecord& record : records->records)
        add(record.name, cutTexture(sheet, record.region, record.frame, sheet->scale()));
    } else {
      const std::vector<Rect> pieces = sheet->pages();
      for (size_t i = 0; i < pieces.size(); ++i)
        add(pieces.size() > 1 ? fmt::format("{}:{}", name, i) : name,
            cutTexture(sheet, pieces[i], {}, sheet->scale()));
    }
  }
  for (const auto& callback : std::exchange(file.waiting, {})) callback->last();
  if (--loading_ == 0) onLoad();
}

void GlobalAssets::refresh(const ContentStore::Paths& files) {
  for (const auto& [name, file] : files_) {
    const std::string path = addressOf(file.path);
    if (!file.ready || !files.count(path + ".xml")) continue;
    store_.forget(path + ".atf");
    load(name, true);
  }
}

bool GlobalAssets::haveAssets(std::string_view name) const {
  const auto file = files_.find(fileName(name));
  return (file != files_.end() && file->second.ready) || pictures_.count(fileName(name)) > 0;
}

void GlobalAssets::removeAssets(const std::vector<std::string>& paths) {
  for (const std::string& path : paths) {
    const auto file = files_.find(fileName(path));
    if (file == files_.end() || !file->second.ready) continue;
    const auto removed = std::move(file->second.pictures);
    files_.erase(file);
    for (const auto& [picture, texture] : removed) {
      pictures_.erase(picture);
      for (const auto& [name, other] : files_)
        if (const auto twin = other.pictures.find(picture); twin != other.pictures.end())
          pictures_.insert(*twin);
    }
  }
}

TexturePtr GlobalAssets::getTexture(std::string_view name) const {
  if (const auto found = pictures_.find(name); found != pictures_.end()) return found->second;
  reportMissing("picture", name);
  return placeholderTexture();
}

FrameClip::Frames GlobalAssets::getPieces(const std::string& name) const {
  FrameClip::Frames pieces = getTextures(name + ":");
  if (pieces.empty()) pieces.push_back(getTexture(name));
  return pieces;
}

FrameClip::Frames GlobalAssets::getTextures(std::string_view prefix) const {
  FrameClip::Frames frames;
  for (auto found = pictures_.lower_bound(prefix);
       found != pictures_.end() && found->first.starts_with(prefix); ++found)
    frames.push_back(found->second);
  return frames;
}

std::string GlobalAssets::addressOf(const std::string& path) const { return std::string(kFolder) + path; }

void GlobalAssets::recolour(const std::string& path) {
  // Only the interface has the colours of somebody; skies and planets belong to nobody.
  if (!path.starts_with("/ui/")) return;
  const std::string folder = faction_ ? fmt::format("/faction{}", faction_) : "";
  store_.replace(addressOf(path) + ".atf", addressOf(folder + path) + ".atf");
}

void GlobalAssets::setFaction(int faction) {
  faction_ = faction == 1 || faction == 2 ? faction : 0;
  for (const auto& [name, file] : files_) recolour(file.path);
}

}  // namespace quennary
