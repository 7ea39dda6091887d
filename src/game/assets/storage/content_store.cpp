#include "game/assets/storage/content_store.h"

#include <algorithm>
#include <sstream>

#include "base/log.h"
#include "base/md5.h"
#include "display/engine.h"
#include "game/assets/missing.h"
#include "game/assets/storage/local_cache.h"
#include "game/core/debug.h"
#include "platform/files.h"

namespace quennary {
namespace {

constexpr std::string_view kLanguages = "locale/", kList = "files.txt";
constexpr Duration kPauses[] = {400ms, 1500ms, 4s, 8s, 15s};  // before the next attempts, and all that follow
constexpr int kTries = 4;                                     // that fail before a file counts as late
constexpr Duration kSilence = 10s;                            // after which an attempt has failed
// A transfer that has begun and brings less than this would never end in a player's eyes.
constexpr Duration kSpeedWindow = 10s;
constexpr size_t kLeastBytes = 4000;
constexpr Duration kKnownSilence = 3s;  // the patience with a server that has not answered others for long
constexpr Duration kCalmCheck = 500ms, kLongestCalm = 4s, kWatch = 500ms;
constexpr Duration kAskedAgain = 5s;  // who asks anew ends a pause, but not more often than this

/// The lines of the store's list are a digest and a path each.
ContentStore::Digests readDigests(const std::string& list) {
  ContentStore::Digests digests;
  std::istringstream lines(list);
  for (std::string digest, path; lines >> digest && std::getline(lines >> std::ws, path);)
    if (digest.size() == 32) digests[path] = digest;
  return digests;
}

}  // namespace

/// One file that somebody wants, from the first question until it has come or nobody wants it any more. What
/// is under way for it belongs to its scopes, so all that refers to it ends with it.
struct ContentStore::Load {
  struct Want {
    CallbackPtr<const std::shared_ptr<void>&> done;
    CallbackPtr<> late;
  };
  enum class State {
    working,      ///< reads, checks or decodes
    held,         ///< nothing is loaded ahead now
    downloading,  ///< or stands in line for it
    waiting       ///< for the next attempt, or until the store has settled
  };

  bool wanted() const {
    return std::ranges::any_of(wants, [](const Want& want) { return want.done->live(); });
  }
  /// Nothing of it has come yet, so it can be asked for anew without a loss.
  bool queued() const { return state == State::downloading && received == 0; }

