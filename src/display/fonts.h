#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "display/fonts_face.h"

namespace quennary {

/// How one character is drawn: which face has it, and how far it moves the pen (in parts of the font size).
struct Glyph {
  Face* face = nullptr;  ///< null for invisible characters
  uint32_t index = 0;
  float advance = 0;
  bool bolder = false;  ///< synthetic bold, as there is no bold face
};

/// One weight of a font with its fallback chain: the first face that has a character draws it.
class Typeface {
 public:
  const Glyph& glyph(char32_t character) {
    if (character < common_.size() && common_[character].advance >= 0) [[likely]]
      return common_[character];
    return find(character);
  }
  float widestDigit();

 private:
  friend class Fonts;
  struct Choice {
    Face* face;
    bool bolder;
  };
  explicit Typeface(std::vector<Choice> faces);
  const Glyph& find(char32_t character);
  Glyph look(char32_t character) const;

  std::vector<Choice> faces_;
  std::vector<Glyph> common_;  // a cache; a negative advance marks an entry not looked up yet
  std::unordered_map<char32_t, Glyph> others_;
  float widestDigit_ = -1;
};

/// The fonts by name. A name stands for a chain of faces, so that one text can mix scripts; every chain falls
/// back on that of "text" and then on the built-in face. Bold faces are added under the same name; without
/// one, bold is synthesised.
class Fonts {
 public:
  static Fonts& shared();
  ~Fonts();

  /// Adds a face to the end of a name's chain. The bytes come from outside: false, with a log line, when they
  /// are no usable font. Collections hold several faces, one for each language.
  bool add(std::string_view name, std::string bytes, bool bold = false, int faceInFile = 0);
  void clear(std::string_view name);
  bool has(std::string_view name) const;

  /// Good until the version changes, as are the faces in its glyphs.
  Typeface& typeface(std::string_view name, bool bold);
  uint32_t version() const { return version_; }

  /// The most time one frame spends on drawing letters that were not needed before; what is left appears
  /// with the next ones. Only first pages of Chinese, Japanese and Korean come near it. Programs that look at
  /// single frames set it high.
  double secondsPerFrame = 0.004;
  /// Whether the language is Turkish, where the capital of i keeps its dot.
  bool dottedCapitals = false;

 private:
  struct Family {
    std::vector<std::unique_ptr<Face>> faces[2];  // regular, bold
    std::unique_ptr<Typeface> typefaces[2];
  };
  Fonts();
  void changed();

  std::map<std::string, Family, std::less<>> families_;
  Family builtIn_;
  uint32_t version_ = 1;
};

}  // namespace quennary
