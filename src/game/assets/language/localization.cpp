#include "game/assets/language/localization.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/json.h"
#include "base/words.h"
#include "game/assets/missing.h"
#include "game/assets/storage/content_store.h"
#include "game/assets/storage/local_cache.h"
#include "game/core/global.h"
#include "platform/device.h"
#include "platform/page.h"

namespace quennary {
namespace {

constexpr const char* kChoice = "game_language";

constexpr std::pair<std::string_view, const char*> kLanguageNames[] = {
    {"en", "English"},   {"ru", "Русский"}, {"fr", "Français"}, {"tr", "Türkçe"},
    {"de", "Deutsch"},   {"es", "Español"}, {"zh", "中文"},     {"pl", "Polski"},
    {"pt", "Português"}, {"ko", "한국어"},  {"jp", "日本語"}};

}  // namespace

Localization::Localization(ContentStore& content, LocalCache& cache) : content_(content), cache_(cache) {
  setLanguages("en ru fr tr de es zh pl pt ko jp");
}

void Localization::setLanguages(std::string_view codes) {
  languages_.clear();
  while (!codes.empty()) {
    const size_t end = std::min(codes.find(' '), codes.size());
    if (end > 0) languages_.emplace_back(codes.substr(0, end));
    codes.remove_prefix(std::min(end + 1, codes.size()));
  }
}

std::string Localization::nameOf(std::string_view code) {
  for (const auto& [known, name] : kLanguageNames)
    if (known == code) return name;
  return std::string(code);
}

std::string Localization::getCurrentLanguage() const {
  std::string code = cache_.getValue(kChoice).text();
  if (code.empty()) code = Device::current().language;
  code = code.substr(0, code.find('-'));
  if (code == "ja") code = "jp";  // systems call Japanese otherwise than our lists
  return std::find(languages_.begin(), languages_.end(), code) != languages_.end() ? code : "en";
}

void Localization::storeLanguage(const std::string& code) { cache_.storeValue(kChoice, code); }

void Localization::load(Scope& scope, const std::string& code, std::function<void(bool)> done) {
  language_ = code.empty() ? getCurrentLanguage() : code;
  if (!code.empty()) storeLanguage(code);
  Page::call("language", language_);
  fetching_.reset();
  const auto answer = std::make_shared<Callback<bool>>(scope, std::move(done));
  const auto late = std::make_shared<bool>(false);
  const auto failed = [answer] { (*answer)(false); };
  fetch(
      language_,
      [this, answer, late](const std::shared_ptr<const Words>& words) {
        words_ = words;
        if (*late) updateText();
        answer->last(true);
      },
      [this, answer, late, failed] {
        *late = true;
        if (words_ || language_ == "en") return failed();
        // Nobody may have translated it yet.
        fetch(
            "en",
            [this, answer](const std::shared_ptr<const Words>& words) {
              if (!words_) words_ = words;
              answer->last(true);
            },
            failed);
      });
}

void Localization::fetch(const std::string& language,
                         std::function<void(const std::shared_ptr<const Words>&)> done,
                         std::function<void()> late) {
  content_.load<const Words>(
      fetching_, "locale/" + language + ".l", ContentStore::Keep::fresh,
      [](const ContentStore::Bytes& bytes) -> std::shared_ptr<const Words> {
        const auto file = parseJson(*bytes);
        if (!file || !file->isObject()) return nullptr;
        const auto words = std::make_shared<Words>(file->size());
        for (const auto& [key, text] : file->entries()) (*words)[lowerCase(key)] = text.text();
        return words;
      },
      std::move(done), std::move(late));
}

std::string Localization::translate(std::string_view key) const {
  if (!words_ || key.empty()) return {};
  std::string wanted(key);
  if (const auto found = words_->find(wanted); found != words_->end()) return found->second;
  reportMissing("text", key);
  return wanted;
}

bool Localization::exists(std::string_view key) const { return words_ && words_->count(std::string(key)); }

std::string Localization::inject(std::string_view key, const Value& values, bool translated,
                                 bool bare) const {
  std::string text = translate(key);
  for (const auto& [name, value] : values.entries()) {
    const std::string word = value.text();
    text = replaced(std::move(text), bare ? std::string(name.view()) : fmt::format("<{}>", name.view()),
                    translated ? translate(word) : word);
  }
  return text;
}

std::string replaced(std::string text, std::string_view pattern, std::string_view by) {
  if (pattern.empty()) return text;
  for (size_t at = text.find(pattern); at != text.npos; at = text.find(pattern, at + by.size()))
    text.replace(at, pattern.size(), by);
  return text;
}

// The short forms. Before there is anybody to ask they are empty, as the screen is then.
std::string Global::_ln(std::string_view key) {
  return localization ? localization->translate(lowerCase(replaced(std::string(key), "\uFEFF", "")))
                      : std::string(key);
}
bool Global::_lnCheck(std::string_view key) { return localization && localization->exists(lowerCase(key)); }
std::string Global::_lnR(std::string_view key, std::string_view pattern, std::string_view by) {
  return replaced(_ln(key), pattern, by);
}
std::string Global::_ln2(std::string_view key, const Value& values, bool translated) {
  return localization ? localization->inject(lowerCase(key), values, translated) : "";
}

}  // namespace quennary
