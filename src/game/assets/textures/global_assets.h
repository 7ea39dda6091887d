#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/signal.h"
#include "display/frame_clip.h"
#include "game/assets/textures/static_texture_atlas.h"
#include "game/assets/textures/texture_store.h"

namespace quennary {

/// The pictures of the station, of pop-ups, skies and what drifts in them: whole files that a screen loads
/// before it opens, after which it asks for single pictures by their names, whatever file they came in. A
/// file that is late is taken for loaded: its pictures are empty then, and fill wherever they are shown.
///
/// Files are named by path, "/ui/popups/defaults/defaults.png"; an atlas has an ".xml" beside it, and asking
/// for either brings the pictures. Names are one flat space. What fills the screen comes in pieces that lie
/// one below the other, "bg_home:0", "bg_home:1" and so on.
class GlobalAssets {
 public:
  GlobalAssets(ContentStore& content, TextureStore& store) : content_(content), store_(store) {}

  /// Gets the sizes of all files and the places of the pictures in them; files that are asked for earlier
  /// wait for that. May be called again when they have changed. `done` hears false when it is late, and true
  /// all the same when it has come.
  void describe(Scope& scope, std::function<void(bool good)> done);

  /// Calls back once every one of these files is there or late; at once when all are.
  void loadAssets(Scope& scope, const std::vector<std::string>& paths, std::function<void()> done = {});
  /// Whenever some files have been loaded.
  Signal<> onLoad;
  /// Whether there is a file or a picture of that name; a path counts as its file's name.
  bool haveAssets(std::string_view name) const;
  /// Forgets files and what was in them. What is still seen stays.
  void removeAssets(const std::vector<std::string>& paths);

  /// A placeholder when nothing of that name is loaded.
  TexturePtr getTexture(std::string_view name) const;
  /// What fills the screen, for stacked().
  FrameClip::Frames getPieces(const std::string& name) const;
  /// All whose names begin so, in order: the frames of a clip.
  FrameClip::Frames getTextures(std::string_view prefix) const;

  /// Shows screens in the colours of a faction, 1 or 2; what is there already changes too.
  void setFaction(int faction);

 private:
  using Pictures = std::map<std::string, TexturePtr, std::less<>>;
  void take(const std::shared_ptr<const TextureList>& list);
  TextureSheetPtr sheetOf(const std::string& path);
  void open(const std::string& path, const Pictures& before = {});
  void close(const std::string& path);

  ContentStore& content_;
  TextureStore& store_;
  std::shared_ptr<const TextureList> list_;
  Signal<> described_;
  std::map<std::string, Pictures, std::less<>> files_;  // by path without ending
  Pictures pictures_;
  int faction_ = 0;
};

/// The last part of a path, without its ending and without a query.
std::string_view fileName(std::string_view path);

}  // namespace quennary
