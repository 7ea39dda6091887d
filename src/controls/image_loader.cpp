#include "controls/image_loader.h"

#include "display/image.h"
#include "display/motion.h"
#include "display/stage.h"

namespace quennary {
namespace {

constexpr double kFade = 0.3;

}  // namespace

ImageLoader::ImageLoader(std::shared_ptr<PictureCache> cache) : cache_(std::move(cache)) {}

void ImageLoader::setPlaceholder(const DisplayObjectPtr& waiting, const DisplayObjectPtr& failed) {
  waiting_ = waiting;
  failed_ = failed ? failed : waiting;
  if (!image_) putPlaceholder(waiting_);
}

void ImageLoader::putPlaceholder(const DisplayObjectPtr& which) {
  if (placeholder_ == which) return;
  if (placeholder_) placeholder_->removeFromParent();
  placeholder_ = which;
  if (which) insert(which, 0);
}

void ImageLoader::show(const TexturePtr& texture) {
  request_.reset();
  address_.clear();
  put(texture, false);
}

void ImageLoader::load(const std::string& address) {
  if (address == address_ && (image_ || !request_.empty())) return;
  request_.reset();
  put(nullptr, false);
  address_ = address;
  if (address.empty() || !cache_) return;
  // What the cache had is simply there; what has to be waited for comes softly.
  const auto waited = std::make_shared<bool>(false);
  cache_->request(request_, address, [this, waited](const TexturePtr& texture) {
    put(texture, *waited);
    if (!texture) putPlaceholder(failed_);
    raise(texture ? "loaded" : "failed");
  });
  *waited = true;
}

void ImageLoader::put(const TexturePtr& texture, bool fades) {
  if (image_) image_->removeFromParent();
  image_ = nullptr;
  motion_.reset();
  if (!texture) return putPlaceholder(waiting_);
  image_ = make<Image>(texture);
  image_->touchable = false;
  add(image_);
  Stage* const here = stage();
  if (here && fades) {
    here->motion().tween(motion_, image_, kFade).from("alpha", 0).then([this] { putPlaceholder(nullptr); });
  } else {
    putPlaceholder(nullptr);
  }
}

Point ImageLoader::measure() {
  if (image_) return {image_->texture()->width(), image_->texture()->height()};
  return placeholder_ ? layoutSize(*placeholder_) : Point{};
}

void ImageLoader::arrange() {
  const Rect box{0, 0, ownWidth(), ownHeight()};
  if (placeholder_) layoutAt(*placeholder_, box);
  if (!image_) return;
  const float width = std::max(1.f, image_->texture()->width()),
              height = std::max(1.f, image_->texture()->height());
  const float across = box.width / width, down = box.height / height;
  const float scale = fit_ == Fit::own      ? 1
                      : fit_ == Fit::inside ? std::min(across, down)
                                            : std::max(across, down);
  image_->scaleX = fit_ == Fit::stretch ? across : scale;
  image_->scaleY = fit_ == Fit::stretch ? down : scale;
  image_->moveTo((box.width - width * image_->scaleX) / 2, (box.height - height * image_->scaleY) / 2);
  if (fit_ == Fit::cover) {
    if (!window_) window_ = make<Quad>(0.f, 0.f);
    window_->setSize(box.width, box.height);
  }
  setMask(fit_ == Fit::cover ? window_ : nullptr);
}

}  // namespace quennary
