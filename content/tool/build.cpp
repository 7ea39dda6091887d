#include "content/tool/build.h"

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <map>
#include <mutex>
#include <set>

#include "base/json.h"
#include "base/log.h"
#include "base/md5.h"
#include "content/tool/cache.h"
#include "content/tool/texture_list.h"
#include "content/tool/thread_pool.h"

namespace quennary {
namespace fs = std::filesystem;
namespace {

constexpr const char* kTextureList = "texture list";

/// What lies in the content store and from where: by job, its key and its files.
class Index {
 public:
  struct Entry {
    std::string key;
    std::map<std::string, std::string> files;  ///< digests by path
    /// Its parts of tables, which may be written without running the job.
    std::vector<std::pair<std::string, std::string>> parts;
  };

  explicit Index(const fs::path& store) : store_(store) {
    std::error_code missing;
    if (!fs::exists(file(), missing)) return;
    if (const auto saved = parseJson(readFile(file())))
      for (const auto& [job, value] : saved->entries()) {
        outdated = outdated || !value["parts"].isList();
        if (outdated) continue;
        Entry& entry = entries[std::string(job.view())];
        entry.key = value["key"].text();
        for (const auto& [path, digest] : value["files"].entries())
          entry.files.emplace(path.view(), digest.text());
        for (const Value& part : value["parts"].items())
          entry.parts.emplace_back(part.at(0).text(), part.at(1).text());
      }
  }

  bool current(const std::string& job, const std::string& key) const {
    const auto found = entries.find(job);
    if (found == entries.end() || found->second.key != key) return false;
    for (const auto& [path, digest] : found->second.files)
      if (!fs::exists(store_ / path)) return false;
    return true;
  }

  void give(const Entry& entry) {
    for (const auto& [path, digest] : entry.files) left.push_back(path);
  }

  /// Removes what no job makes any more, and remembers the rest.
  void save() const {
    std::map<std::string, std::string> wanted;
    Value all = Value::object();
    for (const auto& [job, entry] : entries) {
      Value files = Value::object();
      for (const auto& [path, digest] : entry.files) files.add(path, digest);
      wanted.insert(entry.files.begin(), entry.files.end());
      Value parts = Value::list();
      for (const auto& [table, text] : entry.parts) parts.push(Value::list({table, text}));
      all.set(job,
              Value::object({{"key", entry.key}, {"files", std::move(files)}, {"parts", std::move(parts)}}));
    }
    for (const std::string& path : left)
      if (!wanted.count(path)) fs::remove(store_ / path);
    writeFile(file(), writeJson(all));
    // Clients ask whether anything is new since their last download, and running ones what it is.
    std::string list;
    for (const auto& [path, digest] : wanted) list += fmt::format("{} {}\n", digest, path);
    writeFile(store_ / kList, list);
    writeFile(store_ / "version", md5(list));
  }
  bool complete() const { return fs::exists(store_ / kList); }
  /// All files, in order.
  std::vector<std::string> paths() const {
    std::set<std::string> all;
    for (const auto& [job, entry] : entries)
      for (const auto& [path, digest] : entry.files) all.insert(path);
    return {all.begin(), all.end()};
  }

  std::map<std::string, Entry, std::less<>> entries;
  std::vector<std::string> left;  ///< paths that some job had and gave up
  bool outdated = false;          ///< an older tool made the store: nothing is known of what lies there

 private:
  static constexpr const char* kList = "files.txt";
  fs::path file() const { return store_ / ".index.json"; }
  fs::path store_;
};

class Build {
 public:
  Build(const Plan& plan, const BuildOptions& options)
      : plan_(plan), options_(options), cache_(options.cache), index_(options.store) {}

