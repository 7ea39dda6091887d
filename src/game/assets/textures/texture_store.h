#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/scope.h"
#include "game/assets/storage/content_files.h"
#include "game/assets/textures/texture_sheet.h"

namespace quennary {

class Engine;
class TextureFile;

/// Brings texture files into the graphics memory, each once however many ask for it. A sheet lives as long as
/// anybody holds it or shows a part of it, and for as long its file is asked for until it has come. So
/// nothing that is seen can be taken away; whoever wants to have one at hand later keeps it, on a shelf that
/// gives it up when the device's share of memory is full.
///
/// Files are decoded on workers and handed over strip by strip, so that no frame takes longer for it.
class TextureStore {
 public:
  TextureStore(Engine& engine, ContentStore& content);

  /// What a file holds, as far as it matters here.
  enum class Art : uint8_t {
    usual,
    fine,     ///< is also seen from afar
    backdrop  ///< one picture as large as the screen, which comes on several pages: see piecesOf()
  };
  using Keep = ContentKeep;
  /// Whoever needs the sheet now, and not only ahead, speeds up its file.
  TextureSheetPtr sheet(const std::string& path, Art art = Art::usual, Keep keep = Keep::cached);
  /// The parts of a backdrop of this size that lie on a page each.
  static std::vector<Rect> piecesOf(Point backdrop);
  /// Fills the sheet of `path` from another file of the same size: the same art in other colours. It stays so
  /// when the file is asked for again.
  void replace(const std::string& path, const std::string& by);
  /// Fills anew what was filled from these files. Pictures keep their places.
  void refresh(const ContentPaths& files);
  /// For a file whose pictures have moved: who asks from now on gets a new sheet, and the old one stays as it
  /// is with those who show it.
  void forget(const std::string& path);

  /// What somebody keeps at hand though it may not be seen any more.
  class Shelf {
   public:
    /// When the one that rests for longest was used, in running seconds; nothing when the shelf is empty.
    virtual std::optional<double> oldest() const = 0;
    virtual void dropOldest() = 0;

   protected:
    ~Shelf() = default;
  };
  void add(Shelf& shelf) { shelves_.push_back(&shelf); }

  /// The graphics memory that each file takes, for the console.
  std::map<std::string, size_t> bytesInUse() const;

 private:
  struct Entry {
    std::weak_ptr<TextureSheet> sheet;
    std::string file;  // that it is filled from
    Art art = Art::usual;
  };
  void fill(const Entry& entry, Keep keep = Keep::cached);
  void upload(TextureSheet& sheet, const std::shared_ptr<const TextureFile>& file, Art art);
  void makeRoom();

  Engine& engine_;
  ContentStore& content_;
  std::unordered_map<std::string, Entry> entries_;
  std::vector<Shelf*> shelves_;
  const TexturePtr placeholder_ = placeholderTexture();  // so that all of them share one
  Scope scope_;
};

}  // namespace quennary
