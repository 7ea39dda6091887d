#include "controls/picture_cache.h"

#include <list>
#include <unordered_map>

#include "base/signal.h"
#include "display/picture_file.h"
#include "platform/http.h"
#include "platform/workers.h"

namespace quennary {
namespace {

constexpr size_t kMostBytes = 8 << 20;

}  // namespace

struct PictureCache::Content {
  struct Entry {
    TexturePtr texture;                  // none while it is on its way
    std::weak_ptr<const Texture> given;  // what those who show it share
    std::vector<CallbackPtr<const TexturePtr&>> waiting;
    std::list<std::string>::iterator free;
    bool isFree = false;
  };
  Workers& workers;
  Fetch fetch;
  size_t kept;
  std::unordered_map<std::string, Entry> entries;
  std::list<std::string> free;  // nobody shows these; the one that waits longest is the first
  Scope scope;

  TexturePtr give(const std::shared_ptr<Content>& self, const std::string& address) {
    Entry& entry = entries.at(address);
    if (entry.isFree) free.erase(entry.free), entry.isFree = false;
    TexturePtr given = entry.given.lock();
    if (!given) {
      // The last one to let go of it says so.
      given = TexturePtr(entry.texture.get(), [cache = std::weak_ptr<Content>(self), address,
                                               texture = entry.texture](const Texture*) {
        if (const auto content = cache.lock()) content->release(address);
      });
      entry.given = given;
    }
    return given;
  }

  void release(const std::string& address) {
    const auto found = entries.find(address);
    if (found == entries.end() || found->second.isFree || !found->second.given.expired()) return;
    found->second.free = free.insert(free.end(), address);
    found->second.isFree = true;
    while (free.size() > kept) {
      entries.erase(free.front());
      free.pop_front();
    }
  }

  void arrived(const std::shared_ptr<Content>& self, const std::string& address, const TexturePtr& texture) {
    const auto found = entries.find(address);
    if (found == entries.end()) return;
    const auto waiting = std::exchange(found->second.waiting, {});
    found->second.texture = texture;
    if (!texture) {
      entries.erase(found);
      for (const auto& callback : waiting) callback->last(nullptr);
      return;
    }
    const TexturePtr given = give(self, address);
    for (const auto& callback : waiting) callback->last(given);
  }
};

PictureCache::PictureCache(Workers& workers, Fetch fetch, size_t kept)
    : content_(new Content{workers, std::move(fetch), kept, {}, {}, {}}) {}

PictureCache::~PictureCache() { content_->scope.reset(); }

PictureCache::Fetch PictureCache::fromWeb(Http& http) {
  return [&http](Scope& scope, const std::string& address, std::function<void(std::string)> done) {
    HttpRequest request{.address = address};
    request.mostBytes = kMostBytes;
    http.send(scope, std::move(request),
              [done = std::move(done)](const HttpReply& reply) { done(reply.good() ? reply.body : ""); });
  };
}

void PictureCache::request(Scope& scope, const std::string& address,
                           std::function<void(const TexturePtr&)> done) {
  const std::shared_ptr<Content> content = content_;
  const auto [found, isNew] = content->entries.try_emplace(address);
  if (found->second.texture) return done(content->give(content, address));
  found->second.waiting.push_back(std::make_shared<Callback<const TexturePtr&>>(scope, std::move(done)));
  if (!isNew) return;
  const std::weak_ptr<Content> weak = content;
  content->fetch(content->scope, address, [weak, address](std::string bytes) {
    const auto cache = weak.lock();
    if (!cache) return;
    if (bytes.empty()) return cache->arrived(cache, address, nullptr);
    cache->workers.run(cache->scope, [weak, address, bytes = std::move(bytes)]() -> Workers::Follow {
      auto picture = std::make_shared<std::optional<Picture>>(decodePicture(bytes, address));
      return [weak, address, picture] {
        if (const auto cache = weak.lock())
          cache->arrived(cache, address, *picture ? Texture::whole(std::move(**picture)) : nullptr);
      };
    });
  });
}

void PictureCache::clear() {
  for (const std::string& address : content_->free) content_->entries.erase(address);
  content_->free.clear();
}

size_t PictureCache::size() const { return content_->entries.size(); }
size_t PictureCache::released() const { return content_->free.size(); }

}  // namespace quennary