  BuildResult run() {
    std::vector<const Job*> waiting;
    std::set<std::string> names;
    for (const Job& job : plan_.jobs) {
      if (!names.insert(job.name).second) throw std::runtime_error("two jobs are called " + job.name);
      keys_.push_back(Cache::key(plan_, job));
      if (!selected(job)) continue;
      if (!options_.again && index_.current(job.name, keys_.back()))
        ++result_.reused;
      else
        waiting.push_back(&job);
    }
    // Where several checkouts build at once, each begins elsewhere and later finds in the cache what the
    // others have made meanwhile.
    if (!waiting.empty())
      std::ranges::rotate(waiting, waiting.begin() + std::ptrdiff_t(size_t(::getpid()) % waiting.size()));
    // What needs much memory takes long: begun last, it would leave the other threads without work.
    std::ranges::stable_sort(waiting, std::greater(), &Job::megabytes);
    int all = 0, done = 0;
    for (const Job* job : waiting) all += job->megabytes;
    ThreadPool::shared().each(int(waiting.size()), [&](int i) {
      const Job& job = *waiting[size_t(i)];
      finish(job);
      const std::lock_guard lock(mutex_);
      // tools/quietly shows the share that is done. Counted by jobs it would lag far behind, for the small
      // ones come last.
      done += job.megabytes;
      fmt::print("[{}/{}] {}\n", done, all, job.name);
      std::fflush(stdout);
    });
    for (const Plan::Table& table : plan_.tables) {
      names.insert(table.name);
      write(table.name, table.path, table.join(partsOf(table)));
    }
    names.insert(kTextureList);
    for (auto entry = index_.entries.begin(); entry != index_.entries.end();) {
      if (names.count(entry->first)) {
        ++entry;
        continue;
      }
      index_.give(entry->second);
      entry = index_.entries.erase(entry);
      changed_ = true;
    }
    write(kTextureList, "web/textures.xml", textureList(options_.store, index_.paths()));
    if (changed_ || !index_.complete()) index_.save();
    if (result_.made) cache_.prune();
    return result_;
  }

 private:
  bool selected(const Job& job) const {
    return index_.outdated || job.name.find(options_.only) != std::string::npos;
  }

  void finish(const Job& job) {
    const std::string& key = keys_[size_t(&job - plan_.jobs.data())];
    try {
      std::optional<Results> results;
      if (!options_.again) results = cache_.load(key);
      const bool cached = results.has_value();
      if (!cached) {
        results = make(job);
        cache_.store(key, *results);
      }
      place(job.name, key, *results);
      const std::lock_guard lock(mutex_);
      ++(cached ? result_.reused : result_.made);
    } catch (const std::exception& failure) {
      logError("content", "{}: {}", job.name, failure.what());
      const std::lock_guard lock(mutex_);
      ++result_.failed;
    }
  }

  struct Memory {
    std::atomic<int>& used;
    int megabytes;
    ~Memory() {
      used -= megabytes;
      ThreadPool::shared().changed();
    }
  };

  /// Runs the job as soon as there is memory for it; a job larger than all memory runs alone.
  Results make(const Job& job) {
    ThreadPool::shared().until([&] {
      const bool fits = used_ == 0 || used_ + job.megabytes <= options_.megabytes;
      if (fits) used_ += job.megabytes;
      return fits;
    });
    const Memory memory{used_, job.megabytes};
    const auto start = std::chrono::steady_clock::now();
    Results results;
    job.make(results);
    size_t bytes = 0;
    for (const Results::File& file : results.files) bytes += file.bytes.size();
    const std::chrono::duration<double> took = std::chrono::steady_clock::now() - start;
    logInfo("content", "{} ({} KB, {:.1f} s)", job.name, (bytes + 1023) / 1024, took.count());
    return results;
  }

  void place(const std::string& name, const std::string& key, const Results& results) {
    Index::Entry entry{key, {}, results.parts};
    for (const Results::File& file : results.files) {
      writeFile(options_.store / file.path, file.bytes);
      const std::string& digest = entry.files[file.path] = md5(file.bytes);
      for (const std::string& path : file.also) {
        const fs::path second = options_.store / path;
        fs::create_directories(second.parent_path());
        fs::remove(second);
        fs::create_hard_link(options_.store / file.path, second);
        entry.files[path] = digest;
      }
    }
    const std::lock_guard lock(mutex_);
    changed_ = true;
    Index::Entry& before = index_.entries[name];
    index_.give(before);
    before = std::move(entry);
  }

  /// A table tells of what lies in the store: after a failure, and of jobs that --only left out, that is the
  /// earlier result.
  std::vector<std::string> partsOf(const Plan::Table& table) const {
    std::vector<std::string> parts;
    for (const Job& job : plan_.jobs)
      if (const auto entry = index_.entries.find(job.name); entry != index_.entries.end())
        for (const auto& [name, text] : entry->second.parts)
          if (name == table.name) parts.push_back(text);
    return parts;
  }

  /// A file that tells of others.
  void write(const std::string& name, const std::string& path, std::string text) {
    const std::string key = md5(text);
    if (!options_.again && index_.current(name, key)) return;
    Results results;
    results.file(path, std::move(text));
    place(name, key, results);
  }

  const Plan& plan_;
  const BuildOptions& options_;
  Cache cache_;
  Index index_;
  std::vector<std::string> keys_;
  std::atomic<int> used_ = 0;
  std::mutex mutex_;
  BuildResult result_;
  bool changed_ = false;
};

}  // namespace

BuildResult build(const Plan& plan, const BuildOptions& options) { return Build(plan, options).run(); }

}  // namespace quennary
