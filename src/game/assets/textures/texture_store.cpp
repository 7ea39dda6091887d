#include "game/assets/textures/texture_store.h"

#include <optional>

#include "base/log.h"
#include "display/engine.h"
#include "game/assets/missing.h"
#include "game/assets/storage/content_store.h"
#include "game/assets/textures/texture_file.h"

namespace quennary {

TexturePtr cutTexture(const TextureSheetPtr& sheet, const Rect& region, const Rect& frame, float scale) {
  if (sheet) return std::make_shared<Texture>(sheet->page, region, frame, scale);
  const TexturePtr sign = placeholderTexture();
  const Rect whole = frame.empty() ? region : frame, &shown = sign->region();
  return std::make_shared<Texture>(
      sign->page(), shown,
      Rect{(shown.width - whole.width) / 2, (shown.height - whole.height) / 2, whole.width, whole.height},
      scale);
}

TextureStore::TextureStore(Engine& engine, ContentStore& content) : engine_(engine), content_(content) {
  engine.changed.connect(scope_, [this](WindowChange::What what) {
    if (what == WindowChange::What::contextRestored)
      for (const auto& [path, entry] : entries_) refill(entry);
  });
}

void TextureStore::request(Scope& scope, const std::string& path, Done done) {
  Entry& entry = entries_[path];
  if (const TextureSheetPtr sheet = entry.sheet.lock()) return done(sheet);
  if (entry.file.empty()) entry.file = path;
  entry.waiting.push_back(std::make_shared<Callback<const TextureSheetPtr&>>(scope, std::move(done)));
  if (entry.waiting.size() > 1) return;
  fill(entry.file, nullptr, [this, path](const TextureSheetPtr& sheet) {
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

void TextureStore::refill(const Entry& entry) {
  if (const TextureSheetPtr sheet = entry.sheet.lock())
    fill(entry.file, sheet, [](const TextureSheetPtr&) {});
}

/// Without a sheet it makes one. What is damaged is loaded once more, as it may be the copy on this device.
void TextureStore::fill(const std::string& file, TextureSheetPtr sheet, Done done, bool again) {
  struct Filling {
    std::string file;
    TextureSheetPtr sheet;
    Done done;
    size_t left = 0;
    bool damaged = false;
  };
  const auto filling = std::make_shared<Filling>(Filling{file, std::move(sheet), std::move(done)});
  const auto begin = [this, filling, again](const std::shared_ptr<const TextureFile>& texture) {
    if (!texture) return filling->done(nullptr);
    if (!filling->sheet)
      filling->sheet = std::make_shared<TextureSheet>(
          TextureSheet{TexturePage::reserve(texture->width(), texture->height()), texture->scale()});
    filling->left = texture->strips();
    for (size_t strip = 0; strip < texture->strips(); ++strip)
      engine_.workers.run(scope_, [this, filling, again, texture, strip]() -> Workers::Follow {
        const auto part = std::make_shared<const std::optional<Picture>>(texture->decode(strip));
        return [this, filling, again, texture, strip, part] {
          if (*part)
            filling->sheet->page->update(0, texture->top(strip), **part);
          else
            filling->damaged = true;
          if (--filling->left > 0) return;
          if (!filling->damaged) return filling->done(filling->sheet);
          ContentStore::forget(filling->file);
          if (!again) return fill(filling->file, filling->sheet, filling->done, true);
          reportMissing("file", filling->file, "it is damaged");
          filling->done(nullptr);
        };
      });
  };
  content_.load<const TextureFile>(scope_, file, ContentStore::Keep::cached, TextureFile::read, begin);
}

}  // namespace quennary
