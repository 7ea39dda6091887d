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
  /// Brings the file at an address. It may say that there is nothing yet, and bring it all the same later.
  using Fetch = std::function<void(Scope& scope, const std::string& address,
                                   std::function<void(std::string bytes)> done)>;
  static constexpr size_t kKept = 50;

  PictureCache(Workers& workers, Fetch fetch, size_t kept = kKept);
  ~PictureCache();
  static Fetch fromWeb(Http& http);

  /// Calls back with the picture: at once when it is here, else later. Where that fails, it calls back with
  /// none, and again if the picture comes after all. It is tried anew when somebody else asks.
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
