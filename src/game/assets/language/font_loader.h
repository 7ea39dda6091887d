#pragma once

#include <functional>
#include <set>
#include <string>

#include "base/scope.h"

namespace quennary {

class ContentStore;

/// Gets the faces that texts are set in: those of the game's own look, which the program brings, and for
/// Chinese, Korean and Japanese one with thousands of characters. Without them texts are shown in the face
/// that is built in. Players of other languages get such a face when one of its letters first appears.
class FontLoader {
 public:
  explicit FontLoader(ContentStore& content);

  /// `done` hears false when a face that the language needs can't be had.
  void registerFonts(Scope& scope, const std::string& language, std::function<void(bool good)> done);

 private:
  void fetchFaceFor(char32_t letter);

  ContentStore& content_;
  std::set<std::string> asked_;  ///< languages whose faces are there, on their way, or not to be had
  std::set<std::string> pending_;
  Scope fetching_, scope_;
};

}  // namespace quennary
