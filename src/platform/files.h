#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "base/value.h"

namespace quennary {

/// One folder of the program and all below it. Names are relative, with "/" between folders; a name that is
/// absolute, climbs out with "..", or holds backslashes or control characters is refused with a log line.
/// What it makes is readable by this user only. Usable from workers too.
class Folder {
 public:
  /// Durable files are on the disk when write() returns. Replaceable ones are not synced and may be damaged
  /// after a power cut, so their reader checks them like a fresh download.
  enum class Durability { durable, replaceable };

  explicit Folder(std::string path, Durability durability = Durability::durable);

  std::optional<std::string> read(std::string_view name, size_t mostBytes = 256 << 20) const;
  /// Atomic: writes a temporary file and renames it, so that a crash leaves the old file.
  bool write(std::string_view name, std::string_view bytes) const;
  bool has(std::string_view name) const;
  bool remove(std::string_view name) const;
  bool rename(std::string_view from, std::string_view to) const;  ///< over an older file of that name
  /// Deletes everything in the folder.
  void clear() const;
  uint64_t freeBytes() const;  ///< on its volume
  const std::string& path() const { return path_; }

 private:
  std::optional<std::string> resolve(std::string_view name) const;
  std::string path_;
  Durability durability_;
};

/// Settings, logins. In the browser the page's storage, which holds a few million bytes in all.
Folder& savedFiles();
/// Downloads, which the system may throw away.
Folder& cachedFiles();
/// What was shipped with the program.
Folder& shippedFiles();
/// For tests and for several players on one machine: everything under this folder instead.
void keepFilesUnder(const std::string& path);

/// A stored value that survives a crash at any moment: when the newest copy can't be read, the one before is
/// taken, with a log line.
Value loadStore(std::string_view name);
bool saveStore(std::string_view name, const Value& value);

/// Whether an untrusted name can be part of a path: not empty, no separators at the ends, no "..".
bool safeName(std::string_view name);

}  // namespace quennary
