#include "game/assets/pictures/pictures.h"

#include <fmt/format.h>

#include "game/assets/storage/content_store.h"
#include "game/core/debug.h"
#include "game/core/global.h"
#include "platform/addresses.h"

namespace quennary {

PictureCache::Fetch pictureFetch(ContentStore& content, Http& http) {
  return [&content, fromWeb = PictureCache::fromWeb(http)](Scope& scope, const std::string& address,
                                                           std::function<void(std::string)> done) {
    if (WebAddress::read(address)) return fromWeb(scope, address, std::move(done));
    content.load<const std::string>(
        scope, address, ContentStore::Keep::cached,
        [](const ContentStore::Bytes& bytes) {
          // A PNG ends with its last chunk and a JPEG with its end mark; halves do neither.
          const std::string_view file = *bytes;
          const bool whole = (file.starts_with("\x89PNG") && file.ends_with("IEND\xAE\x42\x60\x82")) ||
                             (file.starts_with("\xFF\xD8") && file.ends_with("\xFF\xD9"));
          return whole ? bytes : nullptr;
        },
        [done](const ContentStore::Bytes& bytes) { done(*bytes); }, [done] { done({}); });
  };
}

LoaderImage::LoaderImage(std::string_view folder, std::string_view name, bool centred)
    : ImageLoader(Global::pictures), centred_(centred) {
  setFit(Fit::own);
  if (!name.empty()) load(folder, name);
}

void LoaderImage::load(std::string_view folder, std::string_view name) {
  const bool ended = name.ends_with(".png") || name.ends_with(".jpg");
  ImageLoader::load(name.empty() ? "" : fmt::format("ui/{}/{}{}", folder, name, ended ? "" : ".png"));
}

void LoaderImage::arrange() {
  ImageLoader::arrange();
  if (centred_) pivotX = ownWidth() / 2, pivotY = ownHeight() / 2;
}

URLImageLoader::URLImageLoader(const std::string& address, Point size) : ImageLoader(Global::pictures) {
  if (size.x > 0 && size.y > 0) {
    setSize(size.x, size.y);
    setFit(Fit::stretch);
  }
  on(scope_, "failed",
     [this](Event&) { Debug::callErrorLog("URLImageLoader no Bitmapdata:", "file: " + this->address()); });
  if (WebAddress::read(address)) load(address);
}

}  // namespace quennary
