#include "content/tool/interface/texts.h"

#include <fmt/format.h>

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
      const bool newLine = rest.starts_with("\\n");
      text += newLine ? '\n' : rest[0];
      if (newLine) rest.remove_prefix(1);
    }
    if (!texts.emplace(line.substr(0, equals), std::move(text)).second)
      throw std::runtime_error(fmt::format("{}:{}: this key stands above already", name, number));
  }
  return texts;
}

Texts::Texts(const Plan& plan) {
  for (const std::string& recipe : plan.list("texts", ".txt")) {
    const size_t slash = recipe.rfind('/') + 1;
    languages_[recipe.substr(slash, recipe.size() - slash - 4)] = readTexts(plan.read(recipe), recipe);
  }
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

void planTexts(Plan& plan) {
  for (const std::string& recipe : plan.list("texts", ".txt")) {
    const size_t slash = recipe.rfind('/') + 1;
    const std::string language = recipe.substr(slash, recipe.size() - slash - 4);
    Job job;
    job.name = "texts/" + language;
    job.recipes = {recipe};
    job.megabytes = 10;
    job.make = [&plan, recipe, language](Results& results) {
      Value all = Value::object();
      for (const auto& [key, text] : readTexts(plan.read(recipe), recipe)) all.add(key, text);
      results.file("locale/" + language + ".l", writeJson(all));
    };
    plan.add(std::move(job));
  }
}

}  // namespace quennary
