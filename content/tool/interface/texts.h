#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "content/tool/interface/element.h"
#include "content/tool/job.h"

namespace quennary {

/// All texts of the game: below content/texts a folder for each language, in it a file for each feature, and
/// there a line "key = text" for each text.
class Texts {
 public:
  explicit Texts(const Plan& plan);

  using Language = std::map<std::string, std::string, std::less<>>;
  const std::map<std::string, Language>& languages() const { return languages_; }
  /// The text in a language, else in English, else the key itself, as the game does it.
  std::string text(std::string_view language, std::string_view key) const;
  /// For the layout. A key that has no text yet is as long as it looks.
  Wording wording(std::string_view key) const;

 private:
  std::map<std::string, Language> languages_;
};

/// Reads "key = text" lines; \n in a text is a new line, \s a blank that would be lost at the
/// end of the line. Throws when a key comes twice.
Texts::Language readTexts(std::string_view file, const std::string& name);

/// The files of a language, and all that they hold as one text.
std::vector<std::string> textRecipes(const Plan& plan, std::string_view language);
std::string readTextRecipes(const Plan& plan, std::string_view language);

void planTexts(Plan& plan);

}  // namespace quennary
