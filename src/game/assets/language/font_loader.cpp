#include "game/assets/language/font_loader.h"

#include <algorithm>
#include <map>
#include <vector>

#include "display/fonts.h"
#include "display/fonts_built_in.h"
#include "display/missing_letters.h"
#include "game/assets/storage/content_store.h"

namespace quennary {
namespace {

struct FaceFile {
  const char* path;
  const char* name;
  bool bold;
  const char* language;  ///< only for this one
  int inFile;
};

constexpr char kRare[] = "rare";  // in place of a language: letters that no language of the game needs

// Each name stands for a chain; what its first face doesn't have comes from the next one. That of "text"
// begins with the face inside the program.
const FaceFile kFaces[] = {{"library/fonts/heading.ttf", "heading", false, "", 0},
                           {"library/fonts/heading-bold.ttf", "heading", true, "", 0},
                           {"fonts/mssong.clip", "text", false, "zh", 0},
                           {"fonts/mssong.clip", "text", true, "zh", 1},
                           {"fonts/unbom.clip", "text", false, "ko", 0},
                           {"fonts/unbom.clip", "text", true, "ko", 1},
                           {"fonts/boku2-regular.clip", "text", false, "jp", 0},
                           {"fonts/boku2-regular.clip", "text", true, "jp", 1},
                           {"fonts/text.ttf", "text", false, kRare, 0},
                           {"fonts/text-bold.ttf", "text", true, kRare, 0}};

/// The languages whose faces may have a letter, the likeliest first.
std::vector<std::string> languagesOf(char32_t letter) {
  const auto within = [letter](char32_t first, char32_t last) { return letter >= first && letter <= last; };
  if (within(0xAC00, 0xD7A3)) return {"ko"};
  if (within(0x3040, 0x30FF)) return {"jp"};
  if (within(0x4E00, 0x9FFF) || within(0x3001, 0x303F) || within(0xFF01, 0xFF5E)) return {"zh", "jp"};
  // Greek, Vietnamese, and Cyrillic of other peoples.
  if (within(0x180, 0x52F) || within(0x1E00, 0x1FFF)) return {kRare};
  return {};
}

/// Takes only what begins like a font, so that an error page is not kept as one.
ContentStore::Bytes readFont(const ContentStore::Bytes& bytes) {
  using namespace std::string_view_literals;
  for (const std::string_view mark : {"\0\1\0\0"sv, "OTTO"sv, "ttcf"sv, "true"sv, "wOFF"sv})
    if (bytes->starts_with(mark)) return bytes;
  return nullptr;
}

}  // namespace

FontLoader::FontLoader(ContentStore& content) : content_(content) {
  letterMissing().connect(scope_, [this](char32_t letter) { fetchFaceFor(letter); });
}

/// Gets all faces that are only for this language, or those for all of them.
void FontLoader::load(const std::string& language, std::function<void()> done, std::function<void()> late) {
  const auto files = std::make_shared<std::map<std::string, ContentStore::Bytes>>();
  for (const FaceFile& face : kFaces)
    if (language == face.language) (*files)[face.path] = nullptr;
  if (files->empty()) return done();
  const auto arrived = [files, language, done = std::move(done)] {
    for (const auto& [path, bytes] : *files)
      if (!bytes) return;
    Fonts& fonts = Fonts::shared();
    if (language.empty()) {
      for (const char* name : {"text", "heading"}) fonts.clear(name);
      for (const bool bold : {false, true}) fonts.add("text", builtInFace(bold), bold);
    }
    for (const FaceFile& face : kFaces)
      if (language == face.language) fonts.add(face.name, *files->at(face.path), face.bold, face.inFile);
    done();
  };
  for (auto& [path, file] : *files)
    content_.load<const std::string>(
        fetching_, path, ContentStore::Keep::cached, readFont,
        [&file, arrived](const ContentStore::Bytes& bytes) {
          file = bytes;
          arrived();
        },
        late);
}

void FontLoader::fetchFaceFor(char32_t letter) {
  for (const std::string& language : languagesOf(letter)) {
    const auto [asked, isNew] = asked_.try_emplace(language, false);
    if (!isNew && asked->second) continue;
    if (!isNew) return;  // if that one lacks it too, the letter is missed again
    const auto over = [this, language] { asked_[language] = true; };
    return load(language, over, [this, over, letter] {
      over();
      fetchFaceFor(letter);
    });
  }
}

void FontLoader::registerFonts(Scope& scope, const std::string& language, std::function<void(bool)> done) {
  const auto answer = std::make_shared<Callback<bool>>(scope, std::move(done));
  const auto late = [answer] { (*answer)(false); };
  fetching_.reset();
  asked_ = {{language, false}};
  load(
      "",
      [this, language, answer, late] {
        Fonts::shared().dottedCapitals = language == "tr";
        if (language.empty()) return answer->last(true);
        load(
            language,
            [this, language, answer] {
              asked_[language] = true;
              answer->last(true);
            },
            late);
      },
      late);
}

}  // namespace quennary
