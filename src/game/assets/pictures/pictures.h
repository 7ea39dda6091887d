#pragma once

#include <string>
#include <string_view>

#include "controls/image_loader.h"

namespace quennary {

class ContentStore;
class Http;

/// Brings single pictures for a PictureCache: those of the content store by their path, all others, like the
/// players' own ones, by their address.
PictureCache::Fetch pictureFetch(ContentStore& content, Http& http);

/// One picture of the content store, "station/materials/size_0" and "titanium". It has the size of the
/// picture, and nothing is seen until that has come. Raises "loaded".
class LoaderImage : public ImageLoader {
 public:
  /// `centred`: its origin is in the middle of the picture.
  explicit LoaderImage(std::string_view folder = {}, std::string_view name = {}, bool centred = false);
  /// Names may end in ".png" or not.
  void load(std::string_view folder, std::string_view name);

 protected:
  void arrange() override;

 private:
  const bool centred_;
};

/// A picture from anywhere, by its address; only https is asked. With a size it is stretched to that. One
/// that can't be had or read is reported.
class URLImageLoader : public ImageLoader {
 public:
  explicit URLImageLoader(const std::string& address = {}, Point size = {});

 private:
  Scope scope_;
};

}  // namespace quennary
