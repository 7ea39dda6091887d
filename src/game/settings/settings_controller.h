#pragma once

#include <string>
#include <string_view>

#include "base/scope.h"
#include "base/value.h"

namespace quennary {

class Engine;

/// What the player has chosen: sounds, language, and what he wants to be told of. It comes with the player's
/// information, acts at once, and goes back to the server a second after the last change.
class SettingsController {
 public:
  explicit SettingsController(Engine& engine);

  /// Both as the server keeps them: "key=true;key=false;", and a number for each notice.
  void setData(std::string_view text, const Value& notifications);
  /// Whether it is on; for the language, whether there is one.
  bool getData(std::string_view key) const;
  /// The player's choice: a flag, or the code of a language.
  void saveValue(std::string_view key, const Value& value);

  /// A choice of sound made before this player's own was known. It wins.
  void chooseSound(bool on);

 private:
  void apply(std::string_view key);
  void changeLanguage(const std::string& code);
  void save();
  std::string text() const;

  Engine& engine_;
  Value options_, notifications_;
  Value sound_;  // chosen on the loading screen; none until then
  Scope saving_, scope_;
};

}  // namespace quennary
