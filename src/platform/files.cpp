/*
 * Reads and writes named files in three folders: saved, cached and shipped. resolve() puts a name
 * through safeName() before it becomes a path, so names such as ../x are refused. A write fills a
 * file beside the target and renames it, so readers find the old content or the new and not a
 * mixture. For durable folders the data is forced to disk before the rename, and fileNeeded() and
 * fileChanged() tell the platform about reads and changes.
 */
#include "platform/files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <vector>

#include "base/log.h"
#include "platform/storage.h"

namespace quennary {
namespace {

namespace fs = std::filesystem;
constexpr std::string_view kUnfinished = ".part~";

class File {
 public:
  File(const std::string& path, int flags) : number_(::open(path.c_str(), flags | O_CLOEXEC, 0600)) {}
  ~File() {
    if (number_ >= 0) ::close(number_);
  }
  File(const File&) = delete;
  File& operator=(const File&) = delete;

  explicit operator bool() const { return number_ >= 0; }
  int number() const { return number_; }

  bool write(std::string_view bytes) const {
    while (!bytes.empty()) {
      const ssize_t count = ::write(number_, bytes.data(), bytes.size());
      if (count < 0 && errno == EINTR) continue;
      if (count <= 0) return false;
      bytes.remove_prefix(size_t(count));
    }
    return true;
  }

