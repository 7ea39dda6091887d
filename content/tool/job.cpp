#include "content/tool/job.h"

#include <algorithm>

#include "content/tool/cache.h"

namespace quennary {

std::string Plan::read(std::string_view recipe) const { return readFile(folder_ / recipe); }

std::vector<std::string> Plan::list(std::string_view folder, std::string_view ending) const {
  std::vector<std::string> paths;
  const std::filesystem::path start = folder_ / folder;
  if (!std::filesystem::is_directory(start)) return paths;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(start))
    if (entry.is_regular_file() && entry.path().extension() == ending)
      paths.push_back(entry.path().lexically_relative(folder_).generic_string());
  std::sort(paths.begin(), paths.end());
  return paths;
}

}  // namespace quennary
