#include "content/tool/interface/type.h"

#include <fmt/format.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <algorithm>
#include <cmath>
#include <map>
#include <mutex>
#include <stdexcept>

#include "base/utf8.h"

namespace quennary {

std::vector<FaceFile> faceFiles(const std::string& face, const std::filesystem::path& fonts) {
  const std::string roboto = "/usr/share/fonts/truetype/roboto/unhinted/RobotoCondensed-";
  const std::string noto = "/usr/share/fonts/opentype/noto/NotoSansCJK-";
  constexpr int kSimplifiedChinese = 2;
  if (face == "head") return {{fonts / "Exo2-SemiBold.ttf"}, {noto + "Bold.ttc", kSimplifiedChinese}};
  if (face == "head-bold") return {{fonts / "Exo2-Bold.ttf"}, {noto + "Bold.ttc", kSimplifiedChinese}};
  if (face == "bold") return {{roboto + "Bold.ttf"}, {noto + "Bold.ttc", kSimplifiedChinese}};
  return {{roboto + "Regular.ttf"}, {noto + "Regular.ttc", kSimplifiedChinese}};
}

struct Type::Faces {
  FT_Library library = nullptr;
  std::map<std::string, std::vector<FT_Face>> faces;
  std::mutex mutex;  ///< a face holds one size and one letter at a time

