#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace quennary {

/// One line of a recipe with the lines that are indented below it. Words are parted by blanks; "a text in
/// quotes" is one word. A # at the start of a word and followed by a blank begins a comment (#13202F is a
/// colour).
struct Statement {
  std::vector<std::string> words;
  std::vector<Statement> inside;
  std::string file;
  int line = 0;

  const std::string& kind() const { return words.front(); }
  /// The word at a place, or the fallback when the line is shorter.
  std::string word(size_t index, std::string_view fallback = {}) const;
  /// Throws with file and line, so that a mistake in a recipe is found at once.
  [[noreturn]] void fail(std::string_view why) const;
  float number(size_t index) const;
  float number(size_t index, float fallback) const { return index < words.size() ? number(index) : fallback; }
};

/// The statement in one line, with all that stands below it: two that look alike mean the same.
std::string describe(const Statement& statement, size_t fromWord = 0);

std::vector<Statement> readStatements(std::string_view text, const std::string& file);

/// Statements that stand for several others: `define field box input` names it and its parameters, the lines
/// below say what it becomes, with $box and $input for what the caller writes. A parameter that the caller
/// leaves out is or writes as - is dropped together with its word, and with the whole line where it would be
/// the name. A last parameter `rest` takes all further words (sizes, places). `content` is replaced by what
/// stands below the caller.
class Templates {
 public:
  /// Takes the definitions out of the list.
  void learn(std::vector<Statement>& statements);
  std::vector<Statement> expand(const std::vector<Statement>& statements) const;

 private:
  struct Definition {
    std::vector<std::string> parameters;
    std::vector<Statement> body;
  };
  using Values = std::map<std::string, std::string, std::less<>>;
  void fillIn(const std::vector<Statement>& body, const Values& values, const std::vector<Statement>& content,
              int depth, std::vector<Statement>& out) const;

  std::map<std::string, Definition, std::less<>> definitions_;
};

}  // namespace quennary
