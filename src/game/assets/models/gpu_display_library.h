#pragma once

#include "game/assets/models/model_library.h"

namespace quennary {

/// The models of everything in the game's own interface: displays in space, menus, windows.
class GpuDisplayLibrary : public ModelLibrary {
 public:
  GpuDisplayLibrary(ContentStore& content, TextureStore& store)
      : ModelLibrary(content, store, "ui/textures/modelData", "ui/textures") {}

  /// Loads the atlases that are always used; `step` is called for each of them, modelSteps() times.
  void createModels(Scope& scope, std::function<void()> step, std::function<void()> done);
  size_t modelSteps() const { return startAtlases().size(); }
  /// Loads the others ahead: windows, talks, hints and rewards. They are there in time when they follow the
  /// player into the game.
  void prepareWindows();

  /// Shows everything in the colours of a faction, 1 or 2; what is there already changes too.
  void setFaction(int faction);

 private:
  bool lasts(std::string_view atlas) const override { return atlas.find("_dynamic") == atlas.npos; }
  bool follows(std::string_view atlas) const override;
  bool clicksAtOnce() const override { return true; }
  std::vector<std::string> startAtlases() const;
};

/// The models of the windows that the program brings itself: the account's, those of older screens, pictures
/// of items.
class ClassLoaderLib : public ModelLibrary {
 public:
  ClassLoaderLib(ContentStore& content, TextureStore& store)
      : ModelLibrary(content, store, "library/library.json", "library") {}

  /// As GpuDisplayLibrary::setFaction(); the account's windows stay neutral.
  void setFaction(int faction);
};

}  // namespace quennary
