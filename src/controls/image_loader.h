#pragma once

#include <memory>
#include <string>

#include "controls/control.h"
#include "controls/picture_cache.h"

namespace quennary {

/// A picture in a box: a texture, or one that is loaded from an address and comes later. Without a size of
/// its own the box is as large as the picture. Raises "loaded" and "failed".
class ImageLoader : public Control {
 public:
  enum class Fit {
    own,      ///< as large as it is, in the middle
    inside,   ///< as large as it fits, all of it seen
    cover,    ///< fills the box, the rest is cut off
    stretch,  ///< fills the box, whatever that does to it
  };

  explicit ImageLoader(std::shared_ptr<PictureCache> cache = nullptr);

  void setFit(Fit fit) { measureBy(fit_, fit); }
  /// Seen while the picture is on its way, and when it can't be had; they fill the box.
  void setPlaceholder(const DisplayObjectPtr& waiting, const DisplayObjectPtr& failed = nullptr);
  void show(const TexturePtr& texture);
  /// Asks the cache for it. The one shown before goes at once; an empty address shows nothing.
  void load(const std::string& address);
  const std::string& address() const { return address_; }
  bool loaded() const { return image_ != nullptr; }

  std::string_view kind() const override { return "loader"; }

 protected:
  Point measure() override;
  void arrange() override;

 private:
  void put(const TexturePtr& texture, bool fades);
  void putPlaceholder(const DisplayObjectPtr& which);

  std::shared_ptr<PictureCache> cache_;
  std::string address_;
  std::shared_ptr<class Image> image_;
  DisplayObjectPtr waiting_, failed_, placeholder_;
  std::shared_ptr<class Quad> window_;
  Fit fit_ = Fit::inside;
  Scope request_, motion_;
};

}  // namespace quennary
