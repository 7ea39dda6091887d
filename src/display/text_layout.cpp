#include "display/text_layout.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/utf8.h"

namespace quennary {
namespace {

// Parts of the font size. Every face gets the same lines, so that a label keeps its place whatever language
// it is in; capitals stand in the middle of them.
constexpr float kLine = 1.2f, kAscent = 0.955f;
constexpr float kSmallest = 0.5f;      // of what shrinks
constexpr float kLeastFilled = 0.25f;  // of a line that ends early to keep words together
constexpr float kLonely = 0.3f;        // of the longest line: a last line below that gets company
constexpr float kMostNarrowed = 0.3f;  // of the width, so that it does

/// Written without blanks: a line may end between any two of them.
bool ideographic(char32_t c) {
  return (c >= 0x2E80 && c < 0x3130) || (c >= 0x3190 && c < 0xA000) || (c >= 0xF900 && c < 0xFB00) ||
         (c >= 0xFE30 && c < 0xFE50) || (c >= 0xFF00 && c < 0xFFF0) || (c >= 0x20000 && c < 0x40000);
}

/// As broad as they are high, and evenly set: Korean too.
bool wide(char32_t c) {
  return ideographic(c) || (c >= 0x1100 && c < 0x1200) || (c >= 0x3130 && c < 0x3190) ||
         (c >= 0xAC00 && c < 0xD7B0);
}

bool oneOf(std::u32string_view list, char32_t c) { return list.find(c) != std::u32string_view::npos; }

bool neverFirst(char32_t c) {
  return oneOf(
      U"!%),.:;?]}"
      U"»’”…‥、。々〉》」』】〕〗〜・゛゜ーぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ！％），．：；？］｝",
      c);
}

bool neverLast(char32_t c) { return oneOf(U"$([{£¥«‘“〈《「『【〔〖＄（［｛￥", c); }

bool blank(char32_t c) {
  return c == ' ' || c == '\t' || c == 0x3000 || (c >= 0x2000 && c < 0x2007) || (c > 0x2007 && c < 0x200B);
}

bool hiragana(char32_t c) { return c >= 0x3041 && c < 0x30A0; }
bool katakana(char32_t c) { return c >= 0x30A0 && c < 0x3100 && c != U'・'; }
bool digit(char32_t c) { return c >= '0' && c <= '9'; }

/// How well a line ends between two characters that both can be seen.
LineEnd lineEndBetween(char32_t before, char32_t left, char32_t right) {
  if (!ideographic(left) && !ideographic(right)) {
    // After the hyphen of a compound word, not after a minus.
    const bool hyphen = left == '-' || left == 0x2013 || left == 0x2014;
    return hyphen && before && !blank(before) && right > '@' ? LineEnd::behindPhrase : LineEnd::none;
  }
  if (neverFirst(right) || neverLast(left)) return LineEnd::none;
  // Chinese has no better places than the ends of its sentences, and lines that end only there are ragged.
  const bool japanese = hiragana(before) || katakana(before);
  if (left == U'、' || (japanese && oneOf(U"。！？", left))) return LineEnd::behindPhrase;
  if (digit(left) || digit(right)) return LineEnd::withinWord;
  if (hiragana(right)) return LineEnd::withinWord;  // mostly a particle or an ending
  // What particles and endings end with; other hiragana before a character stand in compound verbs.
  if (hiragana(left))
    return oneOf(U"いうかがくぐすただつてでとなにねのはばぶへむもやよらるをん", left) ? LineEnd::behindPhrase
                                                                                      : LineEnd::withinWord;
  return katakana(left) != katakana(right) ? LineEnd::betweenWords : LineEnd::withinWord;
}

}  // namespace

void TextLayout::set(std::string_view text, const TextStyle& style, std::vector<TextSpan> spans) {
  letters_.clear();
  if (!spans.empty()) {
    spans_ = std::move(spans);
  } else {
    spans_.resize(1);
    spans_[0].font = style.font;
    spans_[0].size = style.size;
    spans_[0].bold = style.bold;
    spans_[0].italic = spans_[0].underlined = false;
    spans_[0].color.reset();
  }
  spans_.back().end = SIZE_MAX;
  underlined_ =
      std::any_of(spans_.begin(), spans_.end(), [](const TextSpan& span) { return span.underlined; });

  Fonts& fonts = Fonts::shared();
  const auto evenDigit = [&](char32_t c) { return style.evenDigits && digit(c); };
  Typeface* typeface = nullptr;
  uint32_t span = 0;
  char32_t before = 0, last = 0;
  size_t character = 0;
  bool sharpS = false;  // its first S is set
  while (!text.empty() || sharpS) {
    const bool spanBegins = !typeface || character >= spans_[span].end;
    if (spanBegins) {
      while (character >= spans_[span].end) ++span;
      typeface = &fonts.typeface(spans_[span].font, spans_[span].bold);
    }
    const float size = spans_[span].size;
    char32_t c = sharpS ? U'S' : nextCharacter(text);
    if (style.capitals) c = c == 'i' && fonts.dottedCapitals ? 0x130 : capital(c);
    sharpS = style.capitals && c == U'ß';  // AUSSEN, as in print
    if (sharpS) c = U'S';
    if (!sharpS) ++character;
    Letter letter{.span = span};
    if (c == '\n' || c == '\r' || c == 0x2028) {
      if (c == '\n' && last == '\r' && !letters_.empty()) letters_.back().ends = false;
      letter.ends = letter.blank = true;
    } else if (c == '\t') {
      letter.width = typeface->glyph(' ').advance * size * 4;
      letter.blank = true;
      letter.lineEnd = LineEnd::behindPhrase;
    } else {
      const Glyph& glyph = typeface->glyph(c);
      letter.face = glyph.face;
      letter.glyph = glyph.index;
      letter.bolder = glyph.bolder;
      letter.wide = wide(c);
      letter.width = glyph.advance * size + (glyph.advance > 0 ? style.spacing : 0);
      if (evenDigit(c)) {
        const float spare = (typeface->widestDigit() - glyph.advance) * size;
        letter.inset = spare / 2;
        letter.width += spare;
      }
      letter.blank = blank(c);
      if (letter.blank || c == 0x200B) letter.lineEnd = LineEnd::behindPhrase;
    }
    if (!letters_.empty()) {
      Letter& left = letters_.back();
      if (left.lineEnd == LineEnd::none && !left.ends && !letter.blank)
        left.lineEnd = lineEndBetween(before, last, c);
      // French sets blanks before ":" and inside « ».
      if (left.blank && (neverFirst(c) || neverLast(before))) left.lineEnd = LineEnd::none;
      if (left.face == letter.face && letter.face && !spanBegins && !letter.wide && !evenDigit(c) &&
          !evenDigit(last))
        left.width += letter.face->kerning(left.glyph, letter.glyph) * size;
    }
    letters_.push_back(letter);
    before = last;
    last = c;
  }
}

void TextLayout::arrange(const TextStyle& style, float boxWidth, float boxHeight) {
  const float wrapWidth = style.wrap && boxWidth > 0 ? boxWidth : 0;
  bool fullLines = false;
  const auto breakAt = [&](float scale) {
    scale_ = scale;
    const auto countLines = [&](bool full) {
      fullLines = full;
      breakLines(wrapWidth, style.spacing * scale, style.leading * scale, full);
      return lines_.size();
    };
    // Full lines only help where there are fewer of them.
    const size_t lines = countLines(false);
    if (!fits(boxWidth, boxHeight) && countLines(true) == lines) countLines(false);
  };
  breakAt(1);
  if (style.shrink && !fits(boxWidth, boxHeight)) {
    // In steps of half a unit, or a fortieth of large letters, so that shrunk texts share their glyphs.
    const float step = std::max(0.5f / std::max(style.size, 1.f), 0.025f);
    int low = 1, high = int((1 - kSmallest) / step);
    while (low < high) {
      const int middle = (low + high) / 2;
      breakAt(1 - float(middle) * step);
      if (fits(boxWidth, boxHeight))
        high = middle;
      else
        low = middle + 1;
    }
    breakAt(1 - float(low) * step);
  }
  if (wrapWidth > 0 && style.fillsEnd)
    fillLastLine(wrapWidth, style.spacing * scale_, style.leading * scale_, fullLines);

  const float across = boxWidth > 0 ? boxWidth : width_;
  const float spare = (boxHeight > 0 ? boxHeight : height_) - height_;
  const float down = style.vertical == Vertical::top      ? 0
                     : style.vertical == Vertical::middle ? spare / 2
                                                          : spare;
  for (Line& line : lines_) {
    line.left = style.align == Align::left     ? 0
                : style.align == Align::centre ? (across - line.width) / 2
                                               : across - line.width;
    line.top += down;
    line.baseline += down;
  }
  const float left = style.align == Align::left     ? 0
                     : style.align == Align::centre ? (across - width_) / 2
                                                    : across - width_;
  // Accents, slanted letters and shadows reach over the lines a little.
  bounds_ = Rect{left, down, width_, height_}.grown(height_ / float(lines_.size()) / 2 + 2);
}

bool TextLayout::fits(float width, float height) const {
  // A single line may be higher than its box: what counts there is that all of it can be read.
  return (width <= 0 || (width_ <= width + 0.01f && !brokenWord_)) &&
         (height <= 0 || lines_.size() < 2 || height_ <= height + 0.01f);
}

/// Full lines take as much as they can; others keep words and phrases together.
void TextLayout::breakLines(float width, float spacing, float leading, bool full) {
  lines_.clear();
  width_ = height_ = 0;
  brokenWord_ = false;
  size_t first = 0;                 // where the line began
  std::array<size_t, 4> ends = {};  // where it can end: the last place that is at least as good
  float x = 0;
  const auto note = [&](size_t i) {
    for (size_t good = 1; good <= size_t(letters_[i].lineEnd); ++good) ends[good] = i + 1;
  };
  const auto bestEnd = [&] {
    size_t best = ends[size_t(LineEnd::withinWord)];
    if (full) return best;
    for (const LineEnd good : {LineEnd::betweenWords, LineEnd::behindPhrase}) {
      const size_t end = ends[size_t(good)];
      if (end > first && letters_[end - 1].x + letters_[end - 1].width * scale_ > width * kLeastFilled)
        best = end;
    }
    return best;
  };
  for (size_t i = 0; i < letters_.size(); ++i) {
    Letter& letter = letters_[i];
    const float taken = letter.width * scale_;
    if (width > 0 && !letter.blank && x + taken - spacing > width + 0.01f && i > first) {
      const size_t chance = bestEnd();
      if (chance <= first) brokenWord_ = true;
      const size_t end = chance > first ? chance : i;
      endLine(first, end, spacing, leading);
      i = first = end;
      ends.fill(0);
      letters_[i].x = 0;
      x = letters_[i].width * scale_;
      note(i);
      continue;
    }
    letter.x = x;
    x += taken;
    note(i);
    if (letter.ends) {
      endLine(first, i + 1, spacing, leading);
      first = i + 1;
      x = 0;
    }
  }
  endLine(first, letters_.size(), spacing, leading);
}

/// Breaks the lines earlier, as far as that takes no further line.
void TextLayout::fillLastLine(float width, float spacing, float leading, bool full) {
  constexpr int kSteps = 8;
  const size_t lines = lines_.size();
  const auto lonely = [this] {
    const Line& last = lines_.back();
    return !letters_[last.first - 1].ends && last.width < width_ * kLonely;
  };
  if (lines < 2 || brokenWord_ || !lonely()) return;
  for (int step = 1; step <= kSteps; ++step) {
    breakLines(width * (1 - kMostNarrowed * float(step) / kSteps), spacing, leading, full);
    if (lines_.size() != lines || brokenWord_) break;
    if (!lonely()) return;
  }
  breakLines(width, spacing, leading, full);
}

void TextLayout::endLine(size_t first, size_t end, float spacing, float leading) {
  Line line{.first = first, .end = end};
  size_t seen = end;
  while (seen > first && letters_[seen - 1].blank) --seen;
  if (seen > first)
    line.width = std::max(0.f, letters_[seen - 1].x + letters_[seen - 1].width * scale_ - spacing);

  // An empty line is as high as what stands before it.
  float size = 0;
  for (size_t i = first; i < end; ++i)
    if (i == first || letters_[i].span != letters_[i - 1].span)
      size = std::max(size, spans_[letters_[i].span].size);
  if (first == end) size = spans_[first > 0 ? letters_[first - 1].span : 0].size;
  size *= scale_;
  line.height = size * kLine;
  line.top = lines_.empty() ? 0 : lines_.back().top + lines_.back().height + leading;
  line.baseline = line.top + size * kAscent;
  width_ = std::max(width_, line.width);
  height_ = line.top + line.height;
  lines_.push_back(line);
}

size_t TextLayout::lineOf(size_t character) const {
  const auto after = std::upper_bound(lines_.begin(), lines_.end(), character,
                                      [](size_t at, const Line& line) { return at < line.first; });
  return after == lines_.begin() ? 0 : size_t(after - lines_.begin()) - 1;
}

float TextLayout::offsetOf(size_t character) const {
  const Line& line = lines_[lineOf(character)];
  if (character < line.end) return letters_[character].x;
  if (line.end == line.first) return 0;
  const Letter& last = letters_[line.end - 1];
  return last.x + last.width * scale_;
}

size_t TextLayout::nearest(const Line& line, float x) const {
  for (size_t i = line.first; i < line.end; ++i)
    if (letters_[i].ends || x < letters_[i].x + letters_[i].width * scale_ / 2) return i;
  // Behind the last character of a line that was broken is the beginning of the next one.
  const bool last = line.end == letters_.size();
  return last || line.end == line.first ? line.end : line.end - 1;
}

}  // namespace quennary
