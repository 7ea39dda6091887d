#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/assets/models/clip_sprite.h"
#include "game/assets/models/model_data.h"
#include "game/assets/textures/texture_store.h"

namespace quennary {

/// Builds windows and their parts from the content's descriptions, a new tree at each call. Trees share the
/// pictures, which are cut from their atlas once. What is built before its atlas is there is empty at first
/// and shows itself when that has come.
class ModelLibrary : private TextureStore::Shelf {
 public:
  /// `document` describes all models; the atlases it names lie in `folder`.
  ModelLibrary(ContentStore& content, TextureStore& store, std::string document, std::string folder);

  /// Gets the descriptions. Without them only placeholders are built. May be called again when they have
  /// changed: what is built from then on is new. `done` hears false when they are late, and true all the same
  /// when they have come.
  void init(Scope& scope, std::function<void(bool good)> done);
  const std::shared_ptr<const ModelData>& data() const { return data_; }
  bool has(std::string_view name) const { return data_->models.count(std::string(name)) > 0; }

  /// A window, a picture, a button: whatever the name stands for.
  DisplayObjectPtr getDisplay(std::string_view name);
  /// The same for those who want parts of it by name. What is no container comes in one.
  std::shared_ptr<ClipSprite> getClip(std::string_view name);
  /// The pictures of a model that is one or a clip of several; a placeholder for all others.
  FrameClip::Frames getCollection(std::string_view name);

  /// Loads an atlas so that a window opens complete. When it is late, the window opens all the same.
  void loadDynamicTexture(Scope& scope, std::string_view atlas, std::function<void()> done);
  /// The same ahead of the first window that shows it.
  void prepare(std::string_view atlas);
  /// Gives up an atlas that will seldom be needed from now on. It comes back when something asks for it.
  void release(std::string_view atlas);

 protected:
  /// Whether an atlas is always needed, and not only by some windows.
  virtual bool lasts(std::string_view) const { return false; }
  /// Whether nothing of an atlas is seen while the player arrives in the game.
  virtual bool follows(std::string_view) const { return false; }
  /// Whether its buttons click when a press begins, and not when it has become a tap.
  virtual bool clicksAtOnce() const { return false; }
  std::string pathOf(std::string_view atlas, std::string_view folder = {}) const;

  TextureStore& store_;

 private:
  using Record = ModelData::Record;
  struct Atlas {
    TextureSheetPtr sheet;
    double used = 0;  // running seconds
  };

  void take(const std::shared_ptr<const ModelData>& data);
  void fillFrom(uint32_t now, const ModelData& before, uint32_t first,
                const std::vector<FrameClip::Frames>& shown);
  DisplayObjectPtr build(uint32_t at);
  DisplayObjectPtr buildPicture(const Record& record);
  DisplayObjectPtr buildText(const Record& record) const;
  const FrameClip::Frames& cut(uint32_t pictures);
  TextureSheet& sheetOf(size_t atlas, ContentKeep keep);
  TextureSheet& sheetOf(size_t atlas);
  std::optional<size_t> find(std::string_view atlas) const;
  size_t oldestAtlas() const;
  std::optional<double> oldest() const override;
  void dropOldest() override { release(data_->atlases[oldestAtlas()]); }

  ContentStore& content_;
  const std::string document_, folder_;
  std::shared_ptr<const ModelData> data_;
  std::vector<Atlas> atlases_;
  std::vector<FrameClip::Frames> cuts_;  // as ModelData::pictures; empty until somebody needs them
};

}  // namespace quennary
