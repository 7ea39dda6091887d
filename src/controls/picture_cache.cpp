#include "controls/picture_cache.h"

#include <algorithm>
#include <list>
#include <unordered_map>

#include "base/signal.h"
#include "display/picture_file.h"
#include "platform/http.h"
#include "platform/workers.h"

namespace quennary {
namespace {

constexpr size_t kMostBytes = 8 << 20;
constexpr size_t kMostUnshown = 6 << 20;  // bytes of graphics memory

size_t bytesOf(const Texture& picture) {
  return size_t(picture.page()->width()) * size_t(picture.page()->height()) * 4;
}

/// The file is kept to fill it again when the graphics context was lost: it is far smaller than the pixels.
TexturePtr toTexture(Picture picture, std::shared_ptr<const std::string> file, const std::string& address) {
  const Rect all{0, 0, float(picture.width), float(picture.height)};
  const auto refill = [file = std::move(file), address] {
    return decodePicture(*file, address).value_or(Picture());
  };
  return std::make_shared<Texture>(TexturePage::create(std::move(picture), refill), all);
}

}  // namespace

struct PictureCache::Content {
  struct Entry {
    TexturePtr texture;  // none while it is on its way, or has failed
    bool failed = false;
    std::weak_ptr<const Texture> given;  // what those who show it share
    std::vector<CallbackPtr<const TexturePtr&>> waiting;
    std::list<std::string>::iterator free;
    bool isFree = false;
    Scope fetching;
  };
  Workers& workers;
  Fetch fetch;
  size_t kept;
  std::unordered_map<std::string, Entry> entries;
  std::list<std::string> free;  // nobody shows these; the one that waits longest is the first
  size_t unshown = 0;           // bytes of those
  Scope scope;

  TexturePtr give(const std::shared_ptr<Content>& self, const std::string& address) {
    Entry& entry = entries.at(address);
    if (entry.isFree) {
      free.erase(entry.free);
      entry.isFree = false;
      unshown -= bytesOf(*entry.texture);
    }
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
    unshown += bytesOf(*found->second.texture);
    while (free.size() > kept || unshown > kMostUnshown) dropOldest();
  }

  void dropOldest() {
    const auto oldest = entries.find(free.front());
    unshown -= bytesOf(*oldest->second.texture);
    entries.erase(oldest);
    free.pop_front();
  }

  /// Those that nobody waits for any more.
  void forgetFailed() {
    std::erase_if(entries, [](const auto& entry) {
      return entry.second.failed && std::ranges::none_of(entry.second.waiting, [](const auto& callback) {
               return callback->live();
             });
    });
  }

  void arrived(const std::shared_ptr<Content>& self, const std::string& address, const TexturePtr& texture) {
    const auto found = entries.find(address);
    if (found == entries.end() || found->second.texture) return;
    found->second.texture = texture;
    found->second.failed = !texture;
    if (!texture) {
      const auto waiting = found->second.waiting;
      for (const auto& callback : waiting) (*callback)(nullptr);
      return;
    }
    const auto waiting = std::exchange(found->second.waiting, {});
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
  content->forgetFailed();
  const auto [found, isNew] = content->entries.try_emplace(address);
  if (found->second.texture) return done(content->give(content, address));
  found->second.waiting.push_back(std::make_shared<Callback<const TexturePtr&>>(scope, std::move(done)));
  if (!isNew && !std::exchange(found->second.failed, false)) return;
  const std::weak_ptr<Content> weak = content;
  found->second.fetching.reset();
  content->fetch(found->second.fetching, address, [weak, address](std::string bytes) {
    const auto cache = weak.lock();
    if (!cache) return;
    if (bytes.empty()) return cache->arrived(cache, address, nullptr);
    const auto file = std::make_shared<const std::string>(std::move(bytes));
    cache->workers.run(cache->scope, [weak, address, file]() -> Workers::Follow {
      auto picture = std::make_shared<std::optional<Picture>>(decodePicture(*file, address));
      return [weak, address, picture, file] {
        if (const auto cache = weak.lock())
          cache->arrived(cache, address, *picture ? toTexture(std::move(**picture), file, address) : nullptr);
      };
    });
  });
}

void PictureCache::clear() {
  while (!content_->free.empty()) content_->dropOldest();
}

size_t PictureCache::size() const { return content_->entries.size(); }
size_t PictureCache::released() const { return content_->free.size(); }

}  // namespace quennary
