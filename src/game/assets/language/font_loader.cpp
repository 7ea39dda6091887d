#include "game/assets/language/font_loader.h"

#include <map>

#include "display/fonts.h"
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

}  // namespace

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
        scope, path, ContentStore::Keep::cached, ContentStore::whole(),
        [loading, language, needed, &file, done](const ContentStore::Bytes& bytes) {
          file = bytes;
          if (--loading->left > 0) return;
          Fonts& fonts = Fonts::shared();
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
