#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "display/fonts.h"
#include "display/geometry.h"
#include "display/text_style.h"

namespace quennary {

/// How well a line ends behind a letter. Japanese has no blanks, so its lines end behind a phrase or at least
/// not within a word where that leaves no large gap.
enum class LineEnd : uint8_t { none, withinWord, betweenWords, behindPhrase };

/// A part of a text with a look of its own, as markup makes them.
struct TextSpan {
  size_t end = 0;  ///< the characters before this one, back to the end of the last span
  std::string font;
  float size = 0;
  bool bold = false, italic = false, underlined = false;
  std::optional<Rgb> color;  ///< else that of the whole text
};

/// Where each character of a text stands, in units. Two steps: set() finds the glyphs and their widths,
/// arrange() breaks and aligns the lines; a new box needs only the second. All memory is kept for the next
/// text, so that a label that changes all the time costs little.
class TextLayout {
 public:
  struct Letter {
    Face* face = nullptr;  ///< none for what is not drawn
    uint32_t glyph = 0;
    uint32_t span = 0;
    float x = 0;      ///< from the left of its line
    float width = 0;  ///< at full size, with what separates it from the next letter
    float inset = 0;  ///< where the glyph begins in it
    bool bolder : 1 = false, wide : 1 = false, blank : 1 = false, ends : 1 = false;
    LineEnd lineEnd = LineEnd::none;
  };
  struct Line {
    size_t first = 0, end = 0;  ///< characters, the final blanks or line end included
    float left = 0, top = 0, baseline = 0, width = 0, height = 0;
  };

  /// Spans may be empty: everything looks as the style says.
  void set(std::string_view text, const TextStyle& style, std::vector<TextSpan> spans = {});
  void arrange(const TextStyle& style, float boxWidth, float boxHeight);

  const std::vector<Letter>& letters() const { return letters_; }
  const std::vector<Line>& lines() const { return lines_; }
  const std::vector<TextSpan>& spans() const { return spans_; }  ///< at least one
  float width() const { return width_; }
  float height() const { return height_; }
  float scale() const { return scale_; }          ///< below 1 where the text was made to fit
  const Rect& bounds() const { return bounds_; }  ///< around all that is drawn, with some room to spare
  bool underlined() const { return underlined_; }

  /// The line that a caret before this character stands in, and how far from the line's left.
  size_t lineOf(size_t character) const;
  float offsetOf(size_t character) const;
  /// The nearest place for a caret in a line.
  size_t nearest(const Line& line, float x) const;

 private:
  void breakLines(float width, float spacing, float leading, bool full);
  void fillLastLine(float width, float spacing, float leading, bool full);
  void endLine(size_t first, size_t end, float spacing, float leading);
  bool fits(float width, float height) const;

  std::vector<Letter> letters_;
  std::vector<Line> lines_;
  std::vector<TextSpan> spans_;
  float width_ = 0, height_ = 0, scale_ = 1;
  Rect bounds_;
  bool brokenWord_ = false, underlined_ = false;
};

}  // namespace quennary
