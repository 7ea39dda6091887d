#include "tests/scripts/layout_report.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <vector>

namespace quennary {
namespace {

namespace fs = std::filesystem;

std::vector<std::string> columns(const std::string& line) {
  std::vector<std::string> all;
  std::istringstream stream(line);
  for (std::string column; std::getline(stream, column, '\t');) all.push_back(column);
  return all;
}

}  // namespace

LayoutReport::LayoutReport() {
  constexpr std::string_view kWindow = "window ";
  for (const auto& file : fs::recursive_directory_iterator("content/interface")) {
    if (file.path().extension() != ".txt") continue;
    std::ifstream recipe(file.path());
    for (std::string line; std::getline(recipe, line);)
      if (line.starts_with(kWindow)) {
        const size_t end = line.find(' ', kWindow.size());
        recipes_[line.substr(kWindow.size(), end - kWindow.size())] = file.path();
      }
  }
  for (const auto& folder : fs::recursive_directory_iterator("src/game")) {
    if (!folder.is_directory()) continue;
    std::string& feature = features_[folder.path().filename()];
    const std::string path = folder.path();
    if (feature.empty() || path.size() < feature.size()) feature = path;
  }
}

LayoutReport::Place LayoutReport::placeOf(std::string_view path, std::string_view kind,
                                          std::string_view sample) const {
  // The innermost model counts: a row has a recipe of its own.
  for (size_t end = path.size(); end != path.npos && end > 0; end = path.rfind('/', end - 1)) {
    const size_t before = path.rfind('/', end - 1);
    const size_t begin = before == path.npos ? 0 : before + 1;
    if (const auto recipe = recipes_.find(path.substr(begin, end - begin)); recipe != recipes_.end())
      return {recipe->second, std::string(path.substr(begin)), std::string(kind)};
    if (begin == 0) break;
  }
  auto feature = features_.find(sample.substr(0, sample.find('.')));
  if (feature == features_.end()) feature = features_.find(path.substr(0, path.find('/')));
  return {feature == features_.end() ? "src/game" : feature->second, std::string(path), std::string(kind)};
}

void LayoutReport::add(std::string_view language, std::string_view sample, std::string_view faults) {
  std::istringstream stream{std::string(faults)};
  for (std::string line; std::getline(stream, line);) {
    const std::vector<std::string> fault = columns(line);
    if (fault.size() != 6 || fault[0] != "layout") continue;
    Fault& known = faults_[placeOf(fault[3], fault[1], sample)];
    known.languages.emplace(language);
    if (const double amount = std::atof(fault[2].c_str()); amount > known.amount)
      known = {amount, fault[4], fault[5], fmt::format("{} {}", language, sample),
               std::move(known.languages)};
  }
}

std::string LayoutReport::lines() const {
  std::string all;
  for (const auto& [place, fault] : faults_)
    all += fmt::format("{}: {} {} [{}] \"{}\" {} ({})\n", place.file, place.kind, place.path,
                       fmt::join(fault.languages, " "), fault.text, fault.what, fault.sample);
  return all;
}

}  // namespace quennary
