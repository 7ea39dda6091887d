#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

namespace quennary::server {

/// The smaller forms of the files that gain by it. What lies beside a file, as FILE.br and FILE.gz, was
/// packed with more patience; all else is compressed here, once, and again when it has changed.
class CompressedFiles {
 public:
  struct Form {
    const char* coding = nullptr;  ///< as HTTP names it
    const std::string* bytes = nullptr;
  };
  /// The smallest one whose coding the client takes; none for a file that is better sent as it is. `state` is
  /// another whenever the file is.
  std::optional<Form> find(const std::string& file, const std::string& state,
                           const std::function<bool(const char* coding)>& takes);

 private:
  struct Entry {
    std::string state, bytes;
  };
  std::map<std::string, Entry> entries_;
};

}  // namespace quennary::server
