#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/scope.h"
#include "display/texture.h"

namespace quennary {

class ContentStore;
class Engine;
class TextureFile;

/// One texture file in the graphics memory, from which pictures are cut.
struct TextureSheet {
  std::shared_ptr<TexturePage> page;
  float scale = 1;  ///< pixels for each unit
};
using TextureSheetPtr = std::shared_ptr<const TextureSheet>;

/// A part of a sheet, given in its pixels. Without a sheet it is a placeholder as large as the part would be.
TexturePtr cutTexture(const TextureSheetPtr& sheet, const Rect& region, const Rect& frame, float scale = 1);

/// Brings texture files into the graphics memory, each once however many ask for it. A sheet lives as long as
/// anybody holds it or shows a part of it, so nothing that is seen can be taken away; whoever wants to have
/// one at hand later keeps it.
///
/// Files are decoded on workers and handed over strip by strip, so that no frame takes longer for it.
class TextureStore {
 public:
  TextureStore(Engine& engine, ContentStore& content);

  /// At once when it is there already. None when it can't be had; it is tried anew when asked for again.
  void request(Scope& scope, const std::string& path, std::function<void(const TextureSheetPtr&)> done);
  /// Fills the sheet of `path` from another file of the same size: the same art in other colours. It stays so
  /// when the file is asked for again.
  void replace(const std::string& path, const std::string& by);

 private:
  using Done = std::function<void(const TextureSheetPtr&)>;
  struct Entry {
    std::weak_ptr<const TextureSheet> sheet;
    std::string file;  // that it is filled from
    std::vector<CallbackPtr<const TextureSheetPtr&>> waiting;
  };

  void fill(const std::string& file, TextureSheetPtr sheet, Done done, bool again = false);
  void refill(const Entry& entry);

  Engine& engine_;
  ContentStore& content_;
  std::unordered_map<std::string, Entry> entries_;
  const TexturePtr placeholder_ = placeholderTexture();  // so that all of them share one
  Scope scope_;
};

}  // namespace quennary