 private:
  int number_;
};

/// Creates a folder and those above it, closed to other users.
bool makeFolder(const std::string& path) {
  if (::mkdir(path.c_str(), 0700) == 0 || errno == EEXIST) return true;
  const size_t slash = path.rfind('/');
  // Missing parents are made first, then the folder is tried again: for /a/b/c with just /a there,
  // b is made and then c. A folder made meanwhile by another program counts as success.
  return errno == ENOENT && slash != std::string::npos && slash > 0 && makeFolder(path.substr(0, slash)) &&
         (::mkdir(path.c_str(), 0700) == 0 || errno == EEXIST);
}

/// Writes beside the file and renames over it. The unfinished file has one fixed name, so that a crash leaves
/// at most one behind; a lock on it keeps two programs from writing into it at once.
bool replaceFile(const std::string& path, std::string_view bytes, bool sure) {
  const std::string beside = path + std::string(kUnfinished);
  for (;;) {
    // Opened without O_TRUNC, since another program may hold the lock and be writing; the file is
    // emptied further down, under the lock.
    const File file(beside, O_WRONLY | O_CREAT);
    if (!file) return false;
    ::flock(file.number(), LOCK_EX);
    struct stat locked, named;
    if (::fstat(file.number(), &locked) != 0) return false;
    // During the wait for the lock, its holder may have renamed the file over the target. The
    // descriptor then refers to the finished file, and emptying it would destroy that, so the name
    // must still lead to the same inode or the loop starts over.
    if (::stat(beside.c_str(), &named) != 0 || named.st_ino != locked.st_ino) continue;  // just renamed away
    // The sync comes before the rename, or a power cut could leave the final name on incomplete
    // data.
    if (::ftruncate(file.number(), 0) != 0 || !file.write(bytes) || (sure && ::fsync(file.number()) != 0) ||
        ::rename(beside.c_str(), path.c_str()) != 0) {
      // unlink() may change errno, which Folder::write() puts in the log.
      const int problem = errno;
      ::unlink(beside.c_str());
      errno = problem;
      return false;
    }
    return true;
  }
}

struct Folders {
  // Must stay first, since the folders below are built from it.
  Places places = filePlaces();
  Folder saved{places.saved};
  Folder cached{places.cached, Folder::Durability::replaceable};
  Folder shipped{places.shipped};
};

Folders& folders() {
  static Folders all;
  return all;
}

}  // namespace

bool safeName(std::string_view name) {
  if (name.empty() || name.size() > 1000) return false;
  // The cast lets bytes from 128 up pass, as in UTF-8; as a signed char they would be negative and
  // count as control characters.
  for (const char letter : name)
    if (uint8_t(letter) < 32 || letter == 127 || letter == '\\') return false;
  // The end itself is included so that a trailing slash yields an empty part: a/ is refused like
  // /a and a//b.
  for (size_t start = 0; start <= name.size();) {
    const size_t end = std::min(name.find('/', start), name.size());
    const std::string_view part = name.substr(start, end - start);
    if (part.empty() || part == "." || part == ".." || part.ends_with(kUnfinished)) return false;
    start = end + 1;
  }
  return true;
}

Folder::Folder(std::string path, Durability durability) : path_(std::move(path)), durability_(durability) {
  while (path_.size() > 1 && path_.back() == '/') path_.pop_back();
}

std::optional<std::string> Folder::resolve(std::string_view name) const {
  if (safeName(name)) return path_ + '/' + std::string(name);
  logWarning("files", "refused the name '{}'", name);
  return std::nullopt;
}

std::optional<std::string> Folder::read(std::string_view name, size_t mostBytes) const {
  const auto path = resolve(name);
  if (!path) return std::nullopt;
  if (durability_ == Durability::durable) fileNeeded(*path);
  const File file(*path, O_RDONLY);
  struct stat facts;
  // The facts come from the opened file and not from its path, which could lead elsewhere by now.
  // Folders and devices are refused.
  if (!file || ::fstat(file.number(), &facts) != 0 || !S_ISREG(facts.st_mode)) return std::nullopt;
  if (uint64_t(facts.st_size) > mostBytes) {
    logWarning("files", "{} is too long to be read: {} bytes", name, facts.st_size);
    return std::nullopt;
  }
  std::string bytes(size_t(facts.st_size), '\0');
  size_t filled = 0;
  while (filled < bytes.size()) {
    const ssize_t count = ::read(file.number(), bytes.data() + filled, bytes.size() - filled);
    if (count < 0 && errno == EINTR) continue;
    // An error, or a file that shrank meanwhile, gives nothing rather than a part.
    if (count <= 0) return std::nullopt;
    filled += size_t(count);
  }
  return bytes;
}

bool Folder::write(std::string_view name, std::string_view bytes) const {
  const auto path = resolve(name);
  if (!path) return false;
  const bool durable = durability_ == Durability::durable;
  if (!makeFolder(path->substr(0, path->rfind('/'))) || !replaceFile(*path, bytes, durable)) {
    logWarning("files", "cannot write {}: {}", name, std::strerror(errno));
    return false;
  }
  return !durable || fileChanged(*path);
}

bool Folder::has(std::string_view name) const {
  const auto path = resolve(name);
  return path && ::access(path->c_str(), F_OK) == 0;
}

bool Folder::remove(std::string_view name) const {
  const auto path = resolve(name);
  if (!path || ::unlink(path->c_str()) != 0) return false;
  return durability_ != Durability::durable || fileChanged(*path);
}

bool Folder::rename(std::string_view from, std::string_view to) const {
  const auto before = resolve(from), after = resolve(to);
  if (!before || !after || std::rename(before->c_str(), after->c_str()) != 0) return false;
  return durability_ != Durability::durable || (fileChanged(*after) && fileChanged(*before));
}

void Folder::clear() const {
  std::error_code problem;
  std::vector<std::string> files;
  // Files are listed before the deletion, since fileChanged() is told of them afterwards, when
  // they can no longer be found.
  for (fs::recursive_directory_iterator entry(path_, problem), end; !problem && entry != end;
       entry.increment(problem))
    if (durability_ == Durability::durable && entry->is_regular_file(problem)) files.push_back(entry->path());
  for (fs::directory_iterator entry(path_, problem), end; !problem && entry != end;
       entry.increment(problem)) {
    // A separate error, so that one entry that cannot be deleted does not end the loop.
    std::error_code refused;
    fs::remove_all(entry->path(), refused);
    if (refused) logWarning("files", "cannot delete {}: {}", entry->path().string(), refused.message());
  }
  for (const std::string& file : files) fileChanged(file);
}

uint64_t Folder::freeBytes() const {
  std::error_code problem;
  // The folder may not exist yet, so the nearest existing one above it is measured.
  fs::path place = path_;
  while (place.has_relative_path() && !fs::exists(place, problem)) place = place.parent_path();
  const fs::space_info space = fs::space(place, problem);
  return problem ? 0 : space.available;
}

Folder& savedFiles() { return folders().saved; }
Folder& cachedFiles() { return folders().cached; }
Folder& shippedFiles() { return folders().shipped; }

void keepFilesUnder(const std::string& path) {
  // Assigned in place, so references from savedFiles() and cachedFiles() stay valid and see the
  // new paths. Shipped files stay where they are.
  folders().saved = Folder(path + "/saved");
  folders().cached = Folder(path + "/cached", Folder::Durability::replaceable);
}

}  // namespace quennary
