#pragma once

#include <map>
#include <string>

namespace quennary::server {

/// The gzip form of the files that gain by it. Each is compressed once, and again when it has changed.
class CompressedFiles {
 public:
  /// Null for a file that is better sent as it is. `state` is another whenever the file is.
  const std::string* find(const std::string& file, const std::string& state);

 private:
  struct Entry {
    std::string state, bytes;
  };
  std::map<std::string, Entry> entries_;
};

}  // namespace quennary::server
