#include "game/assets/language/font_loader.h"

#include <algorithm>
#include <map>
#include <vector>

#include "display/fonts.h"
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

// Each name stands for a chain; what its first face doesn't have comes from the next one.
const FaceFile kFaces[] = {{"library/fonts/text.ttf", "text", false, "", 0},
                           {"library/fonts/text-bold.ttf", "text", true, "", 0},
                           {"library/fonts/heading.ttf", "heading", false, "", 0},
                           {"library/fonts/heading-bold.ttf", "heading", true, "", 0},
                           {"fonts/mssong.clip", "text", false, "zh", 0},
                           {"fonts/mssong.clip", "text", true, "zh", 1},
                           {"fonts/unbom.clip", "text", false, "ko", 0},
                           {"fonts/unbom.clip", "text", true, "ko", 1},
                           {"fonts/boku2-regular.clip", "text", false, "jp", 0},
                           {"fonts/boku2-regular.clip", "text", true, "jp", 1}};

/// The languages whose faces may have a letter, the likeliest first.
std::vector<std::string> languagesOf(char32_t letter) {
  const auto within = [letter](char32_t first, char32_t last) { return letter >= first && letter <= last; };
  if (within(0xAC00, 0xD7A3)) return {"ko"};
  if (within(0x3040, 0x30FF)) return {"jp"};
  if (within(0x4E00, 0x9FFF) || within(0x3001, 0x303F) || within(0xFF01, 0xFF5E)) return {"zh", "jp"};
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

void FontLoader::fetchFaceFor(char32_t letter) {
  for (const std::string& language : languagesOf(letter)) {
    if (pending_.contains(language)) return;  // if that one lacks it too, the letter is missed again
    if (!asked_.insert(language).second) continue;
    pending_.insert(language);
    const FaceFile* file = std::ranges::find(kFaces, language, &FaceFile::language);
    content_.load<const std::string>(fetching_, file->path, ContentStore::Keep::cached, readFont,
                                     [this, language](const ContentStore::Bytes& bytes) {
                                       pending_.erase(language);
                                       for (const FaceFile& face : kFaces)
                                         if (bytes && language == face.language)
                                           Fonts::shared().add(face.name, *bytes, face.bold, face.inFile);
                                     });
    return;
  }
}

void FontLoader::registerFonts(Scope& scope, const std::string& language, std::function<void(bool)> done) {
  struct Loading {
    std::map<std::string, ContentStore::Bytes> files;
    size_t left = 0;
  };
  const auto loading = std::make_shared<Loading>();
  const auto needed = [language](const FaceFile& face) {
    return !*face.language || language == face.language;
  };
  for (const FaceFile& face : kFaces)
    if (needed(face)) loading->files[face.path] = nullptr;
  loading->left = loading->files.size();
  for (auto& [path, file] : loading->files)
    content_.load<const std::string>(
        scope, path, ContentStore::Keep::cached, readFont,
        [this, loading, language, needed, &file, done](const ContentStore::Bytes& bytes) {
          file = bytes;
          if (--loading->left > 0) return;
          Fonts& fonts = Fonts::shared();
          fetching_.reset();
          pending_.clear();
          asked_ = {language};
          fonts.clear("text");
          fonts.clear("heading");
          fonts.dottedCapitals = language == "tr";
          bool good = true;
          for (const FaceFile& face : kFaces)
            if (needed(face))
              if (const auto& font = loading->files[face.path];
                  !font || !fonts.add(face.name, *font, face.bold, face.inFile))
                good = false;
          done(good);
        });
}

}  // namespace quennary
