#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "base/scope.h"
#include "display/frame_clip.h"
#include "game/assets/textures/static_texture_atlas.h"
#include "game/assets/textures/texture_store.h"

namespace quennary {

/// The frames of one picture of the world: a ship in all its headings, an explosion, a single mark. Whoever
/// holds them can show them, whatever becomes of their atlas in the library.
using FramesPtr = std::shared_ptr<const FrameClip::Frames>;

/// What a sector says about the pictures it will need.
struct SectorArt {
  bool storm = false, home = false;
  int outpostType = 0;  ///< 0: it has none
  int playerFaction = 0;
};

/// The pictures of everything in space, by name. It knows which atlas holds a picture, loads that atlas once
/// for all who ask, and keeps it: those of the start for ever, all others while they are shown and until room
/// is needed. Those that a sector begins with are there before it is shown.
///
/// Everybody who asks is answered. A picture that is late comes empty then, and fills wherever it is shown.
class TextureLibrary : private TextureStore::Shelf {
 public:
  TextureLibrary(ContentStore& content, TextureStore& store);
  const ContentStore& content() const { return content_; }

  /// Loads the table of all atlases. Nothing is found before; without it the game can't go on. May be called
  /// again when it has changed. `done` hears false when it is late, and true all the same when it has come.
  void createTextureMapping(Scope& scope, std::function<void(bool good)> done);
  bool mapped() const { return table_ != nullptr; }
  const StaticTextureAtlas& table() const { return *table_; }

  /// Hands over the frames of a picture, at once when its atlas is there.
  void createAtlas(Scope& scope, std::string_view picture, std::function<void(const FramesPtr&)> done);
  /// The same if it is there already, else none.
  FramesPtr getCollection(std::string_view picture) const;
  /// The atlas that holds a picture; ships that share one are drawn together. Empty for unknown names.
  std::string_view atlasOf(std::string_view picture) const;

  /// All atlases that are seen from the start. `step` is called for each, preloadCount() times.
  void preload(Scope& scope, std::function<void()> step, std::function<void()> done);
  size_t preloadCount() const;
  /// Begins to load a picture that is about to be shown, or with Keep::ahead one that will be seen later.
  void prepare(std::string_view picture, ContentKeep keep = ContentKeep::cached);
  /// Loads ahead what the first fights will need: behind all that is needed now.
  void prepareFights();
  /// Before a sector is shown: gives up what only the last one needed, and loads what this one can't do
  /// without. Everything else comes when it is asked for.
  void loadRequiredTextures(Scope& scope, const SectorArt& sector, std::function<void()> done);
  /// The same without a new sector, when the ship docks.
  void clearSectorTextures() { keepOnly({}); }
  /// Gives up what nobody shows and no sector needs.
  void clearUnused();
  /// Once nothing that was asked for is on its way any more, except for what is loaded ahead.
  void whenLoaded(Scope& scope, std::function<void()> done);

 private:
  struct Request {
    uint32_t picture;
    CallbackPtr<const FramesPtr&> callback;
  };
  struct AtlasSlot {
    std::vector<std::weak_ptr<const FrameClip::Frames>> frames;  // by picture
    std::vector<FramesPtr> kept;
    std::vector<Request> waiting;
    bool needed = false;  ///< while it is on its way, and not only loaded ahead
  };
  struct Recent {
    uint32_t atlas;
    std::vector<FramesPtr> frames;
    double used;  // running seconds
  };
  using Atlas = StaticTextureAtlas::Atlas;

  void take(const std::shared_ptr<const StaticTextureAtlas>& table);
  using Keep = ContentKeep;

  void load(uint32_t atlas, Request request, Keep keep = Keep::cached);
  void loadAll(Scope& scope, const std::vector<uint32_t>& atlases, std::function<void()> step,
               std::function<void()> done, Keep keep = Keep::cached);
  TextureSheetPtr sheetOf(const Atlas& atlas, Keep keep = Keep::cached);
  void settled(uint32_t atlas, const std::vector<FramesPtr>& all);
  void fillFrom(const StaticTextureAtlas& before, const AtlasSlot& slot, size_t atlas);
  void keepOnly(const std::vector<std::string_view>& required);
  bool keepAtHand(uint32_t atlas);
  bool required(uint32_t atlas) const;
  std::deque<Recent>::const_iterator oldestUnused() const;
  std::optional<double> oldest() const override;
  void dropOldest() override { recent_.erase(oldestUnused()); }

  ContentStore& content_;
  TextureStore& store_;
  std::shared_ptr<const StaticTextureAtlas> table_;
  std::vector<AtlasSlot> slots_;            // one for each atlas of the table
  std::deque<Recent> recent_;               // the last used in front
  std::vector<std::string_view> required_;  // names of atlases that this sector begins with
  size_t loading_ = 0;
  std::vector<CallbackPtr<>> whenLoaded_;
  Scope scope_;
};

}  // namespace quennary
