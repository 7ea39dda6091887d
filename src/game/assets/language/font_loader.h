#pragma once

#include <functional>
#include <map>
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

  /// `done` hears false when a face that the language needs is late, and true all the same when it has come.
  void registerFonts(Scope& scope, const std::string& language, std::function<void(bool good)> done);

 private:
  void load(const std::string& language, std::function<void()> done, std::function<void()> late);
  void fetchFaceFor(char32_t letter);

  ContentStore& content_;
  /// Languages whose faces have been asked for, and whether that is over.
  std::map<std::string, bool> asked_;
  Scope fetching_, scope_;
};

}  // namespace quennary
