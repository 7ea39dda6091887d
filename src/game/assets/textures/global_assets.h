#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/signal.h"
#include "display/frame_clip.h"
#include "game/assets/textures/texture_store.h"

namespace quennary {

struct AtlasRecords;

/// The pictures of the station, of pop-ups, skies and what drifts in them: whole files that a screen loads
/// before it opens, after which it asks for single pictures by their names, whatever file they came in.
///
/// Files are named by path, "/ui/popups/defaults/defaults.png"; an atlas has an ".xml" beside it, and asking
/// for either brings both. Names are one flat space. What fills the screen comes in pieces that lie one below
/// the other, "bg_home:0", "bg_home:1" and so on.
class GlobalAssets {
 public:
  GlobalAssets(ContentStore& content, TextureStore& store);

  /// Calls back once every one of these files is there or can't be had; at once when all are.
  void loadAssets(Scope& scope, const std::vector<std::string>& paths, std::function<void()> done = {});
  /// Whenever nothing is on its way any more.
  Signal<> onLoad;
  /// Whether there is a file or a picture of that name; a path counts as its file's name.
  bool haveAssets(std::string_view name) const;
  /// Forgets files and what was in them. What is still seen stays.
  void removeAssets(const std::vector<std::string>& paths);

  /// Takes over files that have changed on the server.
  void refresh(const ContentStore::Paths& files);

  /// A placeholder when nothing of that name is loaded.
  TexturePtr getTexture(std::string_view name) const;
  /// What fills the screen, for stacked().
  FrameClip::Frames getPieces(const std::string& name) const;
  /// All whose names begin so, in order: the frames of a clip.
  FrameClip::Frames getTextures(std::string_view prefix) const;

  /// Shows screens in the colours of a faction, 1 or 2; what is there already changes too.
  void setFaction(int faction);

 private:
  struct File {
    std::string path;  // without ending
    bool ready = false;
    std::map<std::string, TexturePtr> pictures;
    std::vector<CallbackPtr<>> waiting;
  };
  void load(const std::string& name, bool atlas);
  void arrived(const std::string& name, const TextureSheetPtr& sheet,
               const std::shared_ptr<const AtlasRecords>& records);
  std::string addressOf(const std::string& path) const;
  void recolour(const std::string& path);

  ContentStore& content_;
  TextureStore& store_;
  std::map<std::string, File, std::less<>> files_;  // by name
  std::map<std::string, TexturePtr, std::less<>> pictures_;
  size_t loading_ = 0;
  int faction_ = 0;
  Scope scope_;
};

/// The last part of a path, without its ending and without a query.
std::string_view fileName(std::string_view path);

}  // namespace quennary
