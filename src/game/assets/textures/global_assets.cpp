/*
 * Keeps a flat map from picture names to textures in step with the files of a fetched list.
 * describe() gets that list and hands it to take(), which reopens the files that have changed and
 * wakes the loads that had to wait. loadAssets() lets the sheet of each file settle, then open()
 * enters its pictures into files_ and pictures_, and close() takes them out again. files_ tells
 * which file brought a picture while pictures_ answers lookups by name, so both have to change
 * together. Before the first list nothing can be opened, as addresses and sizes come from it.
 */
#include "game/assets/textures/global_assets.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "game/assets/missing.h"
#include "game/assets/storage/content_store.h"

namespace quennary {
namespace {

constexpr std::string_view kFolder = "web";

std::string_view withoutEnding(std::string_view path) {
  // A dot counts only behind the last slash: "/a.b/c" stays whole, "/a/b.png" becomes "/a/b".
  const size_t dot = path.rfind('.'), slash = path.rfind('/');
  return dot == path.npos || (slash != path.npos && dot < slash) ? path : path.substr(0, dot);
}

/// Whether it fills the screen: a single texture of that size would hold up the frame in which it is made.
bool isBackdrop(std::string_view path) {
  // "_deck" and "_dock" are found only at the very end, so the path has to come without its file
  // ending.
  return path.starts_with("/game/bg_") || path.ends_with("_deck") || path.ends_with("_dock");
}

std::string addressOf(std::string_view path, const AtlasRecords& file) {
  if (file.name.starts_with('/')) return file.name.substr(1) + ".atf";
  return fmt::format("{}{}.atf", kFolder, path);
}

/// What a file holds: the pictures of an atlas, or itself.
std::vector<SubTextureRecord> picturesIn(std::string_view path, const AtlasRecords& file) {
  if (!file.records.empty()) return file.records;
  const std::string name(fileName(path));
  const Point size{float(file.width), float(file.height)};
  if (!isBackdrop(path)) return {{name, {0, 0, size.x, size.y}, {}}};
  std::vector<SubTextureRecord> pieces;
  for (const Rect& piece : TextureStore::piecesOf(size))
    pieces.push_back({fmt::format("{}:{}", name, pieces.size()), piece, {}});
  return pieces;
}

}  // namespace

std::string_view fileName(std::string_view path) {
  // The query goes first, since it may hold slashes and dots of its own: "/ui/a/b.png?v=1.2" gives
  // "b".
  path = path.substr(0, path.find('?'));
  return withoutEnding(path.substr(path.find_last_of("/\\") + 1));
}

void GlobalAssets::describe(Scope& scope, std::function<void(bool)> done) {
  content_.load<const TextureList>(
      scope, fmt::format("{}/textures.xml", kFolder), ContentStore::Keep::fresh,
      [](const ContentStore::Bytes& bytes) { return readTextureList(*bytes); },
      [this, done](const std::shared_ptr<const TextureList>& list) {
        take(list);
        done(true);
      },
      [done] { done(false); });
}

void GlobalAssets::take(const std::shared_ptr<const TextureList>& list) {
  const auto before = std::exchange(list_, list);
  // The new list may bring other files and addresses, so the faction's replacements are set anew.
  setFaction(faction_);
  // Only collected in this loop, since close() and open() change files_, which it walks through.
  std::vector<std::string> moved;
  for (const auto& [path, pictures] : files_)
    if (const auto now = list->find(path); now == list->end() || now->second != before->at(path))
      moved.push_back(path);
  for (const std::string& path : moved) {
    store_.forget(addressOf(path, before->at(path)));
    // A copy, as close() drops the entry, and open() needs the old textures to fill those that are
    // still empty.
    const Pictures old = files_[path];
    close(path);
    if (list->contains(path)) open(path, old);
  }
  described_();
}

void GlobalAssets::loadAssets(Scope& scope, const std::vector<std::string>& paths,
                              std::function<void()> done) {
  if (!list_) {
    const auto once = std::make_shared<Callback<>>(
        scope, [this, &scope, paths, done = std::move(done)] { loadAssets(scope, paths, done); });
    return described_.connect(scope, [once] { once->last(); });
  }
  // An atlas is often named twice, by its picture and by its description.
  std::set<std::string> files;
  for (const std::string& path : paths) files.emplace(withoutEnding(path));
  // One more than there are files, for this call itself: sheets that settle at once can't bring
  // `done` before the loop is through. Two files start it at 3, and the count() at the end takes
  // the share of the call. Without any files that one brings `done` at once.
  const auto left = std::make_shared<size_t>(files.size() + 1);
  const auto count = [this, left, done = std::move(done)] {
    if (--*left > 0) return;
    if (done) done();
    onLoad();
  };
  for (const std::string& path : files)
    if (list_->contains(path)) {
      sheetOf(path)->whenSettled(scope, [this, path, count] {
        // Looked up again, since another load may have opened the file meanwhile, or a new list
        // may lack it, and then open() would throw.
        if (!files_.contains(path) && list_->contains(path)) open(path);
        count();
      });
    } else {
      // A file that isn't in the list is counted too, or `done` would never come.
      reportMissing("file", path);
      count();
    }
  count();
}

TextureSheetPtr GlobalAssets::sheetOf(const std::string& path) {
  const AtlasRecords& file = list_->at(path);
  const bool backdrop = file.records.empty() && isBackdrop(path);
  const TextureSheetPtr sheet =
      store_.sheet(addressOf(path, file), backdrop ? TextureStore::Art::backdrop : TextureStore::Art::usual);
  sheet->setWhite(file.white);
  return sheet;
}

/// Makes its pictures known. Those that were left empty `before` are filled from where they are now.
void GlobalAssets::open(const std::string& path, const Pictures& before) {
  const AtlasRecords& file = list_->at(path);
  const TextureSheetPtr sheet = sheetOf(path);
  Pictures& pictures = files_[path];
  for (const SubTextureRecord& record : picturesIn(path, file)) {
    const auto old = before.find(record.name);
    TexturePtr& picture = pictures[record.name];
    // An empty texture may be on show already, so that same object is filled and whoever holds it
    // gets the picture. A filled one is left to its holders, and a new one is cut.
    if (old == before.end() || old->second->filled()) {
      picture = sheet->cut(record.region, record.frame, file.scale);
    } else {
      picture = old->second;
      sheet->cutInto(std::const_pointer_cast<Texture>(picture), record.region, record.frame, file.scale);
    }
    pictures_[record.name] = picture;
  }
}

void GlobalAssets::close(const std::string& path) {
  const auto file = files_.extract(path);
  if (!file) return;
  for (const auto& [picture, texture] : file.mapped()) {
    pictures_.erase(picture);
    // Another open file may have a picture of this name, which then takes the name over. insert()
    // leaves an entry that is there, so of several files the first by path wins.
    for (const auto& [other, pictures] : files_)
      if (const auto twin = pictures.find(picture); twin != pictures.end()) pictures_.insert(*twin);
  }
}

void GlobalAssets::removeAssets(const std::vector<std::string>& paths) {
  for (const std::string& path : paths) close(std::string(withoutEnding(path)));
}

bool GlobalAssets::haveAssets(std::string_view name) const {
  return files_.contains(withoutEnding(name)) || pictures_.contains(fileName(name));
}

TexturePtr GlobalAssets::getTexture(std::string_view name) const {
  if (const auto found = pictures_.find(name); found != pictures_.end()) return found->second;
  reportMissing("picture", name);
  return placeholderTexture();
}

FrameClip::Frames GlobalAssets::getPieces(const std::string& name) const {
  // A picture that isn't in pieces counts as a single one, so the result is never empty.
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

void GlobalAssets::setFaction(int faction) {
  // Any other number means no faction. Without a list the choice is only kept, and take() applies
  // it later.
  faction_ = faction == 1 || faction == 2 ? faction : 0;
  if (!list_) return;
  // With faction 1 the usual address "web/ui/x.atf" is replaced by "web/faction1/ui/x.atf". With 0
  // the folder is empty and each address is given as its own replacement.
  const std::string folder = faction_ ? fmt::format("/faction{}", faction_) : "";
  // Only the interface has the colours of somebody; skies and planets belong to nobody.
  for (const auto& [path, file] : *list_)
    if (path.starts_with("/ui/")) store_.replace(addressOf(path, file), addressOf(folder + path, file));
}

}  // namespace quennary
