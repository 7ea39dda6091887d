#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "content/tool/job.h"

namespace quennary {

/// The results of jobs by the digest of everything that decides them. Entries appear whole or not at all, so
/// several runs may use one cache at the same time; those unused for a month go.
class Cache {
 public:
  explicit Cache(std::filesystem::path folder) : folder_(std::move(folder)) {}

  static std::string key(const Plan& plan, const Job& job);
  bool has(const std::string& key) const;
  void store(const std::string& key, const Results& results) const;
  /// Nothing when the entry is missing or damaged.
  std::optional<Results> load(const std::string& key) const;
  void prune() const;

 private:
  std::filesystem::path entry(const std::string& key) const { return folder_ / key.substr(0, 2) / key; }
  std::filesystem::path folder_;
};

std::string readFile(const std::filesystem::path& path);  ///< throws when it can't be read
/// Writes beside the place first, so that readers never see half a file; makes the folders.
void writeFile(const std::filesystem::path& path, std::string_view bytes);

}  // namespace quennary
