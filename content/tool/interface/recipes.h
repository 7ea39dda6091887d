#pragma once

#include <functional>
#include <string>
#include <vector>

#include "content/tool/interface/element.h"
#include "content/tool/interface/texts.h"
#include "content/tool/job.h"

namespace quennary {

/// Everything that decides how the interface looks, read and ready to draw with: one set for each job.
struct InterfaceRecipes {
  explicit InterfaceRecipes(const Plan& plan, const std::string& accent = {});
  InterfaceRecipes(const InterfaceRecipes&) = delete;

  Icons icons;
  Style style;
  Type type;
  Texts texts;
  ElementReader reader;

  /// Reads recipes and puts in the shared parts that they use.
  std::vector<Statement> expand(const Plan& plan, const std::vector<std::string>& recipes) const;
  /// Hands over each window of a folder with its name, laid out but not drawn. It is valid during the call
  /// only.
  void forEachWindow(const Plan& plan, const std::string& folder, bool samples,
                     const std::function<void(const std::string&, Element)>& use) const;
};

/// A line and those below it with the name of an icon in the place of *.
Statement withIcon(Statement line, const std::string& icon);

/// The statements of all icons and style sheets.
std::vector<Statement> readSharedDefinitions(const Plan& plan);

/// Draws the picture that a line and those below it describe.
Picture drawPicture(const Statement& line, const InterfaceRecipes& recipes, float density);

}  // namespace quennary
