#pragma once

#include <functional>
#include <string>

#include "base/scope.h"

namespace quennary {

class ContentStore;

/// Gets the faces that texts are set in: those of the game's own look, which the program brings, and for
/// Chinese, Korean and Japanese one with thousands of characters. Without them texts are shown in the face
/// that is built in.
class FontLoader {
 public:
  explicit FontLoader(ContentStore& content) : content_(content) {}

  /// `done` hears false when a face that the language needs can't be had.
  void registerFonts(Scope& scope, const std::string& language, std::function<void(bool good)> done);

 private:
  ContentStore& content_;
};

}  // namespace quennary
