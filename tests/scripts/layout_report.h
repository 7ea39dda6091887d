#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>

namespace quennary {

/// Gathers what the console's `layout-faults` found while windows were opened one after the other in all
/// languages, and puts together what is one thing to mend: a row of a list counts once, and so does a label
/// that is too small in nine languages.
class LayoutReport {
 public:
  LayoutReport();

  void add(std::string_view language, std::string_view sample, std::string_view faults);
  bool empty() const { return faults_.empty(); }
  /// A line for each fault, sorted by the file that has to change: the recipe, or the code of the feature.
  std::string lines() const;

 private:
  struct Fault {
    double amount = -1;
    std::string text, what, sample;  // where it is worst
    std::set<std::string, std::less<>> languages;
  };
  struct Place {
    std::string file, path, kind;
    auto operator<=>(const Place&) const = default;
  };
  Place placeOf(std::string_view path, std::string_view kind, std::string_view sample) const;

  std::map<std::string, std::string, std::less<>> recipes_, features_;  // by model, by folder
  std::map<Place, Fault> faults_;
};

}  // namespace quennary
