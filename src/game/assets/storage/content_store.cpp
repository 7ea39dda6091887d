#include "game/assets/storage/content_store.h"

#include <algorithm>
#include <sstream>

#include "base/log.h"
#include "base/md5.h"
#include "display/engine.h"
#include "game/assets/missing.h"
#include "game/core/debug.h"
#include "platform/files.h"

namespace quennary {
namespace {

constexpr std::string_view kLanguages = "locale/";
constexpr Duration kPauses[] = {400ms, 1500ms, 4s};  // before the next attempts
// A transfer that has begun and brings less than this would never end in a player's eyes.
constexpr Duration kSpeedWindow = 10s;
constexpr size_t kLeastBytes = 4000;
constexpr Duration kCalmCheck = 500ms;

/// The lines of the store's list are a digest and a path each.
std::map<std::string, std::string, std::less<>> readDigests(const std::string& list) {
  std::map<std::string, std::string, std::less<>> digests;
  std::istringstream lines(list);
  for (std::string digest, path; lines >> digest && std::getline(lines >> std::ws, path);)
    if (digest.size() == 32) digests[path] = digest;
  return digests;
}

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
  return version_.empty() || path == "version" ? address : address + '?' + version_;
}

void ContentStore::askVersion(Scope& scope, std::function<void(const std::string&)> done) {
  HttpRequest request{.address = addressOf("version")};
  request.headers.emplace_back("pragma", "no-cache");
  request.mostBytes = 100;
  engine_.http.send(scope, std::move(request), [this, done = std::move(done)](const HttpReply& reply) {
    const std::string version = reply.good() ? percentEncoded(reply.body) : "";
    if (!version.empty() && version != std::exchange(version_, version)) fetchDigests();
    done(version);
  });
}

void ContentStore::fetchDigests() {
  fetchingDigests_.reset();
  digests_.clear();
  digestsPending_ = true;
  const auto arrived = [this](const HttpReply& reply) {
    fetchingDigests_.reset();
    if (reply.good()) digests_ = readDigests(reply.body);  // a store need not have the list
    digestsPending_ = false;
    digestsArrived_();
  };
  engine_.http.send(fetchingDigests_, {.address = addressOf("files.txt")}, arrived);
  engine_.clock.after(fetchingDigests_, kSpeedWindow, [arrived] { arrived({}); });
}

std::string ContentStore::digestOf(const std::string& path) const {
  if (!addresses_.language.empty() && path.starts_with(kLanguages)) return {};  // another store's
  const auto found = digests_.find(path);
  return found == digests_.end() ? "" : found->second;
}

void ContentStore::start(Scope& scope, const LoadPtr& load) {
  load->counted = loads_;
  if (!safeName(load->path)) {
    logWarning("content", "refused the path '{}'", load->path);
    engine_.clock.after(scope, 0ms, [load] { load->done(nullptr); });
    return;
  }
  engine_.workers.run(scope,
                      [this, &scope, load, old = outdated_.count(load->path) > 0,
                       digest = digestOf(load->path)]() -> Workers::Follow {
                        for (const Folder* folder : {&shippedFiles(), &cachedFiles()}) {
                          if (folder == &shippedFiles() && old) continue;
                          if (folder == &cachedFiles() && load->keep == Keep::fresh) break;
                          auto file = folder->read(load->path);
                          if (!file) continue;
                          // Textures are large, and have checksums of their own.
                          const bool altered = folder == &cachedFiles() && !digest.empty() &&
                                               !load->path.ends_with(".atf") && md5(*file) != digest;
                          const auto result =
                              altered ? nullptr
                                      : load->reader(std::make_shared<const std::string>(std::move(*file)));
                          if (result) return [load, result] { load->done(result); };
                          logWarning("content", "{} is damaged and is loaded again", load->path);
                        }
                        return [this, &scope, load] { download(scope, load); };
                      });
}

void ContentStore::download(Scope& scope, const LoadPtr& load) {
  if (load->keep == Keep::later && progress().running > 0)
    return engine_.clock.after(scope, kCalmCheck, [this, &scope, load] { download(scope, load); });
  const auto download = std::make_shared<Download>();
  download->path = load->path;
  download->answer = std::make_shared<Callback<const HttpReply&>>(
      scope, [this, &scope, load, one = download.get()](const HttpReply& reply) {
        ++ended_;
        receivedBefore_ += one->received;
        received(scope, load, reply);
      });
  std::erase_if(downloads_, [](const auto& other) { return other.expired(); });
  downloads_.push_back(download);
  HttpRequest request{.address = addressOf(load->path)};
  // A cache on the way may keep a bad copy for good.
  if (load->attempts > 0 && !version_.empty()) request.address += fmt::format("&attempt={}", load->attempts);
  request.progress = [one = download.get()](size_t received, size_t total) {
    one->received = received;
    one->total = total;
  };
  engine_.http.send(download->transfer, std::move(request),
                    [answer = download->answer](const HttpReply& reply) { answer->last(reply); });
  watchSpeed(scope, download);
}

/// Its timer owns the download, so the transfer ends with the scope.
void ContentStore::watchSpeed(Scope& scope, const std::shared_ptr<Download>& download) {
  engine_.clock.after(scope, kSpeedWindow, [this, &scope, download, before = download->received] {
    if (!download->answer->live()) return;
    if (before == 0 || download->received >= before + kLeastBytes) return watchSpeed(scope, download);
    download->transfer.reset();
    download->answer->last({0, {}, "it arrives too slowly"});
  });
}

void ContentStore::received(Scope& scope, const LoadPtr& load, const HttpReply& reply) {
  if (!reply.good())
    return failed(scope, load, reply.status ? fmt::format("status {}", reply.status) : reply.error,
                  reply.status);
  // Copying an atlas would take a whole frame, and nobody reads the reply after its one listener.
  const auto bytes = std::make_shared<const std::string>(std::move(const_cast<HttpReply&>(reply).body));
  if (!digestsPending_) return verify(scope, load, bytes);
  const auto once =
      std::make_shared<Callback<>>(scope, [this, &scope, load, bytes] { verify(scope, load, bytes); });
  digestsArrived_.connect(scope, [once] { once->last(); });
}

void ContentStore::verify(Scope& scope, const LoadPtr& load, const Bytes& bytes) {
  engine_.workers.run(scope, [this, &scope, load, bytes, digest = digestOf(load->path)]() -> Workers::Follow {
    if (!digest.empty() && md5(*bytes) != digest)
      return [this, &scope, load] {
        // The store may have changed since its list was read.
        askVersion(scope, [this, &scope, load](const std::string&) { failed(scope, load, "it is altered"); });
      };
    const auto result = load->reader(bytes);
    if (!result) return [this, &scope, load] { failed(scope, load, "it is damaged"); };
    if (load->keep != Keep::fresh) cachedFiles().write(load->path, *bytes);
    return [load, result] { load->done(result); };
  });
}

void ContentStore::failed(Scope& scope, const LoadPtr& load, const std::string& why, int status) {
  const bool final = status >= 400 && status < 500;
  if (!final && load->attempts < int(std::size(kPauses))) {
    logInfo("content", "{} failed ({}) and is tried again", load->path, why);
    engine_.clock.after(scope, kPauses[load->attempts++], [this, &scope, load] { download(scope, load); });
    return;
  }
  reportMissing("file", load->path, why);
  const std::string name = load->path.substr(load->path.rfind('/') + 1), address = addressOf(load->path);
  if (status != 0)
    Debug::callErrorLog("URLLoader httpStatusHandler",
                        fmt::format("URLLoader ({}): httpStatus -- status:{}  url{}", name, status, address));
  else
    Debug::callErrorLog("URLLoader ioErrorHandler",
                        fmt::format("URLLoader ({}): ioError - {} -- {}", name, why, address));
  load->done(nullptr);
}

void ContentStore::dropOutdated(Scope& scope, std::function<void(const Paths&)> done) {
  const auto compare = [this, known = outdated_](const Bytes& list) {
    const auto outdated = std::make_shared<Paths>();
    for (const auto& [path, digest] : readDigests(*list)) {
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
  Progress all{.ended = ended_, .received = receivedBefore_};
  for (const auto& each : downloads_)
    if (const auto download = each.lock(); download && download->answer->live()) {
      ++all.running;
      if (download->total > 0) all.parts += double(download->received) / double(download->total);
      all.received += download->received;
      all.textures = all.textures || download->path.ends_with(".atf");
    }
  return all;
}

void DownloadShare::begin() {
  endedBefore_ = store_.progress().ended;
  share_ = 0;
}

double DownloadShare::now() {
  const ContentStore::Progress progress = store_.progress();
  const size_t ended = progress.ended - endedBefore_, all = ended + progress.running;
  if (all > 0) share_ = std::max(share_, (double(ended) + progress.parts) / double(all));
  return share_;
}

}  // namespace quennary
