#include "game/assets/textures/texture_store.h"

#include <optional>

#include "base/log.h"
#include "display/engine.h"
#include "game/assets/missing.h"
#include "game/assets/textures/texture_file.h"

namespace quennary {

/// A file on its way into a sheet, which it makes when there is none yet.
struct TextureStore::Upload {
  std::string file;
  std::vector<Rect> pictures;
  std::shared_ptr<TextureSheet> sheet;
  Filled done;
  bool shrinks = false;
  size_t left = 0;
  bool damaged = false, again = false;
};

TextureStore::TextureStore(Engine& engine, ContentStore& content) : engine_(engine), content_(content) {
  engine.changed.connect(scope_, [this](WindowChange::What what) {
    if (what == WindowChange::What::contextRestored)
      for (const auto& [path, entry] : entries_) refill(entry);
  });
}

void TextureStore::request(Scope& scope, const std::string& path, std::vector<Rect> pictures, Done done,
                           bool shrinks) {
  Entry& entry = entries_[path];
  if (const TextureSheetPtr sheet = entry.sheet.lock()) return done(sheet);
  if (entry.file.empty()) entry.file = path;
  entry.pictures = std::move(pictures);
  entry.shrinks = shrinks;
  entry.waiting.push_back(std::make_shared<Callback<const TextureSheetPtr&>>(scope, std::move(done)));
  if (entry.waiting.size() > 1) return;
  fill(entry, [this, path](const std::shared_ptr<TextureSheet>& sheet) {
    Entry& arrived = entries_[path];
    arrived.sheet = sheet;
    for (const auto& callback : std::exchange(arrived.waiting, {})) callback->last(sheet);
  });
}

void TextureStore::replace(const std::string& path, const std::string& by) {
  Entry& entry = entries_[path];
  if (entry.file == by) return;
  entry.file = by;
  refill(entry);
}

void TextureStore::refresh(const ContentStore::Paths& files) {
  for (const auto& [path, entry] : entries_)
    if (files.count(entry.file)) refill(entry);
}

void TextureStore::refill(const Entry& entry) {
  if (!entry.sheet.expired()) fill(entry, [](const auto&) {});
}

void TextureStore::fill(const Entry& entry, Filled done) {
  load(std::make_shared<Upload>(
      Upload{entry.file, entry.pictures, entry.sheet.lock(), std::move(done), entry.shrinks}));
}

void TextureStore::load(const std::shared_ptr<Upload>& upload) {
  const auto begin = [this, upload](const std::shared_ptr<const TextureFile>& texture) {
    auto& sheet = upload->sheet;
    if (!texture || (sheet && (sheet->width() != texture->width() || sheet->height() != texture->height())))
      return upload->done(nullptr);
    if (!sheet)
      sheet = std::make_shared<TextureSheet>(texture->width(), texture->height(), texture->scale(),
                                             texture->rows(), upload->pictures, upload->shrinks);
    upload->left = texture->strips();
    for (size_t strip = 0; strip < texture->strips(); ++strip)
      engine_.workers.run(scope_, [this, upload, texture, strip]() -> Workers::Follow {
        const auto part = std::make_shared<const std::optional<Picture>>(texture->decode(strip));
        return [this, upload, texture, strip, part] {
          if (*part)
            upload->sheet->update(texture->top(strip), **part);
          else
            upload->damaged = true;
          if (--upload->left == 0) filled(upload);
        };
      });
  };
  content_.load<const TextureFile>(scope_, upload->file, ContentStore::Keep::cached, TextureFile::read,
                                   begin);
}

/// What is damaged is loaded once more, as it may be the copy on this device.
void TextureStore::filled(const std::shared_ptr<Upload>& upload) {
  if (!std::exchange(upload->damaged, false)) return upload->done(upload->sheet);
  ContentStore::forget(upload->file);
  if (!std::exchange(upload->again, true)) return load(upload);
  reportMissing("file", upload->file, "it is damaged");
  upload->done(nullptr);
}

}  // namespace quennary
