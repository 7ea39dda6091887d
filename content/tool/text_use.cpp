#include "content/tool/text_use.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "base/words.h"
#include "content/tool/cache.h"
#include "content/tool/interface/texts.h"

namespace quennary {
namespace fs = std::filesystem;
namespace {

/// Whether the literal is only the beginning of a key.
bool isPart(std::string_view literal) {
  return literal.empty() || literal.ends_with('.') || literal.ends_with('_');
}

/// Whether the code before a literal ends with a call of _ln or its relatives, or shows a status of the
/// loading screen, which is a key as a whole.
bool isTextCall(std::string_view code, std::string_view literal) {
  if (code.ends_with("setStatus(")) return !literal.empty();
  if (!code.ends_with('(') || literal.find_first_of(" {") != literal.npos || isPart(literal)) return false;
  code.remove_suffix(1);
  const size_t name = code.find_last_of(" :(,!{\n");
  return code.substr(name == code.npos ? 0 : name + 1).starts_with("_ln");
}

/// Everything that may be a key or a part of one.
class Names {
 public:
  /// The words between quotes.
  void readCode(std::string_view code, char quote = '"') {
    for (size_t from = code.find(quote); from != code.npos; from = code.find(quote, from + 1)) {
      size_t to = from + 1;
      while (to < code.size() && code[to] != quote && code[to] != '\n') to += code[to] == '\\' ? 2 : 1;
      if (to >= code.size()) return;
      const std::string_view literal = code.substr(from + 1, to - from - 1);
      add(literal);
      if (isTextCall(code.substr(0, from), literal)) asked.insert(lowerCase(literal));
      from = to;
    }
  }
  void readRecipe(std::string_view recipe) {
    while (!recipe.empty()) {
      const size_t end = std::min(recipe.find_first_of(" \n"), recipe.size());
      std::string_view word = recipe.substr(0, end);
      recipe.remove_prefix(std::min(end + 1, recipe.size()));
      while (word.starts_with('@')) word.remove_prefix(1);
      if (!word.empty()) add(word);
    }
  }

  std::set<std::string> asked;  ///< whole keys

  /// Whether the key is a name, or names and frames put together.
  bool use(std::string_view key) const {
    if (whole_.count(key) || key.find_first_not_of("0123456789") == key.npos) return true;
    for (size_t dot = key.find('.'); dot != key.npos; dot = key.find('.', dot + 1))
      if (whole_.count(key.substr(0, dot)) && use(key.substr(dot + 1))) return true;
    return std::any_of(frames_.begin(), frames_.end(), [&](const auto& frame) {
      const auto& [before, after] = frame;
      if (key.size() <= before.size() + after.size() || !key.starts_with(before) || !key.ends_with(after))
        return false;
      return (before.size() > 2 && after.size() > 2) ||
             use(key.substr(before.size(), key.size() - before.size() - after.size()));
    });
  }

 private:
  void add(std::string_view literal) {
    std::string text = lowerCase(literal);
    whole_.insert(text);
    whole_.insert(text.substr(0, text.find(':')));  // "speed_boost:%"
    if (text.find(' ') != text.npos) {
      std::ranges::replace(text, ' ', '_');  // "Pirate scout" is npc_name.pirate_scout
      whole_.insert(text);
      return;
    }
    if (text.size() < 3) return;
    // "tip.{}.text", or in recipes "tip.${day}.text"
    if (const size_t gap = text.find_first_of("${"), end = text.rfind('}'); gap < end && end != text.npos) {
      if (text.size() > end + 1 - gap) frames_.emplace(text.substr(0, gap), text.substr(end + 1));
      return;
    }
    const auto joins = [](char letter) { return letter == '.' || letter == '_'; };
    if (joins(text.front())) frames_.emplace("", text);
    if (joins(text.back())) frames_.emplace(text, "");
  }

  std::set<std::string, std::less<>> whole_;
  std::set<std::pair<std::string, std::string>> frames_;  ///< what stands before and behind a part
};

void readFolder(Names& names, const fs::path& folder) {
  std::error_code missing;
  for (const auto& file : fs::recursive_directory_iterator(folder, missing))
    if (const auto ending = file.path().extension(); ending == ".cpp" || ending == ".h" || ending == ".json")
      names.readCode(readFile(file.path()));
}

}  // namespace

TextUse findTextUse(const Plan& plan) {
  Names names;
  for (const char* folder : {"src", "server"}) readFolder(names, plan.folder() / ".." / folder);
  // The page around the browser build, whose scripts quote otherwise.
  std::error_code missing;
  for (const auto& file : fs::directory_iterator(plan.folder() / "../web", missing))
    if (file.path().extension() == ".js") names.readCode(readFile(file.path()), '\'');
  for (const std::string& recipe : plan.list("interface", ".txt")) names.readRecipe(plan.read(recipe));
  const Texts::Language texts = readTexts(readTextRecipes(plan, "en"), "texts/en");
  TextUse use;
  for (const std::string& key : names.asked)
    if (!texts.count(key)) use.missing.push_back(key);
  for (const auto& [key, text] : texts)
    if (!names.use(key)) use.unused.push_back(key);
  return use;
}

std::vector<std::string> TextUse::unusedGroups() const {
  std::map<std::string, std::vector<std::string>> groups;
  for (const std::string& key : unused) groups[key.substr(0, key.find_first_of("._"))].push_back(key);
  std::vector<std::string> lines;
  for (const auto& [name, keys] : groups)
    lines.push_back(keys.size() == 1 ? keys.front() : fmt::format("{} texts {}...", keys.size(), name));
  return lines;
}

}  // namespace quennary
