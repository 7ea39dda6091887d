#pragma once

#include <functional>
#include <memory>

#include "controls/picture_cache.h"
#include "game/assets/language/font_loader.h"
#include "game/assets/language/localization.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/sound/music_stream.h"
#include "game/assets/sound/sound_manager.h"
#include "game/assets/storage/content_store.h"
#include "game/assets/storage/local_cache.h"
#include "game/assets/textures/global_assets.h"
#include "game/assets/textures/texture_library.h"
#include "game/assets/textures/texture_store.h"

namespace quennary {

class Engine;

/// Everything between the content store and the screen, in the order in which one needs the other. While it
/// lives, Global and the game's controls find their pictures, words and sounds here.
///
/// Nothing is loaded by itself. Start-up asks for what it needs step by step: the version of the content, the
/// fonts and words of the language, the descriptions of pictures and models, then their atlases.
class Assets {
 public:
  Assets(Engine& engine, LocalCache& cache, ContentStore::Addresses addresses);
  ~Assets();
  Assets(const Assets&) = delete;
  Assets& operator=(const Assets&) = delete;

  /// Begins with a clean folder of downloads when the program or the content is another than last time.
  void askVersion(Scope& scope, int gameVersion, std::function<void()> done);
  /// Takes over what has changed on the server since the game began, all of it or nothing. It happens when
  /// the game meets a file of another version, or comes back to the game server; those who make content press
  /// F5. Pictures that kept their places change where they are seen, and all else is new when it is next
  /// opened or asked for.
  void refresh();
  Signal<> refreshed;
  /// Shows the interface in the colours of the player's faction, and remembers it.
  void setFaction(int faction);
  /// Takes the last player's, so that the pictures don't first come in nobody's colours. It needs the
  /// descriptions of the models.
  void restoreFaction();

  LocalCache& cache;
  ContentStore content;
  Localization localization;
  FontLoader fonts;
  TextureStore sheets;
  TextureLibrary textures;
  GpuDisplayLibrary models;
  ClassLoaderLib classloader;
  GlobalAssets assets;
  const std::shared_ptr<PictureCache> pictures;
  SoundManager sounds;
  MusicStream music;

 private:
  Scope scope_;
};

}  // namespace quennary
