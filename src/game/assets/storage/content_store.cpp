#include "game/assets/storage/content_store.h"

#include <sstream>

#include "base/log.h"
#include "base/md5.h"
#include "display/engine.h"
#include "game/assets/missing.h"
#include "platform/files.h"

namespace quennary {
namespace {

constexpr std::string_view kLanguages = "locale/";
constexpr Duration kPauses[] = {400ms, 1500ms, 4s};  // before the next attempts

}  // namespace

ContentStore::ContentStore(Engine& engine, Addresses addresses)
    : engine_(engine), addresses_(std::move(addresses)) {}

ContentStore::Reader<const std::string> ContentStore::whole() {
  return [](const Bytes& bytes) { return bytes->empty() ? nullptr : bytes; };
}

void ContentStore::forget(const std::string& path) { cachedFiles().remove(path); }

std::string ContentStore::addressOf(const std::string& path) const {
  std::string address = addresses_.storage;
  std::string_view rest = path;
  if (!addresses_.language.empty() && rest.starts_with(kLanguages)) {
    address = addresses_.language;
    rest.remove_prefix(kLanguages.size());
  }
  for (size_t start = 0; start <= rest.size();) {
    const size_t end = std::min(rest.find('/', start), rest.size());
    address += '/' + percentEncoded(rest.substr(start, end - start));
    start = end + 1;
  }
  // So that no cache on the way hands out what belongs to an older version.
  return version_.empty() ? address : address + '?' + version_;
}

void ContentStore::askVersion(Scope& scope, std::function<void(const std::string&)> done) {
  HttpRequest request{.address = addressOf("version")};
  request.headers.emplace_back("pragma", "no-cache");
  request.mostBytes = 100;
  engine_.http.send(scope, std::move(request), [this, done = std::move(done)](const HttpReply& reply) {
    version_ = reply.good() ? percentEncoded(reply.body) : "";
    done(version_);
  });
}

void ContentStore::start(Scope& scope, const LoadPtr& load) {
  if (!safeName(load->path)) {
    logWarning("content", "refused the path '{}'", load->path);
    engine_.clock.after(scope, 0ms, [load] { load->done(nullptr); });
    return;
  }
  engine_.workers.run(
      scope, [this, &scope, load, old = outdated_.count(load->path) > 0]() -> Workers::Follow {
        for (const Folder* folder : {&shippedFiles(), &cachedFiles()}) {
          if (folder == &shippedFiles() && old) continue;
          if (folder == &cachedFiles() && load->keep == Keep::fresh) break;
          auto file = folder->read(load->path);
          if (!file) continue;
          if (const auto result = load->reader(std::make_shared<const std::string>(std::move(*file))))
            return [load, result] { load->done(result); };
          logWarning("content", "{} is damaged and is loaded again", load->path);
        }
        return [this, &scope, load] { download(scope, load); };
      });
}

void ContentStore::download(Scope& scope, const LoadPtr& load) {
  const auto download = std::make_shared<Download>(Download{load->path});
  std::erase_if(downloads_, [](const auto& other) { return other.expired(); });
  downloads_.push_back(download);
  HttpRequest request{.address = addressOf(load->path)};
  request.progress = [download](size_t received, size_t total) {
    download->received = received, download->total = total;
  };
  engine_.http.send(scope, std::move(request),
                    [this, &scope, load](const HttpReply& reply) { received(scope, load, reply); });
}

void ContentStore::received(Scope& scope, const LoadPtr& load, const HttpReply& reply) {
  if (!reply.good()) {
    const std::string why = reply.status ? fmt::format("status {}", reply.status) : reply.error;
    return failed(scope, load, why, reply.status >= 400 && reply.status < 500);
  }
  const auto bytes = std::make_shared<const std::string>(reply.body);
  engine_.workers.run(scope, [this, &scope, load, bytes]() -> Workers::Follow {
    const auto result = load->reader(bytes);
    if (!result) return [this, &scope, load] { failed(scope, load, "it is damaged", false); };
    if (load->keep == Keep::cached) cachedFiles().write(load->path, *bytes);
    return [load, result] { load->done(result); };
  });
}

void ContentStore::failed(Scope& scope, const LoadPtr& load, const std::string& why, bool final) {
  if (!final && load->attempts < int(std::size(kPauses))) {
    logInfo("content", "{} failed ({}) and is tried again", load->path, why);
    engine_.clock.after(scope, kPauses[load->attempts++], [this, &scope, load] { download(scope, load); });
    return;
  }
  reportMissing("file", load->path, why);
  load->done(nullptr);
}

void ContentStore::dropOutdated(Scope& scope, std::function<void(const Paths&)> done) {
  const auto compare = [this, known = outdated_](const Bytes& list) {
    const auto outdated = std::make_shared<Paths>();
    std::istringstream files(*list);
    for (std::string digest, path; files >> digest && std::getline(files >> std::ws, path);) {
      auto copy = known.count(path) ? std::nullopt : shippedFiles().read(path);
      if (!copy) copy = cachedFiles().read(path);
      if (copy && md5(*copy) != digest) outdated->insert(path);
    }
    return outdated;
  };
  askVersion(scope, [this, &scope, compare, done = std::move(done)](const std::string&) {
    load<const Paths>(scope, "files.txt", Keep::fresh, compare,
                      [this, done](const std::shared_ptr<const Paths>& outdated) {
                        if (!outdated) return done({});
                        for (const std::string& path : *outdated) cachedFiles().remove(path);
                        outdated_.insert(outdated->begin(), outdated->end());
                        done(*outdated);
                      });
  });
}

ContentStore::Progress ContentStore::progress() const {
  Progress all;
  for (const auto& each : downloads_)
    if (const auto download = each.lock()) {
      ++all.files;
      all.received += download->received;
      all.total += download->total;
      all.latest = download->path;
    }
  return all;
}

}  // namespace quennary
