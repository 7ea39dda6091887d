#include "game/assets/textures/texture_store.h"

#include "display/engine.h"
#include "game/assets/storage/content_store.h"
#include "game/assets/textures/texture_file.h"
#include "game/core/device_size.h"
#include "platform/files.h"

namespace quennary {
namespace {

constexpr int kBackdropRows = 512;  // a larger page would hold up the frame in which it is made

/// Phones are held near, but their pixels are so small that art with half as many each way looks as fine on
/// them as the full art does on a desk.
bool isPhone() {
  constexpr double kSmallestTablet = 7;  // inches from corner to corner
  const Device& device = Device::current();
  if (!device.touch || device.kind == Device::Kind::ipad) return false;
  return device.kind == Device::Kind::iphone || device.inches() < kSmallestTablet;
}

/// Phones and small devices load a file with a quarter of the pixels, which lies beside the full one.
bool smallFiles() { return isPhone() || deviceSize() <= 2; }

/// Of all textures together, up to which those that nobody shows stay at hand. New ones come before old ones
/// go, and no device takes more than 60 and 150 MB.
size_t mostBytes() { return smallFiles() ? 55'000'000 : 140'000'000; }

std::string fileForDevice(const std::string& path) {
  if (!smallFiles()) return path;
  std::string small = path;
  small.insert(path.rfind('/') + 1, "c_");
  // Pages bring the full one only, and the first window can't wait for another.
  return shippedFiles().has(path) && !shippedFiles().has(small) ? path : small;
}

}  // namespace

TextureStore::TextureStore(Engine& engine, ContentStore& content) : engine_(engine), content_(content) {
  engine.changed.connect(scope_, [this](WindowChange::What what) {
    if (what == WindowChange::What::contextRestored)
      for (const auto& [path, entry] : entries_) fill(entry);
  });
  engine.clock.every(scope_, 1s, [this] { makeRoom(); });
}

TextureSheetPtr TextureStore::sheet(const std::string& path, Art art, Keep keep) {
  Entry& entry = entries_[path];
  if (const TextureSheetPtr sheet = entry.sheet.lock()) {
    if (keep != Keep::ahead && !sheet->filled()) content_.hurry(entry.file);
    return sheet;
  }
  if (entry.file.empty()) entry.file = fileForDevice(path);
  entry.art = art;
  const auto sheet = std::make_shared<TextureSheet>(art == Art::fine);
  entry.sheet = sheet;
  fill(entry, keep);
  return sheet;
}

std::vector<Rect> TextureStore::piecesOf(Point backdrop) {
  const float rows = float(kBackdropRows * (smallFiles() ? 2 : 1));
  std::vector<Rect> pieces;
  for (float top = 0; top < backdrop.y; top += rows)
    pieces.push_back({0, top, backdrop.x, std::min(rows, backdrop.y - top)});
  return pieces;
}

void TextureStore::replace(const std::string& path, const std::string& by) {
  Entry& entry = entries_[path];
  const std::string file = fileForDevice(by);
  if (entry.file == file) return;
  entry.file = file;
  fill(entry);
}

void TextureStore::refresh(const ContentStore::Paths& files) {
  for (const auto& [path, entry] : entries_)
    if (files.count(entry.file)) fill(entry);
}

std::map<std::string, size_t> TextureStore::bytesInUse() const {
  std::map<std::string, size_t> bytes;
  for (const auto& [path, entry] : entries_)
    if (const auto sheet = entry.sheet.lock()) bytes[entry.file] = sheet->bytes();
  return bytes;
}

void TextureStore::forget(const std::string& path) {
  const TextureSheetPtr sheet = std::exchange(entries_[path].sheet, {}).lock();
  if (!sheet) return;
  sheet->filling.reset();
  if (!sheet->filled()) sheet->settle(false);  // nobody waits for what won't come
}

void TextureStore::fill(const Entry& entry, Keep keep) {
  const TextureSheetPtr held = entry.sheet.lock();
  if (!held) return;
  TextureSheet& sheet = *held;
  sheet.filling.reset();
  content_.load<const TextureFile>(
      sheet.filling, entry.file, keep, TextureFile::read,
      [this, &sheet, art = entry.art](const std::shared_ptr<const TextureFile>& file) {
        upload(sheet, file, art);
      },
      [&sheet] {
        if (!sheet.filled()) sheet.settle(false);
      });
}

void TextureStore::upload(TextureSheet& sheet, const std::shared_ptr<const TextureFile>& file, Art art) {
  const int pageRows = art == Art::backdrop ? kBackdropRows : file->pageRows();
  if (!sheet.setLayout({file->width(), file->height(), pageRows, file->shrunk(), file->subsampled()})) return;
  if (engine_.drawsRarely()) {
    // Most art is never seen then. Decoding it would be half the work of a short run.
    for (size_t strip = 0; strip < file->strips(); ++strip)
      sheet.updateWhenDrawn(file->top(strip), [file, strip] { return file->decode(strip); });
    return sheet.settle(true);
  }
  const auto left = std::make_shared<size_t>(file->strips());
  for (size_t strip = 0; strip < file->strips(); ++strip)
    engine_.workers.run(sheet.filling,
                        [&sheet, file, strip, left, format = sheet.format()]() -> Workers::Follow {
                          std::shared_ptr<const PageRows> rows;
                          if (std::optional<Picture> decoded = file->decode(strip))
                            rows = std::make_shared<const PageRows>(std::move(*decoded), format);
                          return [&sheet, file, strip, left, rows] {
                            if (rows) sheet.update(file->top(strip), *rows);
                            if (--*left == 0) sheet.settle(true);
                          };
                        });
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

}  // namespace quennary
