#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/clock.h"
#include "base/signal.h"
#include "game/assets/storage/content_files.h"
#include "platform/files.h"

namespace quennary {

class Engine;
struct HttpReply;

/// The game's content, and the one place that asks for a file of it. Every file is known by its path below
/// the store's address, and looked for in what was shipped with the program, then among the downloads, then
/// on the server. Reading and decoding happen on workers. A file counts only when it has the digest that the
/// store's list gives it and its reader could make sense of it, so neither error pages nor halves are kept.
///
/// All who want the same file share one request. What fails or only trickles in is asked for again, with
/// growing pauses, for as long as somebody wants it. So whoever asks is answered once the file has come,
/// however late; those who can't wait for ever hear when it is late, and go on without it.
class ContentStore {
 public:
  using Bytes = std::shared_ptr<const std::string>;
  /// Makes something of a file, on another thread; none when it is broken.
  template <class Result>
  using Reader = std::function<std::shared_ptr<Result>(const Bytes&)>;
  using Keep = ContentKeep;
  using Paths = ContentPaths;
  using Digests = std::map<std::string, std::string, std::less<>>;  ///< by path
  struct Addresses {
    std::string storage;
    std::string language;  ///< where the folder "locale" lies; empty: below the storage, as all others
    Folder downloads = cachedFiles();  ///< where what comes from there is kept
  };
  /// A file is late when its first attempts have failed, or when nothing worth mentioning arrives for so
  /// long. Who asks while the server is known to be silent hears it sooner.
  static constexpr Duration kPatience = 18s;

  ContentStore(Engine& engine, Addresses addresses);
  ~ContentStore();
  /// Until a server is known, there is only what was shipped and downloaded.
  void setAddresses(Addresses addresses) { addresses_ = std::move(addresses); }

  /// Calls back later with what the reader made of the file. `late` is called once if it is late, and `done`
  /// all the same when it comes after that.
  template <class Result>
  void load(Scope& scope, const std::string& path, Keep keep, Reader<Result> reader,
            std::function<void(const std::shared_ptr<Result>&)> done, std::function<void()> late = {}) {
    want(
        scope, path, keep,
        [reader = std::move(reader)](const Bytes& bytes) -> std::shared_ptr<void> {
          return std::const_pointer_cast<std::remove_const_t<Result>>(reader(bytes));
        },
        [done = std::move(done)](const std::shared_ptr<void>& result) {
          done(std::static_pointer_cast<Result>(result));
        },
        std::move(late));
  }
  /// Somebody else needs a file that is on its way: it no longer gives way to others, and a pause ends.
  void hurry(const std::string& path);
  /// While the player waits for the game, nothing is loaded ahead.
  void allowAhead(bool allowed);
  bool aheadAllowed() const { return aheadAllowed_; }
  /// The file itself, whatever it is.
  static Reader<const std::string> whole();
  /// Whether the store's list names this file. Known once a download has come.
  bool has(const std::string& path) const { return !digestOf(path).empty(); }

  /// Asks which version of the content the server has; empty when it doesn't say. What it says before the
  /// first download is the version in use. The list of its digests is fetched next, and downloads wait for it
  /// before they count.
  void askVersion(Scope& scope, std::function<void(const std::string& version)> done);
  /// The server has another version than the one in use, of which nothing is taken before takeOver().
  Signal<> changed;
  /// Changes to the version that the server has now: compares all that is on this device with it, and deletes
  /// the copies of files that have changed there. From then on fresh files are the new ones, and all others
  /// wait for settle(), so that no description meets a file of another version.
  void takeOver(Scope& scope, std::function<void(const Paths& outdated)> done);
  void settle();

  /// How far the downloads have come, for the line that tells the player. Late ones don't count, nor do those
  /// that nobody waits for.
  struct Progress {
    size_t ended = 0;       ///< files since the program was started
    size_t running = 0;     ///< files on their way, or waiting for their turn
    double parts = 0;       ///< what has arrived of those, each counted as 1
    bool textures = false;  ///< whether some of those on their way are
  };
  Progress progress() const;
  /// How long nothing worth mentioning has come from the server.
  Duration quietFor() const;
  /// How many files have come from anywhere.
  size_t arrivedFiles() const { return arrivedFiles_; }
  /// How many files are being read, downloaded or decoded, and how many are late.
  size_t loading() const { return count(false); }
  size_t late() const { return count(true); }

 private:
  struct Load;
  using LoadPtr = std::shared_ptr<Load>;
  void want(Scope& scope, const std::string& path, Keep keep, Reader<void> reader,
            std::function<void(const std::shared_ptr<void>&)> done, std::function<void()> late);
  void read(Load& load);
  void download(Load& load);
  void endDownload(Load& load);
  void received(Load& load, const HttpReply& reply);
  void verify(Load& load, const Bytes& bytes);
  void arrived(Load& load, const std::shared_ptr<void>& result);
  void failed(Load& load, const std::string& why, int status = 0);
  void becomeLate(Load& load, const std::string& why, int status = 0);
  size_t count(bool late) const;
  bool downloading() const;
  void watch();
  bool tooSlow(Load& load) const;
  void fetchVersion(Scope& scope, std::function<void(const std::string& version)> done);
  void fetchDigests();
  void findOutdated(Scope& scope, std::function<void(const Paths& outdated)> done);
  std::string digestOf(const std::string& path) const;  ///< empty when none is known
  std::string addressOf(std::string_view path, std::string_view version) const;

  Engine& engine_;
  Addresses addresses_;
  std::string version_;
  std::map<std::string, LoadPtr, std::less<>> loads_;  // by path
  Paths outdated_;                                     // of what was shipped
  size_t ended_ = 0;                                   // downloads
  size_t received_ = 0, noticed_ = 0;  // bytes of all, and how many those were when last worth mentioning
  Duration noticedAt_{0};
  size_t arrivedFiles_ = 0;
  Digests digests_;
  bool digestsPending_ = false, changing_ = false;
  Signal<> ready_;  // neither of these any more
  bool aheadAllowed_ = true;
  Signal<> aheadBegins_;
  Scope fetchingDigests_, scope_;
};

/// How much has arrived of all that was asked for since a wait began.
class DownloadShare {
 public:
  explicit DownloadShare(const ContentStore& store) : store_(store) { begin(); }
  void begin();
  /// From 0 to 1. It never falls, though more may be asked for meanwhile, and stays where nothing is.
  double now();

 private:
  const ContentStore& store_;
  size_t endedBefore_ = 0;
  double share_ = 0;
};

}  // namespace quennary
