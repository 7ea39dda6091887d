#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "content/tool/job.h"
#include "content/tool/vector.h"

namespace quennary {

/// Where a model stands that is a part of a larger one.
struct Stand {
  Vec2 at;
  float turn = 0;  ///< radians, clockwise on the screen
  float size = 1, lift = 0;
  std::string group;  ///< the copies of a model have their own materials, and chances of their own
};

/// One line of a recipe: words, settings and points in any order, "plate hull single z=9 50,3 47,8". A plain
/// word is a setting that is on; # begins a remark.
struct RecipeLine {
  std::vector<std::string> words;
  std::map<std::string, std::string, std::less<>> settings;
  std::vector<Vec2> points;
  std::string place;  ///< file and line, for messages
  Stand stand;

  std::string_view word(size_t index) const {
    return index < words.size() ? words[index] : std::string_view();
  }
  bool has(std::string_view name) const;
  float number(std::string_view name, float fallback = 0) const;
  int whole(std::string_view name, int fallback = 0) const { return int(number(name, float(fallback))); }
  std::string text(std::string_view name, std::string_view fallback = {}) const;
  uint32_t rgb(std::string_view name, uint32_t fallback) const;  ///< six hexadecimal digits
  std::string all() const;                                       ///< the line again, for Job::settings
  [[noreturn]] void fail(std::string_view why) const;
};

/// The lines of a recipe, with those of every file it names by "use FILE" in their place. Files are named
/// from the folder of all recipes. "use FILE 20,30 60,30 size=0.5 turn=90 z=4" places a copy at each point.
std::vector<RecipeLine> readRecipe(const Plan& plan, const std::string& file);
/// The recipe and all files it uses, for Job::recipes.
std::vector<std::string> recipeFiles(const Plan& plan, const std::string& file);

uint32_t readRgb(std::string_view digits, const RecipeLine& line);

}  // namespace quennary