  ~Faces() {
    for (auto& [name, list] : faces)
      for (FT_Face face : list) FT_Done_Face(face);
    FT_Done_FreeType(library);
  }
  FT_Face with(const std::string& face, char32_t character) const {
    const std::vector<FT_Face>& list = faces.at(face);
    for (FT_Face one : list)
      if (FT_Get_Char_Index(one, character)) return one;
    return list.front();
  }
};

Type::Type(const std::filesystem::path& fonts) : faces_(std::make_unique<Faces>()) {
  if (FT_Init_FreeType(&faces_->library)) throw std::runtime_error("no type to set");
  for (const char* name : {"head", "head-bold", "body", "bold"})
    for (const FaceFile& file : faceFiles(name, fonts)) {
      FT_Face face;
      if (FT_New_Face(faces_->library, file.path.c_str(), file.index, &face))
        throw std::runtime_error(fmt::format("the font {} is missing (tools/setup)", file.path));
      faces_->faces[name].push_back(face);
    }
}

Type::~Type() = default;

bool Type::holds(const std::string& face, char32_t character, bool withLargeFace) const {
  const std::lock_guard lock(faces_->mutex);
  const FT_Face file = withLargeFace ? faces_->with(face, character) : faces_->faces.at(face).front();
  return FT_Get_Char_Index(file, character) != 0;
}

std::string inCapitals(std::string_view text) {
  std::string out;
  while (!text.empty()) {
    char32_t c = nextCharacter(text);
    if ((c >= 'a' && c <= 'z') || (c >= 0xE0 && c <= 0xFE && c != 0xF7) || (c >= 0x430 && c <= 0x44F)) {
      c -= 32;
    } else if (c >= 0x450 && c <= 0x45F) {
      c -= 80;
    } else if ((c >= 0x100 && c <= 0x137 && c != 0x131) || (c >= 0x14A && c <= 0x177)) {
      c &= ~char32_t(1);
    } else if ((c >= 0x139 && c <= 0x148) || (c >= 0x179 && c <= 0x17E)) {
      c -= c % 2 == 0;
    }
    appendUtf8(out, c);
  }
  return out;
}

float Type::width(const TextStyle& style, std::string_view text) const {
  const std::string set = style.capitals ? inCapitals(text) : std::string(text);
  float width = 0;
  const std::lock_guard lock(faces_->mutex);
  for (std::string_view rest = set; !rest.empty();) {
    const char32_t character = nextCharacter(rest);
    FT_Face face = faces_->with(style.face, character);
    FT_Set_Char_Size(face, 0, FT_F26Dot6(style.size * 64), 72, 72);
    if (FT_Load_Char(face, character, FT_LOAD_NO_HINTING)) continue;
    width += float(face->glyph->linearHoriAdvance) / 65536 + style.spacing;
  }
  return std::max(0.f, width - style.spacing);
}

std::vector<std::string> Type::lines(const TextStyle& style, std::string_view text, float width) const {
  std::vector<std::string> lines;
  std::string line;
  const auto end = [&] {
    lines.push_back(std::move(line));
    line.clear();
  };
  for (size_t i = 0; i < text.size();) {
    if (text[i] == '\n') {
      end(), ++i;
      continue;
    }
    // A word with the blanks before it. Chinese and Japanese break between any two characters.
    size_t next = i;
    while (next < text.size() && text[next] == ' ') ++next;
    while (next < text.size() && text[next] != ' ' && text[next] != '\n') {
      std::string_view rest = text.substr(next);
      const char32_t character = nextCharacter(rest);
      next = text.size() - rest.size();
      if (character >= 0x2E80) break;
    }
    std::string_view word = text.substr(i, next - i);
    if (!line.empty() && this->width(style, line + std::string(word)) > width) {
      end();
      while (word.starts_with(' ')) word.remove_prefix(1);
    }
    line += word;
    i = next;
  }
  end();
  return lines;
}

float Type::fitting(const TextStyle& style, std::string_view text, float width, float height) const {
  if (!style.wraps) return std::min(1.f, width / std::max(1.f, this->width(style, text)));
  for (float part = 1; part > 0.4f; part -= 0.04f) {
    TextStyle smaller = style;
    smaller.size *= part;
    const std::vector<std::string> set = lines(smaller, text, width);
    float widest = 0;
    for (const std::string& line : set) widest = std::max(widest, this->width(smaller, line));
    if (float(set.size()) * smaller.size * kLine <= height + 2 && widest <= width + 1) return part;
  }
  return 0.4f;
}

void Type::draw(Canvas& canvas, TextStyle style, std::string_view text, Box box) const {
  if (text.empty()) return;
  if (style.fits || style.wraps) {
    const float part = fitting(style, text, box.width, box.height);
    style.size *= part, style.spacing *= part;
  }
  const std::vector<std::string> set =
      style.wraps ? lines(style, text, box.width) : std::vector<std::string>{std::string(text)};
  const float density = canvas.density(), line = style.size * kLine, all = line * float(set.size());
  float top = box.y;
  if (style.down == "center") top += (box.height - all) / 2;
  if (style.down == "bottom") top += box.height - all;

  const Ink colour = ink(style.colour);
  for (size_t i = 0; i < set.size(); ++i) {
    const std::string shown = style.capitals ? inCapitals(set[i]) : set[i];
    const float width = this->width(style, set[i]);
    float x = box.x;
    if (style.across == "center") x += (box.width - width) / 2;
    if (style.across == "right") x += box.width - width;
    const float baseline = top + line * float(i) + line * 0.5f + style.size * 0.36f;
    const int y = int(std::lround((baseline - canvas.corner().y) * density));
    const std::lock_guard lock(faces_->mutex);
    for (int pass = style.shadow > 0 ? 0 : 1; pass < 2; ++pass) {
      float pen = (x - canvas.corner().x) * density;
      for (std::string_view rest = shown; !rest.empty();) {
        const char32_t character = nextCharacter(rest);
        FT_Face face = faces_->with(style.face, character);
        FT_Set_Char_Size(face, 0, FT_F26Dot6(style.size * density * 64), 72, 72);
        if (FT_Load_Char(face, character, FT_LOAD_NO_HINTING)) continue;
        FT_GlyphSlot glyph = face->glyph;
        const float advance = float(glyph->linearHoriAdvance) / 65536 + style.spacing * density;
        FT_Outline_Translate(&glyph->outline, FT_Pos((pen - std::floor(pen)) * 64), 0);
        FT_Render_Glyph(glyph, FT_RENDER_MODE_NORMAL);
        const int left = int(std::floor(pen)) + glyph->bitmap_left;
        const int up = y - glyph->bitmap_top + (pass ? 0 : std::max(1, int(std::lround(density))));
        for (int v = 0; v < int(glyph->bitmap.rows); ++v)
          for (int u = 0; u < int(glyph->bitmap.width); ++u) {
            const float cover = float(glyph->bitmap.buffer[v * glyph->bitmap.pitch + u]) / 255;
            if (cover <= 0 || !canvas.picture().holds(left + u, up + v)) continue;
            lay(canvas.picture().at(left + u, up + v), pass ? colour : ink(0, style.shadow),
                std::pow(cover, 0.85f));
          }
        pen += advance;
      }
    }
  }
}

}  // namespace quennary
