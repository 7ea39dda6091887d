#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "content/tool/interface/recipes.h"

namespace quennary {

/// Tells which of the shared looks, icons and texts some recipes use, so that a change to one of them redraws
/// only what shows it. It goes by names alone and errs on the safe side: every word that is the name of a
/// look or an icon counts as a use of it and of all its states.
class InterfaceInputs {
 public:
  explicit InterfaceInputs(const Plan& plan);

  /// All that decides how these recipes come out, as a text for Job::settings.
  std::string of(const std::vector<std::string>& recipes) const;
  std::string usedBy(const std::vector<Statement>& statements) const;

 private:
  struct Found {
    std::string text;
    std::set<std::string> names;
  };
  void addUses(const Statement& statement, Found& found) const;
  void addNamed(const std::string& word, Found& found) const;

  const Plan& plan_;
  const InterfaceRecipes recipes_;
  std::map<std::string, std::vector<Statement>> named_;  ///< looks and icons, by their name up to a dot
  std::string common_;                                   ///< colours, materials and text styles
};

}  // namespace quennary
