#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/signal.h"
#include "base/value.h"

namespace quennary {

class ContentStore;
class LocalCache;

/// The words of the game in the player's language. Every text on screen is a key that is looked up here, most
/// often by the short forms of Global: `Global::_ln("hangar.title")`.
class Localization {
 public:
  Localization(ContentStore& content, LocalCache& cache);

  /// The language that the player has chosen, else that of the system; English when we don't speak it.
  std::string getCurrentLanguage() const;
  /// Remembers the player's choice. It counts from the next start on.
  void storeLanguage(const std::string& code);
  /// The codes of all languages, separated by blanks. Until it is told, those that are built in count.
  void setLanguages(std::string_view codes);
  const std::vector<std::string>& languages() const { return languages_; }
  /// What those who speak it call a language; its code, if we don't know.
  static std::string nameOf(std::string_view code);

  /// Gets the words of a language, by default of the current one. While they are late, the old ones stay, and
  /// where there are none, it is English. `done` hears false when there is no change yet, and true all the
  /// same when the words have come.
  void load(Scope& scope, const std::string& code, std::function<void(bool good)> done);
  void load(Scope& scope, std::function<void(bool good)> done) { load(scope, {}, std::move(done)); }
  const std::string& language() const { return language_; }  ///< loaded last or on its way

  /// Keys are in small letters. One that nobody has translated is its own text.
  std::string translate(std::string_view key) const;
  bool exists(std::string_view key) const;
  /// Fills in "<NAME>" for each entry of `values`; with `translated`, their values are keys themselves. With
  /// `bare`, the names stand in the text without brackets.
  std::string inject(std::string_view key, const Value& values, bool translated = false,
                     bool bare = false) const;

  /// Tells everything that shows a text to fetch it again.
  Signal<> updateText;

 private:
  using Words = std::unordered_map<std::string, std::string>;

  void fetch(const std::string& language, std::function<void(const std::shared_ptr<const Words>&)> done,
             std::function<void()> late);

  ContentStore& content_;
  LocalCache& cache_;
  std::vector<std::string> languages_;
  std::string language_;
  std::shared_ptr<const Words> words_;
  Scope fetching_;
};

/// Every occurrence of a pattern replaced.
std::string replaced(std::string text, std::string_view pattern, std::string_view by);

}  // namespace quennary
