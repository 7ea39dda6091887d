#include "content/tool/interface/texts.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

#include "base/json.h"
#include "base/utf8.h"
#include "base/value.h"

namespace quennary {

Texts::Language readTexts(std::string_view file, const std::string& name) {
  Texts::Language texts;
  for (int number = 1; !file.empty(); ++number) {
    const size_t end = std::min(file.find('\n'), file.size());
    std::string_view line = file.substr(0, end);
    file.remove_prefix(std::min(end + 1, file.size()));
    if (line.empty() || line[0] == '#') continue;
    const size_t equals = line.find(" = ");
    if (equals == std::string_view::npos)
      throw std::runtime_error(fmt::format("{}:{}: \"key = text\" is expected here", name, number));
    std::string text;
    for (std::string_view rest = line.substr(equals + 3); !rest.empty(); rest.remove_prefix(1)) {
      const bool sign = rest.starts_with("\\n") || rest.starts_with("\\s");
      text += !sign ? rest[0] : rest[1] == 'n' ? '\n' : ' ';
      if (sign) rest.remove_prefix(1);
    }
    if (!texts.emplace(line.substr(0, equals), std::move(text)).second)
      throw std::runtime_error(fmt::format("{}:{}: this key stands above already", name, number));
  }
  return texts;
}

Texts::Texts(const Plan& plan) {
  for (const std::string& recipe : plan.list("texts", ".txt")) {
    const std::string language = std::filesystem::path(recipe).parent_path().filename();
    Language more = readTexts(plan.read(recipe), recipe);
    languages_[language].merge(more);
    if (!more.empty())
      throw std::runtime_error(fmt::format("{}: {} stands in another file too", recipe, more.begin()->first));
  }
}

std::vector<std::string> textRecipes(const Plan& plan, std::string_view language) {
  return plan.list(fmt::format("texts/{}", language), ".txt");
}

std::string readTextRecipes(const Plan& plan, std::string_view language) {
  std::string all;
  for (const std::string& recipe : textRecipes(plan, language)) all += plan.read(recipe) + "\n";
  return all;
}

std::string Texts::text(std::string_view language, std::string_view key) const {
  for (const std::string_view code : {language, std::string_view("en")}) {
    const auto texts = languages_.find(std::string(code));
    if (texts == languages_.end()) continue;
    const auto found = texts->second.find(key);
    if (found != texts->second.end()) return found->second;
  }
  return std::string(key);
}

Wording Texts::wording(std::string_view key) const {
  Wording wording{text("en", key), {}};
  size_t most = 0;
  for (const auto& [language, texts] : languages_) {
    const auto found = texts.find(key);
    if (found == texts.end()) continue;
    const size_t length = countCharacters(found->second);
    if (length > most) most = length, wording.longest = found->second;
  }
  return wording;
}

namespace {

/// These must have every text. The server offers only these to players (server/data/client.cfg).
constexpr std::string_view kCompleteLanguages[] = {"en", "de", "ru", "fr", "es", "pt",
                                                   "pl", "tr", "zh", "ko", "jp"};

/// How many letters each English text has room for, from the remarks above it: "name of an item, about 26
/// letters".
std::map<std::string, size_t, std::less<>> readRoom(std::string_view file) {
  std::map<std::string, size_t, std::less<>> rooms;
  size_t room = 0;
  while (!file.empty()) {
    const std::string_view line = file.substr(0, file.find('\n'));
    file.remove_prefix(std::min(file.size(), line.size() + 1));
    if (line.empty()) room = 0;
    if (line.starts_with('#') && line.find("line") == std::string_view::npos) {  // room in one line only
      constexpr std::string_view kAbout = "about ";
      for (size_t at = line.find(kAbout); at != std::string_view::npos; at = line.find(kAbout, at + 1)) {
        const size_t number = size_t(std::atoi(std::string(line.substr(at + kAbout.size(), 5)).c_str()));
        const size_t letters = line.find("letters", at);
        if (number > 0 && letters < at + 20) room = room ? std::min(room, number) : number;
      }
    } else if (const size_t equals = line.find(" = "); equals != std::string_view::npos && room > 0) {
      rooms.emplace(line.substr(0, equals), room);
    }
  }
  return rooms;
}

/// What translators and authors of windows should look at.
void reportTexts(Plan& plan, const Texts& texts) {
  const auto english = texts.languages().find("en");
  if (english == texts.languages().end()) throw std::runtime_error("there are no English texts (texts/en/)");
  const auto rooms = readRoom(readTextRecipes(plan, "en"));
  for (const auto& [language, all] : texts.languages()) {
    const bool complete = std::ranges::count(kCompleteLanguages, language) > 0;
    size_t missing = 0;
    for (const auto& [key, text] : english->second) {
      if (all.contains(key)) continue;
      ++missing;
      if (complete) plan.missing(fmt::format("text {} in {}", key, language));
    }
    if (!complete) plan.note(fmt::format("{} lacks {} texts", language, missing));
    for (const auto& [key, text] : all) {
      if (!english->second.contains(key))
        plan.missing(fmt::format("an English text for {} ({})", key, language));
      const auto room = rooms.find(key);
      const size_t length = countCharacters(text);
      // Letters differ in width, and most fields shrink a little.
      if (room != rooms.end() && length > room->second + room->second / 5 + 1)
        plan.note(fmt::format("no room for {} in {}: {} letters instead of {}", key, language, length,
                              room->second));
    }
  }
}

}  // namespace

void planTexts(Plan& plan) {
  const Texts texts(plan);
  reportTexts(plan, texts);
  for (const auto& [language, own] : texts.languages()) {
    Job job;
    job.name = "texts/" + language;
    job.recipes = textRecipes(plan, "en");
    if (language != "en")
      for (const std::string& recipe : textRecipes(plan, language)) job.recipes.push_back(recipe);
    job.edition = 2;
    job.megabytes = 10;
    job.make = [&plan, language](Results& results) {
      const Texts texts(plan);
      // What has no translation yet is shown in English.
      Value all = Value::object();
      for (const auto& [key, text] : texts.languages().at("en")) all.add(key, texts.text(language, key));
      results.file("locale/" + language + ".l", writeJson(all));
    };
    plan.add(std::move(job));
  }
}

}  // namespace quennary
