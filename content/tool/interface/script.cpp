/*
 * Reads indented recipe text into trees of statements and expands the templates in them.
 * readStatements builds the trees; Templates::learn then takes the `define` statements out of a
 * list and keeps them, and Templates::expand replaces each line whose first word names a
 * definition with the filled-in body. Definitions have to be learned before the lines that use
 * them are expanded. Statements carry the file and line they were written in, so that fail can
 * point there; lines made from a template point into the template.
 */
#include "content/tool/interface/script.h"

#include <fmt/format.h>

#include <cstdlib>
#include <optional>
#include <stdexcept>

namespace quennary {

std::string Statement::word(size_t index, std::string_view fallback) const {
  return index < words.size() ? words[index] : std::string(fallback);
}

void Statement::fail(std::string_view why) const {
  throw std::runtime_error(fmt::format("{}:{}: {}", file, line, why));
}

float Statement::number(size_t index) const {
  if (index >= words.size()) fail(fmt::format("\"{}\" needs more numbers", kind()));
  char* end = nullptr;
  const float value = std::strtof(words[index].c_str(), &end);
  // The whole word has to be a number: "12px" fails because reading stops at the p.
  if (end == words[index].c_str() || *end) fail(fmt::format("\"{}\" is no number", words[index]));
  return value;
}

namespace {

std::vector<std::string> splitWords(std::string_view line, const Statement& where) {
  std::vector<std::string> words;
  for (size_t i = 0; i < line.size();) {
    if (line[i] == ' ') {
      ++i;
    } else if (line[i] == '"') {
      std::string word;
      for (++i; i < line.size() && line[i] != '"'; ++i) {
        // Only \n is an escape. A backslash before anything else stays in the text as it is.
        if (line[i] == '\\' && i + 1 < line.size() && line[i + 1] == 'n') {
          word += '\n', ++i;
        } else {
          word += line[i];
        }
      }
      if (i++ >= line.size()) where.fail("a quote is never closed");
      words.push_back('"' + word);  // the mark tells texts from names; see Statement users
    } else {
      const size_t end = std::min(line.find(' ', i), line.size());
      // A # that stands alone begins a comment, while "#ff0000" is an ordinary word.
      if (line[i] == '#' && end == i + 1) break;
      words.emplace_back(line.substr(i, end - i));
      i = end;
    }
  }
  return words;
}

}  // namespace

std::string describe(const Statement& statement, size_t fromWord) {
  std::string all;
  for (size_t i = fromWord; i < statement.words.size(); ++i) all += statement.words[i] + ' ';
  // The brackets keep nesting apart from sequence: "box 10" with "fill red" below it becomes "box
  // 10 (fill red )". `fromWord` applies to the outermost statement only.
  for (const Statement& below : statement.inside) all += '(' + describe(below) + ')';
  return all;
}

std::vector<Statement> readStatements(std::string_view text, const std::string& file) {
  std::vector<Statement> top;
  std::vector<std::pair<size_t, std::vector<Statement>*>> open;  // indentation and where its lines go
  for (int number = 1; !text.empty(); ++number) {
    const size_t end = std::min(text.find('\n'), text.size());
    const std::string_view line = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    const size_t indent = line.find_first_not_of(' ');
    if (indent == std::string_view::npos) continue;

    Statement statement{{}, {}, file, number};
    statement.words = splitWords(line.substr(indent), statement);
    if (statement.words.empty()) continue;
    while (!open.empty() && open.back().first >= indent) open.pop_back();
    // After the lines above, the last open entry is the parent, which is the last statement of its
    // list. With indents 0, 4 and 2, the third line belongs to the first. Adding to a list may
    // move its statements, but pointers into them are gone by then, as deeper entries were closed
    // first.
    std::vector<Statement>& list = open.empty() ? top : open.back().second->back().inside;
    list.push_back(std::move(statement));
    open.emplace_back(indent, &list);
  }
  return top;
}

void Templates::learn(std::vector<Statement>& statements) {
  std::vector<Statement> rest;
  for (Statement& statement : statements) {
    if (statement.kind() != "define") {
      rest.push_back(std::move(statement));
      continue;
    }
    if (statement.words.size() < 2) statement.fail("define what?");
    Definition definition{{statement.words.begin() + 2, statement.words.end()}, std::move(statement.inside)};
    // A later definition of the same name replaces the earlier one.
    definitions_[statement.words[1]] = std::move(definition);
  }
  statements = std::move(rest);
}

std::vector<Statement> Templates::expand(const std::vector<Statement>& statements) const {
  std::vector<Statement> out;
  fillIn(statements, {}, {}, 0, out);
  return out;
}

namespace {

// Parts the words that one parameter, `rest`, stands for.
constexpr char kNextWord = '\x1f';

/// A word with its $parameters replaced; nothing when it names one that the caller left out.
std::optional<std::string> replaced(std::string_view word,
                                    const std::map<std::string, std::string, std::less<>>& values) {
  std::string out;
  while (!word.empty()) {
    const size_t mark = word.find('$');
    out += word.substr(0, mark);
    if (mark == std::string_view::npos) break;
    word.remove_prefix(mark + 1);
    const bool braces = word.starts_with('{');  // ${name}, where letters follow
    if (braces) word.remove_prefix(1);
    size_t length = 0;
    while (length < word.size() && (std::isalnum(uint8_t(word[length])) || word[length] == '_')) ++length;
    const auto value = values.find(word.substr(0, length));
    // This goes for the whole word, even if only a part of it names the missing parameter. An
    // empty value is different: it counts as given.
    if (value == values.end()) return std::nullopt;
    out += value->second;
    word.remove_prefix(std::min(word.size(), length + braces));
  }
  return out;
}

void addWords(std::string_view text, std::vector<std::string>& words) {
  // A word without the mark passes through as one. An empty text adds no word, so an empty `rest`
  // leaves no trace in the line.
  for (size_t end; (end = text.find(kNextWord)) != std::string_view::npos; text.remove_prefix(end + 1))
    words.emplace_back(text.substr(0, end));
  if (!text.empty()) words.emplace_back(text);
}

}  // namespace

void Templates::fillIn(const std::vector<Statement>& body, const Values& values,
                       const std::vector<Statement>& content, int depth, std::vector<Statement>& out) const {
  for (const Statement& pattern : body) {
    if (pattern.kind() == "content") {
      out.insert(out.end(), content.begin(), content.end());
      continue;
    }
    // Depth grows only on entering a template, not with ordinary nesting, so this limit stops
    // templates that call themselves.
    if (depth > 20) pattern.fail("templates that use each other without end");
    // A line whose name was left out by the caller has nothing to name: it goes with all below it.
    if (pattern.words.size() > 1 && !replaced(pattern.words[1], values)) continue;
    Statement made{{}, {}, pattern.file, pattern.line};
    for (const std::string& word : pattern.words)
      if (auto filled = replaced(word, values)) addWords(*filled, made.words);
    // What stands below a call is filled in here with the caller's values, before the template
    // receives it as `content`. That is why `content` can be inserted unchanged.
    fillIn(pattern.inside, values, content, depth, made.inside);

    const auto definition = definitions_.find(made.kind());
    if (definition == definitions_.end()) {
      out.push_back(std::move(made));
      continue;
    }
    const std::vector<std::string>& names = definition->second.parameters;
    Values arguments;
    // An empty `rest` must exist even if the caller gives no more words, or lines that name $rest
    // second would be left out as unnamed.
    if (!names.empty() && names.back() == "rest") arguments["rest"];
    for (size_t i = 0, word = 1; i < names.size() && word < made.words.size(); ++i, ++word) {
      if (names[i] == "rest") {
        for (; word < made.words.size(); ++word) arguments[names[i]] += made.words[word] + kNextWord;
      } else if (made.words[word] != "-") {
        // A "-" leaves its parameter out but keeps the count: for parameters `name width`, the
        // words "- 40" set only width.
        arguments[names[i]] = made.words[word];
      }
    }
    // The body sees its own arguments and none of the caller's values. It is expanded in turn, so
    // templates may use others.
    fillIn(definition->second.body, arguments, made.inside, depth + 1, out);
  }
}

}  // namespace quennary
