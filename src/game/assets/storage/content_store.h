#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/scope.h"
#include "base/signal.h"

namespace quennary {

class Engine;
struct HttpReply;

/// The game's content: every file is known by its path below the store's address, and looked for in what was
/// shipped with the program, then among the downloads, then on the server. Reading and decoding happen on
/// workers. A file counts only when it has the digest that the store's list gives it and its reader could
/// make sense of it, so neither error pages nor halves are kept. What fails or only trickles in is asked for
/// again a few times, and then reported.
class ContentStore {
 public:
  using Bytes = std::shared_ptr<const std::string>;
  /// Makes something of a file, on another thread; none when it is broken.
  template <class Result>
  using Reader = std::function<std::shared_ptr<Result>(const Bytes&)>;
  enum class Keep {
    cached,  ///< downloaded once for each version of the content
    later,   ///< the same, but the download waits until no other is running
    fresh    ///< downloaded whenever it is asked for
  };
  struct Addresses {
    std::string storage;
    std::string language;  ///< where the folder "locale" lies; empty: below the storage, as all others
  };

  ContentStore(Engine& engine, Addresses addresses);
  /// Until a server is known, there is only what was shipped and downloaded.
  void setAddresses(Addresses addresses) { addresses_ = std::move(addresses); }

  /// Calls back later with what the reader made of the file, or with none when it can't be had.
  template <class Result>
  void load(Scope& scope, const std::string& path, Keep keep, Reader<Result> reader,
            std::function<void(const std::shared_ptr<Result>&)> done) {
    start(scope, std::make_shared<Load>(
                     Load{path, keep,
                          [reader = std::move(reader)](const Bytes& bytes) -> std::shared_ptr<void> {
                            return std::const_pointer_cast<std::remove_const_t<Result>>(reader(bytes));
                          },
                          [done = std::move(done)](const std::shared_ptr<void>& result) {
                            done(std::static_pointer_cast<Result>(result));
                          }}));
  }
  /// The file itself, whatever it is.
  static Reader<const std::string> whole();
  /// One that was fine at first sight turned out to be damaged: the next load gets it from the server.
  static void forget(const std::string& path);

  /// Asks which version of the content the server has; empty when it doesn't say. The list of that
  /// version's digests is fetched next, and downloads wait for it before they count.
  void askVersion(Scope& scope, std::function<void(const std::string& version)> done);

  /// For those who change the content while the game runs: compares all that is on this device with what the
  /// server has now, and deletes the copies of files that have changed there.
  using Paths = std::set<std::string, std::less<>>;
  void dropOutdated(Scope& scope, std::function<void(const Paths& outdated)> done);

  /// How far the downloads have come, for the line that tells the player.
  struct Progress {
    size_t ended = 0;       ///< files since the program was started
    size_t running = 0;     ///< files on their way, or waiting for their turn
    double parts = 0;       ///< what has arrived of those, each counted as 1
    size_t received = 0;    ///< bytes of all
    bool textures = false;  ///< whether some of those on their way are
  };
  Progress progress() const;
  /// How many files are being read, downloaded or decoded.
  size_t loading() const { return size_t(loads_.use_count() - 1); }

 private:
  struct Load {
    std::string path;
    Keep keep;
    Reader<void> reader;
    std::function<void(const std::shared_ptr<void>&)> done;
    int attempts = 0;
    std::shared_ptr<void> counted;
  };
  using LoadPtr = std::shared_ptr<Load>;
  struct Download {
    std::string path;
    size_t received = 0, total = 0;
    CallbackPtr<const HttpReply&> answer;
    Scope transfer;
  };

  void start(Scope& scope, const LoadPtr& load);
  void download(Scope& scope, const LoadPtr& load);
  void watchSpeed(Scope& scope, const std::shared_ptr<Download>& download);
  void received(Scope& scope, const LoadPtr& load, const HttpReply& reply);
  void verify(Scope& scope, const LoadPtr& load, const Bytes& bytes);
  void failed(Scope& scope, const LoadPtr& load, const std::string& why, int status = 0);
  void fetchDigests();
  std::string digestOf(const std::string& path) const;  ///< empty when none is known
  std::string addressOf(const std::string& path) const;

  Engine& engine_;
  Addresses addresses_;
  std::string version_;
  std::shared_ptr<void> loads_ = std::make_shared<int>();  // every load shares it
  Paths outdated_;                                         // of what was shipped
  std::vector<std::weak_ptr<Download>> downloads_;
  size_t ended_ = 0, receivedBefore_ = 0;                    // of downloads that have ended
  std::map<std::string, std::string, std::less<>> digests_;  // by path
  Signal<> digestsArrived_;
  Scope fetchingDigests_;
  bool digestsPending_ = false;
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