  std::string path;
  Keep keep = Keep::cached;
  Reader<void> reader;
  std::vector<Want> wants;
  State state = State::working;
  int attempts = 0;
  bool late = false;
  Duration began{0}, tried{0};
  Duration gaveWay{0};             // to others, if it may come later
  size_t received = 0, total = 0;  // of the present download
  size_t paceBytes = 0;            // when it was last quick enough
  Duration paceTime{0};
  Scope transfer, work;
};

ContentStore::ContentStore(Engine& engine, Addresses addresses)
    : engine_(engine), addresses_(std::move(addresses)) {
  engine.clock.every(scope_, kWatch, [this] { watch(); });
}

ContentStore::~ContentStore() = default;

ContentStore::Reader<const std::string> ContentStore::whole() {
  return [](const Bytes& bytes) { return bytes->empty() ? nullptr : bytes; };
}

std::string ContentStore::addressOf(std::string_view path, std::string_view version) const {
  std::string address = addresses_.storage;
  if (!addresses_.language.empty() && path.starts_with(kLanguages)) {
    address = addresses_.language;
    path.remove_prefix(kLanguages.size());
  }
  for (size_t start = 0; start <= path.size();) {
    const size_t end = std::min(path.find('/', start), path.size());
    address += '/' + percentEncoded(path.substr(start, end - start));
    start = end + 1;
  }
  // So that no cache on the way hands out what belongs to an older version.
  return version.empty() ? address : fmt::format("{}?{}", address, version);
}

// Versions.

void ContentStore::fetchVersion(Scope& scope, std::function<void(const std::string&)> done) {
  HttpRequest request{.address = addressOf("version", {})};
  request.headers.emplace_back("pragma", "no-cache");
  request.mostBytes = 100;
  engine_.http.send(scope, std::move(request), [done = std::move(done)](const HttpReply& reply) {
    done(reply.good() ? percentEncoded(reply.body) : "");
  });
}

void ContentStore::askVersion(Scope& scope, std::function<void(const std::string&)> done) {
  fetchVersion(scope, [this, done = std::move(done)](const std::string& version) {
    if (version_.empty() && !version.empty() && ended_ == 0) {
      version_ = version;
      fetchDigests();
    } else if (!version.empty() && version != version_ && !changing_) {
      changed();
    }
    done(version);
  });
}

void ContentStore::fetchDigests() {
  digestsPending_ = true;
  const auto arrived = [this](const HttpReply& reply) {
    fetchingDigests_.reset();
    if (reply.good()) digests_ = readDigests(reply.body);  // a store need not have the list
    digestsPending_ = false;
    ready_();
  };
  engine_.http.send(fetchingDigests_, {.address = addressOf(kList, version_)}, arrived);
  engine_.clock.after(fetchingDigests_, kSilence, [arrived] { arrived({}); });
}

std::string ContentStore::digestOf(const std::string& path) const {
  if (!addresses_.language.empty() && path.starts_with(kLanguages)) return {};  // another store's
  const auto found = digests_.find(path);
  return found == digests_.end() ? "" : found->second;
}

void ContentStore::takeOver(Scope& scope, std::function<void(const Paths&)> done) {
  changing_ = true;
  fetchVersion(scope, [this, &scope, done = std::move(done)](const std::string& version) {
    if (version.empty()) return settle();
    const auto compare = [this, &scope, version, done](const HttpReply& reply) {
      // A store need not have the list. But when it is only late, nobody could tell old files from new ones.
      if (!reply.good() && reply.status != 404) return settle();
      version_ = version;
      digests_ = readDigests(reply.good() ? reply.body : "");
      findOutdated(scope, done);
    };
    engine_.http.send(scope, {.address = addressOf(kList, version)}, compare);
  });
}

void ContentStore::findOutdated(Scope& scope, std::function<void(const Paths&)> done) {
  const auto compare = [this, done = std::move(done), digests = digests_, known = outdated_,
                        downloads = addresses_.downloads] {
    Paths outdated;
    for (const auto& [path, digest] : digests) {
      auto copy = known.count(path) ? std::nullopt : shippedFiles().read(path);
      if (!copy) copy = downloads.read(path);
      if (copy && md5(*copy) != digest) outdated.insert(path);
    }
    return [this, done, outdated, downloads] {
      for (const std::string& path : outdated) downloads.remove(path);
      outdated_.insert(outdated.begin(), outdated.end());
      done(outdated);
    };
  };
  engine_.workers.run(scope, compare);
}

void ContentStore::settle() {
  changing_ = false;
  ready_();
}

// Loading.

void ContentStore::want(Scope& scope, const std::string& path, Keep keep, Reader<void> reader,
                        std::function<void(const std::shared_ptr<void>&)> done, std::function<void()> late) {
  LoadPtr& entry = loads_[path];
  if (entry && !entry->wanted()) entry = nullptr;  // whoever asked before has left
  const bool isNew = !entry;
  if (isNew) entry = std::make_shared<Load>();
  const LoadPtr load = entry;
  load->wants.push_back({std::make_shared<Callback<const std::shared_ptr<void>&>>(scope, std::move(done)),
                         late ? std::make_shared<Callback<>>(scope, std::move(late)) : nullptr});
  if (isNew) {
    load->path = path;
    load->keep = keep;
    load->reader = std::move(reader);
    read(*load);
  } else if (keep != Keep::ahead) {
    hurry(path);
  }
}

void ContentStore::hurry(const std::string& path) {
  const auto found = loads_.find(path);
  if (found == loads_.end()) return;
  Load& load = *found->second;
  const bool ahead = load.keep == Keep::ahead;
  if (ahead) load.keep = Keep::cached;
  const bool givesWay = ahead && (load.queued() || load.state == Load::State::held),
             pauses = load.state == Load::State::waiting && load.attempts > 0 &&
                      engine_.clock.now() - load.tried >= kAskedAgain;
  if (!givesWay && !pauses) return;
  load.transfer.reset();
  load.work.reset();
  download(load);
}

void ContentStore::allowAhead(bool allowed) {
  aheadAllowed_ = allowed;
  if (allowed) return aheadBegins_();
  for (const auto& [path, load] : loads_) {
    if (load->keep != Keep::ahead || !load->queued()) continue;
    load->transfer.reset();
    download(*load);
  }
}

void ContentStore::read(Load& load) {
  load.began = engine_.clock.now();
  if (!safeName(load.path))
    return engine_.clock.after(load.work, 0ms, [this, &load] { becomeLate(load, "this is no path"); });
  const auto look = [this, &load, path = load.path, keep = load.keep, reader = load.reader,
                     downloads = addresses_.downloads, old = outdated_.count(load.path) > 0,
                     digest = digestOf(load.path)]() -> Workers::Follow {
    for (const Folder* folder : {&std::as_const(shippedFiles()), &downloads}) {
      if (folder == &shippedFiles() && old) continue;
      if (folder == &downloads && keep == Keep::fresh) break;
      auto file = folder->read(path);
      if (!file) continue;
      // Textures are large, and have checksums of their own.
      const bool altered =
          folder == &downloads && !digest.empty() && !path.ends_with(".atf") && md5(*file) != digest;
      const auto result = altered ? nullptr : reader(std::make_shared<const std::string>(std::move(*file)));
      if (result) return [this, &load, result] { arrived(load, result); };
      logWarning("content", "{} is damaged and is loaded again", path);
    }
    return [this, &load] { download(load); };
  };
  engine_.workers.run(load.work, look);
}

void ContentStore::download(Load& load) {
  const Duration now = engine_.clock.now();
  if (load.keep == Keep::ahead && !aheadAllowed_) {
    load.state = Load::State::held;
    return aheadBegins_.connect(load.transfer, [this, &load] {
      load.transfer.reset();
      download(load);
    });
  }
  if (load.keep == Keep::later && downloading()) {
    load.began = now;
    load.gaveWay += kCalmCheck;
  }
  // On a slow line a short pause is none: what the player waits for is about to go on.
  if (load.keep == Keep::later && now - load.began < std::clamp(load.gaveWay, kCalmCheck, kLongestCalm))
    return engine_.clock.after(load.work, kCalmCheck, [this, &load] { download(load); });
  // While nobody answers, one question at a time will do. The others would only stand in the way of all else.
  if (load.late && quietFor() >= kSilence && std::ranges::any_of(loads_, [](const auto& each) {
        return each.second->late && each.second->state == Load::State::downloading;
      }))
    return engine_.clock.after(load.work, kWatch, [this, &load] { download(load); });
  load.state = Load::State::downloading;
  load.tried = load.paceTime = now;
  load.received = load.total = load.paceBytes = 0;
  const auto turn = load.keep == Keep::ahead ? HttpRequest::Turn::background : HttpRequest::Turn::download;
  HttpRequest request{.address = addressOf(load.path, version_), .timeout = kSilence, .turn = turn};
  // A cache on the way may keep a bad copy for good.
  if (load.attempts > 0 && !version_.empty()) request.address += fmt::format("&attempt={}", load.attempts);
  request.progress = [this, &load](size_t received, size_t total) {
    received_ += received - std::min(received, load.received);  // a redirect begins anew
    load.received = received;
    load.total = total;
  };
  engine_.http.send(load.transfer, std::move(request),
                    [this, &load](const HttpReply& reply) { received(load, reply); });
}

void ContentStore::endDownload(Load& load) {
  if (load.state != Load::State::downloading) return;
  load.transfer.reset();
  load.state = Load::State::working;
  ++ended_;
}

void ContentStore::received(Load& load, const HttpReply& reply) {
  endDownload(load);
  if (!reply.good())
    return failed(load, reply.status ? fmt::format("status {}", reply.status) : reply.error, reply.status);
  noticedAt_ = engine_.clock.now();
  // Copying an atlas would take a whole frame, and nobody reads the reply after its one listener.
  verify(load, std::make_shared<const std::string>(std::move(const_cast<HttpReply&>(reply).body)));
}

void ContentStore::verify(Load& load, const Bytes& bytes) {
  if (digestsPending_ || (changing_ && load.keep != Keep::fresh)) {
    load.state = Load::State::waiting;
    const auto once = std::make_shared<Callback<>>(load.work, [this, &load, bytes] { verify(load, bytes); });
    return ready_.connect(load.work, [once] { once->last(); });
  }
  load.state = Load::State::working;
  engine_.workers.run(load.work,
                      [this, &load, bytes, path = load.path, keep = load.keep, reader = load.reader,
                       downloads = addresses_.downloads, digest = digestOf(load.path)]() -> Workers::Follow {
                        if (!digest.empty() && md5(*bytes) != digest)
                          return [this, &load] {
                            // The store may have changed since its list was read.
                            askVersion(load.work,
                                       [this, &load](const std::string&) { failed(load, "it is altered"); });
                          };
                        const auto result = reader(bytes);
                        if (!result) return [this, &load] { failed(load, "it is damaged"); };
                        // The next start asks for free room, and the player's settings need some until then.
                        if (keep != Keep::fresh && cachedFiles().freeBytes() >= 2 * LocalCache::kRoomNeeded)
                          downloads.write(path, *bytes);
                        return [this, &load, result] { arrived(load, result); };
                      });
}

void ContentStore::arrived(Load& load, const std::shared_ptr<void>& result) {
  ++arrivedFiles_;
  const auto entry = loads_.find(load.path);
  const LoadPtr ended = std::move(entry->second);
  loads_.erase(entry);
  for (const Load::Want& want : ended->wants) want.done->last(result);
}

void ContentStore::failed(Load& load, const std::string& why, int status) {
  const Duration pause = kPauses[std::min(size_t(load.attempts), std::size(kPauses) - 1)];
  ++load.attempts;
  load.state = Load::State::waiting;
  engine_.clock.after(load.work, pause, [this, &load] { download(load); });
  if (load.attempts >= kTries)
    becomeLate(load, why, status);
  else
    logInfo("content", "{} failed ({}) and is tried again", load.path, why);
}

void ContentStore::becomeLate(Load& load, const std::string& why, int status) {
  if (std::exchange(load.late, true)) return;
  reportMissing("file", load.path, why);
  const std::string name = load.path.substr(load.path.rfind('/') + 1),
                    address = addressOf(load.path, version_);
  if (status != 0)
    Debug::callErrorLog("URLLoader httpStatusHandler",
                        fmt::format("URLLoader ({}): httpStatus -- status:{}  url{}", name, status, address));
  else
    Debug::callErrorLog("URLLoader ioErrorHandler",
                        fmt::format("URLLoader ({}): ioError - {} -- {}", name, why, address));
}

/// Ends what nobody wants any more and what trickles, and tells those who wait for what is late.
void ContentStore::watch() {
  const Duration now = engine_.clock.now();
  if (received_ >= noticed_ + kLeastBytes) {
    noticed_ = received_;
    noticedAt_ = now;
  }
  const Duration patience = quietFor() >= kPatience && late() > 0 ? kKnownSilence : kPatience;
  const auto loads = loads_;  // whoever is told may ask for more
  for (const auto& [path, load] : loads) {
    if (!load->wanted()) {
      loads_.erase(path);
      continue;
    }
    if (load->state == Load::State::held) {
      load->began = now;
      continue;
    }
    if (load->state == Load::State::downloading && tooSlow(*load)) {
      endDownload(*load);
      failed(*load, "it arrives too slowly");
    }
    const bool quiet = now - std::max(load->began, noticedAt_) >= patience;
    if (quiet && load->state != Load::State::working) becomeLate(*load, "it takes too long");
    if (!load->late) continue;
    const std::vector<Load::Want> wants = load->wants;
    for (const Load::Want& want : wants)
      if (want.late) want.late->last();
  }
}

bool ContentStore::tooSlow(Load& load) const {
  const Duration now = engine_.clock.now();
  // One that has not begun may still stand in line.
  const bool quick = load.received == 0 || load.received >= load.paceBytes + kLeastBytes;
  if (quick) {
    load.paceBytes = load.received;
    load.paceTime = now;
  }
  return now - load.paceTime >= kSpeedWindow;
}

ContentStore::Progress ContentStore::progress() const {
  Progress all{.ended = ended_};
  for (const auto& [path, load] : loads_) {
    if (load->late || load->state != Load::State::downloading || load->keep == Keep::ahead) continue;
    ++all.running;
    if (load->total > 0) all.parts += double(load->received) / double(load->total);
    all.textures = all.textures || path.ends_with(".atf");
  }
  return all;
}

size_t ContentStore::count(bool late) const {
  return size_t(std::ranges::count_if(
      loads_, [late](const auto& each) { return each.second->late == late && each.second->wanted(); }));
}

bool ContentStore::downloading() const {
  return std::ranges::any_of(loads_, [](const auto& each) {
    return !each.second->late && each.second->state == Load::State::downloading;
  });
}

Duration ContentStore::quietFor() const { return engine_.clock.now() - noticedAt_; }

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
