/*
 * Plans the jobs that make the game's font files and holds the steps they share. planFonts only
 * adds jobs to the plan; the cutting, joining and copying happen when a job's make function is
 * called. A cut goes through a temporary folder and a child process running pyftsubset, and its
 * bytes come back as a string. The large Asian faces are cut in two weights, which are then joined
 * in one file.
 */
#include <fmt/format.h>
#include <iconv.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <cstring>
#include <fstream>
#include <set>
#include <stdexcept>

#include "base/utf8.h"
#include "content/tool/cache.h"
#include "content/tool/interface/interface.h"
#include "content/tool/interface/texts.h"
#include "content/tool/interface/type.h"

extern char** environ;

namespace quennary {

namespace {

/// Faces with thousands of characters, of which a language uses a part. The game asks for these file names.
struct LargeFace {
  // Picks the text recipes to read and names the job, as in fonts/zh.
  const char* language;
  // Without folder and ending: mssong is written as fonts/mssong.clip.
  const char* file;
  int index;  ///< in the collection of the system
  /// Everyday characters, for what players write: these rows of a national character set.
  const char* charset;
  // First and last lead byte, both included. 0xB0 to 0xD7 are 40 rows of 94 cells, so 3760 places
  // to try.
  std::vector<std::pair<int, int>> rows;
};

// The jobs keep references to these entries after planFonts has returned, so the list must stay
// static.
const std::vector<LargeFace>& largeFaces() {
  static const std::vector<LargeFace> faces = {
      {"zh", "mssong", 2, "GB2312", {{0xA1, 0xA3}, {0xB0, 0xD7}}},
      {"ko", "unbom", 1, "EUC-KR", {{0xA1, 0xA1}, {0xA3, 0xA3}, {0xB0, 0xC8}}},
      {"jp", "boku2-regular", 0, "EUC-JP", {{0xA1, 0xA1}, {0xA3, 0xA5}, {0xB0, 0xCF}}}};
  return faces;
}

/// What the game's European languages are written with.
std::set<char32_t> europeanCharacters() {
  std::set<char32_t> characters;
  for (const auto& [first, last] : {std::pair(0x20, 0x17F),
                                    {0x218, 0x21B},
                                    {0x400, 0x45F},
                                    {0x490, 0x491},
                                    {0x1E9E, 0x1E9E},  // the capital ß, which players may write
                                    {0x2010, 0x2044},
                                    {0x20A0, 0x20BF},
                                    {0x2116, 0x2122},
                                    {0x2212, 0x2265}})
    for (int c = first; c <= last; ++c) characters.insert(char32_t(c));
  return characters;
}

// Tries each two-byte code in the face's rows and keeps those that stand for a character. Throws
// if iconv does not know the character set.
std::set<char32_t> everydayCharacters(const LargeFace& face) {
  const iconv_t converter = iconv_open("UTF-32LE", face.charset);
  if (converter == iconv_t(-1)) throw std::runtime_error(fmt::format("nobody can read {}", face.charset));
  std::set<char32_t> characters;
  // Latin letters and signs go into these faces as well, but not 0x7F to 0xA0, which are control
  // characters and the no-break space.
  for (char32_t c = ' '; c < 0x180; ++c)
    if (c < 0x7F || c > 0xA0) characters.insert(c);
  for (const auto& [from, to] : face.rows)
    for (int row = from; row <= to; ++row)
      for (int cell = 0xA1; cell <= 0xFE; ++cell) {
        std::array<char, 2> in = {char(row), char(cell)};
        // iconv writes its four bytes straight into this number, which fits a little-endian
        // machine. Naming the byte order in UTF-32LE also keeps a byte order mark out.
        char32_t out = 0;
        char *source = in.data(), *target = reinterpret_cast<char*>(&out);
        size_t left = in.size(), room = sizeof out;
        // An unassigned cell makes iconv fail and is left out; no room left means that one whole
        // character came out. In GB2312 the bytes 0xB0 0xA1 give U+554A.
        if (iconv(converter, &source, &left, &target, &room) != size_t(-1) && room == 0)
          characters.insert(out);
      }
  iconv_close(converter);
  return characters;
}

// Starts a program without a shell and waits for it. The arguments point into words, which
// therefore must not change until the child has started.
void run(std::vector<std::string> words) {
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  pid_t child;
  int status = -1;
  // The order counts: child is set only if the start succeeded, so waitpid must come second. The
  // raw status is 0 only after a normal exit with code 0.
  if (posix_spawnp(&child, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0 ||
      waitpid(child, &status, 0) != child || status != 0)
    throw std::runtime_error(fmt::format("{} failed or is missing (tools/setup)", words[0]));
}

/// One file with several faces: a short head, then the fonts with their tables' places moved.
std::string joinFaces(const std::vector<std::string>& fonts) {
  // Numbers in font files have their highest byte first. at() throws if a font is shorter than its
  // tables claim.
  const auto read = [](const std::string& font, size_t at, int bytes) {
    uint32_t value = 0;
    for (int i = 0; i < bytes; ++i) value = value << 8 | uint8_t(font.at(at + size_t(i)));
    return value;
  };
  const auto write = [](std::string& text, size_t at, uint32_t value) {
    for (int i = 0; i < 4; ++i) text.at(at + size_t(i)) = char(value >> (24 - 8 * i));
  };
  // The length is given because the text holds zero bytes. The number of fonts goes to byte 8 and
  // each font's start behind it, so two fonts need a head of 20 bytes.
  std::string all = std::string("ttcf\0\1\0\0", 8) + std::string(4 + 4 * fonts.size(), '\0');
  write(all, 8, uint32_t(fonts.size()));
  for (size_t i = 0; i < fonts.size(); ++i) {
    // Rounds up to a multiple of four, where fonts must begin: 1001 becomes 1004, and 20 stays 20.
    const uint32_t start = uint32_t(all.size() + 3) / 4 * 4;
    all.resize(start);
    write(all, 12 + 4 * i, start);
    std::string font = fonts[i];
    // The number of tables stands at byte 4, their records of 16 bytes begin at byte 12, and each
    // has its table's place at its byte 8. Places count from the start of the whole file: 300
    // becomes 5300 in a font that begins at 5000.
    for (uint32_t table = 0; table < read(font, 4, 2); ++table)
      write(font, 12 + 16 * table + 8, read(font, 12 + 16 * table + 8, 4) + start);
    all += font;
  }
  return all;
}

std::string cutDown(const FaceFile& face, const std::set<char32_t>& characters,
                    const std::string& features = "") {
  std::string folder = (std::filesystem::temp_directory_path() / "font-XXXXXX").string();
  // mkdtemp puts the real name in place of the six X, so folder is right only after this call.
  if (!mkdtemp(folder.data())) throw std::runtime_error("no room for a font");
  const std::filesystem::path list = std::filesystem::path(folder) / "characters",
                              cut = std::filesystem::path(folder) / "cut";
  std::string font;
  try {
    std::string text;
    for (const char32_t character : characters) text += fmt::format("{:X}\n", uint32_t(character));
    // The unnamed stream closes at the end of this statement, so the list is complete before the
    // child reads it.
    std::ofstream(list) << text;
    run({"pyftsubset", face.path, fmt::format("--font-number={}", face.index),
         "--unicodes-file=" + list.string(), "--output-file=" + cut.string(), "--layout-features=" + features,
         "--no-hinting", "--no-recalc-timestamp"});
    font = readFile(cut);
  } catch (...) {
    // The folder goes on failure, too, before the error is passed on.
    std::filesystem::remove_all(folder);
    throw;
  }
  std::filesystem::remove_all(folder);
  return font;
}

}  // namespace

void planFonts(Plan& plan) {
  Job faces;
  faces.name = "fonts/library";
  faces.recipes = {"fonts/Exo2-Bold.ttf", "fonts/Exo2-SemiBold.ttf", "fonts/Exo2-license.txt"};
  faces.megabytes = 10;
  faces.edition = 3;
  // Holds the plan by reference, so the plan must outlive its jobs.
  faces.make = [&plan](Results& results) {
    const std::filesystem::path fonts = plan.folder() / "fonts";
    const auto fileOf = [&fonts](const char* face) { return faceFiles(face, fonts).front(); };
    for (const auto& [face, file] : {std::pair("head", "heading"), {"head-bold", "heading-bold"}})
      results.file(fmt::format("library/fonts/{}.ttf", file),
                   cutDown(fileOf(face), europeanCharacters(), "kern"));
    // The program holds a part of these two. The game asks for them when a player writes with other letters.
    for (const auto& [face, file] : {std::pair("body", "text"), {"bold", "text-bold"}})
      results.file(fmt::format("fonts/{}.ttf", file), readFile(fileOf(face).path));
    // The credits show who made them, as their licences ask.
    std::string licences = "Exo 2\n\n" + plan.read("fonts/Exo2-license.txt");
    for (const auto& [name, package] :
         {std::pair("Roboto Condensed", "fonts-roboto-unhinted"), {"Noto Sans CJK", "fonts-noto-cjk"}})
      licences +=
          fmt::format("\n\n{}\n\n{}", name, readFile(fmt::format("/usr/share/doc/{}/copyright", package)));
    results.file("library/fonts/licences.txt", licences);
  };
  plan.add(std::move(faces));

  for (const LargeFace& face : largeFaces()) {
    Job job;
    job.name = fmt::format("fonts/{}", face.language);
    job.recipes = textRecipes(plan, face.language);
    // A language without text recipes gets no job and so no font file.
    if (job.recipes.empty()) continue;
    job.megabytes = 400;
    job.make = [&plan, &face](Results& results) {
      std::set<char32_t> characters = everydayCharacters(face);
      const std::string text = readTextRecipes(plan, face.language);
      // nextCharacter shortens rest from the front, which ends the loop. Line breaks and other
      // control characters need no glyph.
      for (std::string_view rest = text; !rest.empty();)
        if (const char32_t character = nextCharacter(rest); character >= ' ') characters.insert(character);
      std::vector<std::string> weights;
      for (const char* weight : {"Regular", "Bold"})
        weights.push_back(
            cutDown({fmt::format("/usr/share/fonts/opentype/noto/NotoSansCJK-{}.ttc", weight), face.index},
                    characters));
      results.file(fmt::format("fonts/{}.clip", face.file), joinFaces(weights));
    };
    plan.add(std::move(job));
  }
}

}  // namespace quennary
