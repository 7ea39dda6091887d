#include "game/assets/textures/texture_store.h"

#include "base/log.h"
#include "display/engine.h"
#include "game/assets/missing.h"
#include "game/assets/textures/texture_file.h"
#include "game/core/device_size.h"

namespace quennary {
namespace {

constexpr int kBackdropRows = 512;  // a larger page would hold up the frame in which it is made

/// Of all textures together.
size_t mostBytes() { return deviceSize() <= 2 ? 60'000'000 : 150'000'000; }

/// Small devices load a file with a quarter of the pixels, which lies beside the full one.
std::string fileForDevice(std::string path) {
  if (deviceSize() <= 2) path.insert(path.rfind('/') + 1, "c_");
  return path;
}

}  // namespace

/// A file on its way into a sheet, which it makes when there is none yet.
struct TextureStore::Upload {
  std::string file;
  std::shared_ptr<TextureSheet> sheet;
  Filled done;
  Art art = Art::usual;
  size_t left = 0;
  bool damaged = false, again = false;
};

TextureStore::TextureStore(Engine& engine, ContentStore& content) : engine_(engine), content_(content) {
  engine.changed.connect(scope_, [this](WindowChange::What what) {
    if (what == WindowChange::What::contextRestored)
      for (const auto& [path, entry] : entries_) refill(entry);
  });
  engine.clock.every(scope_, 1s, [this] { makeRoom(); });
}

void TextureStore::request(Scope& scope, const std::string& path, Done done, Art art) {
  Entry& entry = entries_[path];
  if (const TextureSheetPtr sheet = entry.sheet.lock()) return done(sheet);
  if (entry.file.empty()) entry.file = fileForDevice(path);
  entry.art = art;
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
  const std::string file = fileForDevice(by);
  if (entry.file == file) return;
  entry.file = file;
  refill(entry);
}

void TextureStore::refresh(const ContentStore::Paths& files) {
  for (const auto& [path, entry] : entries_)
    if (files.count(entry.file)) refill(entry);
}

std::map<std::string, size_t> TextureStore::bytesInUse() const {
  std::map<std::string, size_t> bytes;
  for (const auto& [path, entry] : entries_)
    if (const auto sheet = entry.sheet.lock()) bytes[entry.file] = sheet->bytes();
  return bytes;
}

void TextureStore::refill(const Entry& entry) {
  if (!entry.sheet.expired()) fill(entry, [](const auto&) {});
}

void TextureStore::fill(const Entry& entry, Filled done) {
  load(std::make_shared<Upload>(Upload{entry.file, entry.sheet.lock(), std::move(done), entry.art}));
}

void TextureStore::load(const std::shared_ptr<Upload>& upload) {
  const auto begin = [this, upload](const std::shared_ptr<const TextureFile>& texture) {
    auto& sheet = upload->sheet;
    if (!texture) return upload->done(nullptr);
    const int pageRows = upload->art == Art::backdrop ? kBackdropRows : texture->pageRows();
    const TextureSheet::Layout layout{texture->width(), texture->height(), pageRows, texture->scale(),
                                      texture->shrunk()};
    if (!sheet)
      sheet = std::make_shared<TextureSheet>(layout, upload->art == Art::fine);
    else if (sheet->layout() != layout)
      return upload->done(nullptr);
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

void TextureStore::makeRoom() {
  while (TexturePage::bytesInUse() > mostBytes()) {
    Shelf* next = nullptr;
    std::optional<double> since;
    for (Shelf* const shelf : shelves_)
      if (const auto oldest = shelf->oldest(); oldest && (!since || *oldest < *since)) {
        next = shelf;
        since = oldest;
      }
    if (!next) return;
    next->dropOldest();
  }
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
