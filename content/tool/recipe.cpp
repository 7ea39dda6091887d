/*
 * Turns recipe files into a flat list of parsed lines. One recursive walk opens a file, reports
 * its name, parses each row and goes down into every file named by "use"; the two public readers
 * run that same walk and keep either the lines or the names. Each line carries the stand of the
 * copy it belongs to, so a caller needs no tree. Numbers and colours stay text until they are
 * asked for, and a bad one then throws with the line's place in the message.
 */
#include "content/tool/recipe.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <sstream>
#include <stdexcept>

namespace quennary {
namespace {

// strtof stops at the first character it can't use, so a rest such as "px" in "12px" is refused.
// Empty text leaves no rest and needs its own test.
float readNumber(const std::string& text, const RecipeLine& line) {
  char* end = nullptr;
  const float value = std::strtof(text.c_str(), &end);
  if (text.empty() || *end) line.fail(fmt::format("\"{}\" is no number", text));
  return value;
}

RecipeLine readLine(const std::string& text, std::string place) {
  RecipeLine line;
  // Set before the words are read, since a bad point fails with this place in its message.
  line.place = std::move(place);
  std::istringstream words(text.substr(0, text.find('#')));
  for (std::string word; words >> word;) {
    // The equals sign is looked for first, so "at=3,4" is a setting with the text "3,4" and not a
    // point.
    const size_t equals = word.find('='), comma = word.find(',');
    if (equals != std::string::npos)
      line.settings[word.substr(0, equals)] = word.substr(equals + 1);
    else if (comma != std::string::npos)
      line.points.push_back(
          {readNumber(word.substr(0, comma), line), readNumber(word.substr(comma + 1), line)});
    else
      line.words.push_back(word);
  }
  return line;
}

/// A stand within another one.
Stand within(const Stand& outer, const RecipeLine& use, Vec2 point) {
  // With an outer stand at 20,30, size 0.5 and no turn, the point 4,2 lands on 22,31, and z=4
  // lifts by 2. Sizes multiply and turns add up through the levels.
  const float turn = use.number("turn") * kPi / 180;
  return {outer.at + turned(point, std::cos(outer.turn), std::sin(outer.turn)) * outer.size,
          outer.turn + turn, outer.size * use.number("size", 1), outer.lift + use.number("z") * outer.size,
          fmt::format("{}|{},{}", outer.group, point.x, point.y)};
}

void visitLines(const Plan& plan, const std::string& file, int depth, const Stand& stand,
                const std::function<void(const std::string&)>& onFile,
                const std::function<void(RecipeLine)>& onLine) {
  // The first recipe has depth 0, so nine levels can be nested before a file counts as using
  // itself.
  if (depth > 8) throw std::runtime_error(file + " uses itself");
  onFile(file);
  std::istringstream text(plan.read(file));
  int number = 0;
  for (std::string row; std::getline(text, row);) {
    RecipeLine line = readLine(row, fmt::format("{}:{}", file, ++number));
    line.stand = stand;
    const std::string used(line.word(1));
    if (line.word(0) != "use") {
      // A row without a plain word is dropped, even if it holds settings or points.
      if (!line.words.empty()) onLine(std::move(line));
    } else if (line.points.empty()) {
      // Without points the file's lines join the outer stand unchanged; size, turn and z count for
      // copies at points.
      visitLines(plan, used, depth + 1, stand, onFile, onLine);
    } else {
      for (const Vec2 point : line.points)
        visitLines(plan, used, depth + 1, within(stand, line, point), onFile, onLine);
    }
  }
}

}  // namespace

bool RecipeLine::has(std::string_view name) const {
  return settings.find(name) != settings.end() || std::find(words.begin(), words.end(), name) != words.end();
}

float RecipeLine::number(std::string_view name, float fallback) const {
  const auto found = settings.find(name);
  return found == settings.end() ? fallback : readNumber(found->second, *this);
}

std::string RecipeLine::text(std::string_view name, std::string_view fallback) const {
  const auto found = settings.find(name);
  return found == settings.end() ? std::string(fallback) : found->second;
}

uint32_t RecipeLine::rgb(std::string_view name, uint32_t fallback) const {
  const auto found = settings.find(name);
  return found == settings.end() ? fallback : readRgb(found->second, *this);
}

// Settings come out sorted by name, so their order in the file makes no difference here, while
// words and points keep theirs. Place and stand are left out.
std::string RecipeLine::all() const {
  std::string line;
  for (const std::string& word : words) line += word + " ";
  for (const auto& [name, value] : settings) line += name + "=" + value + " ";
  for (const Vec2 point : points) line += fmt::format("{},{} ", point.x, point.y);
  return line;
}

void RecipeLine::fail(std::string_view why) const {
  throw std::runtime_error(fmt::format("{}: {}", place, why));
}

uint32_t readRgb(std::string_view digits, const RecipeLine& line) {
  const std::string text(digits);
  char* end = nullptr;
  const unsigned long value = std::strtoul(text.c_str(), &end, 16);
  if (text.size() != 6 || *end) line.fail(fmt::format("\"{}\" is no colour", text));
  return uint32_t(value);
}

std::vector<RecipeLine> readRecipe(const Plan& plan, const std::string& file) {
  std::vector<RecipeLine> lines;
  visitLines(
      plan, file, 0, {}, [](const std::string&) {},
      [&](RecipeLine line) { lines.push_back(std::move(line)); });
  return lines;
}

std::vector<std::string> recipeFiles(const Plan& plan, const std::string& file) {
  std::vector<std::string> files;
  // A file that is placed at three points is visited, and listed, three times.
  visitLines(
      plan, file, 0, {}, [&](const std::string& one) { files.push_back(one); }, [](RecipeLine) {});
  return files;
}

}  // namespace quennary
