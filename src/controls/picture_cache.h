#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/scope.h"
#include "display/texture.h"

namespace quennary {

class Http;
class Workers;

/// Pictures by their address, each loaded once however many ask for it. What is shown stays; of what nobody
/// shows any more the last ones are kept, and the one given back longest ago goes first. A picture counts as
/// shown while anybody holds the texture that he was given.
class PictureCache {
 public:
  /// Brings the file at an address, or nothing when there is none.
  using Fetch = std::function<void(Scope& scope, const std::string& address,
                                   std::function<void(std::string bytes)> done)>;
  static constexpr size_t kKept = 50;

  PictureCache(Workers& workers, Fetch fetch, size_t kept = kKept);
  ~PictureCache();
  static Fetch fromWeb(Http& http);

  /// Calls back with the picture: at once when it is here, else later, with none when it can't be had. It is
  /// tried anew when somebody asks again.
  void request(Scope& scope, const std::string& address, std::function<void(const TexturePtr&)> done);
  /// Frees all that nobody shows.
  void clear();
  size_t size() const;
  size_t released() const;  ///< kept without being shown

 private:
  struct Content;
  std::shared_ptr<Content> content_;
};

}  // namespace quennary
