/*
 * Turns a laid-out text into quads and keeps them between frames, so that a repeated draw mostly
 * recolours them and writes vertices. draw() picks a scale, and runs place() if that differs from
 * scale_ or usable() turns the kept quads down. Then it sets matrix_ and exact_ for drawQuads()
 * and write(), and fills colors_, which quads look up by their span's index. The quads stay in
 * pixels of scale_, so moving or turning the text changes only the matrix.
 */
#include "display/glyph_run.h"

#include <algorithm>
#include <cmath>

namespace quennary {
namespace {

constexpr uint16_t kTexel = 64;                 // about a texel, as vertices count
constexpr float kSmallest = 4, kLargest = 200;  // sizes in pixels that glyphs are drawn in

bool same(float a, float b) { return std::abs(a - b) <= 1e-3f * b; }

/// Sizes are told apart by about one part in a hundred, no finer.
uint16_t quartersOf(float pixels) {
  // The result counts quarter pixels, in steps that widen with the size: 40.3 pixels fall under
  // step 2, so 80.6 rounds to 81 and gives 162, which is 40.5 pixels.
  const float size = std::clamp(pixels, kSmallest, kLargest);
  const int step = size < 32 ? 1 : size < 64 ? 2 : 4;
  return uint16_t(std::lround(size * 4 / float(step)) * step);
}

/// How many places between two pixels small letters can have, so that they stand evenly.
int phasesOf(uint16_t quarters, bool wide) { return wide || quarters > 224 ? 1 : quarters > 112 ? 2 : 4; }

}  // namespace

float GlyphRun::chooseScale(const GlyphPages& pages, const TextLayout& layout, float wanted) {
  const bool first = scale_ == 0, moves = !same(wanted, asked_);
  asked_ = wanted;
  // Notes the last frame in which the wanted scale changed. If that was frame 10, the text counts
  // as resting from frame 12 on and takes the wanted scale itself.
  if (moves) movedIn_ = pages.frameNumber();
  // Returning scale_ and not the nearly equal wanted matters: draw() compares with != and would
  // place everything again.
  if (same(wanted, scale_)) return scale_;
  if (pages.intoTexture()) return wanted;
  if (first) {
    // What has just appeared may be growing. If there are glyphs of nearly this size they do for a moment.
    const auto letter = std::find_if(layout.letters().begin(), layout.letters().end(),
                                     [](const TextLayout::Letter& each) { return each.face; });
    if (letter == layout.letters().end() || pages.unlimited()) return wanted;
    const TextSpan& span = layout.spans()[letter->span];
    const float size = span.size * layout.scale();
    const GlyphStyle style{quartersOf(size * wanted), letter->bolder, span.italic};
    const uint16_t there = pages.similar(*letter->face, style);
    // Works back from quarter pixels to a scale: for a size of 20 and 124 quarters, 31 pixels over
    // 20 give 1.55 where 1.5 was wanted.
    return there == 0 || there == style.quarters ? wanted : float(there) / 4 / size;
  }
  if (pages.frameNumber() >= movedIn_ + 2) return wanted;
  // Within this range the placed glyphs are just stretched. Beyond it the next power of 1.5
  // upwards is taken: 2 gives 2.25, which then holds between 1.35 and 2.925.
  if (wanted < scale_ * 1.3f && wanted > scale_ * 0.6f) return scale_;
  // On a long way only few sizes are drawn, the same ones for all texts.
  return std::pow(1.5f, std::ceil(std::log(wanted) / std::log(1.5f)));
}

// Living sets are reported through use() before the flags are looked at. complete_ is false when a
// glyph had no spot, so the text is placed again at its next draw, until none is missing.
bool GlyphRun::usable(GlyphPages& pages) const {
  for (const std::shared_ptr<GlyphSet>& set : sets_) {
    if (!set->alive()) return false;
    pages.use(*set);
  }
  return current_ && complete_ && pages_ == &pages;
}

void GlyphRun::draw(Renderer& renderer, const Look& look, const TextLayout& layout, Rgb color,
                    Shadow shadow) {
  const Matrix& m = look.matrix;
  const float wanted = m.scale();
  if (wanted <= 0 || !std::isfinite(wanted)) return;
  const Rect seen = m.around(layout.bounds()).common(renderer.clip());
  if (seen.empty()) return;

  GlyphPages& pages = GlyphPages::of(renderer);
  const float scale = chooseScale(pages, layout, wanted);
  if (!usable(pages) || scale != scale_) {
    scale_ = scale;
    place(pages, layout);
  }
  if (quads_.empty()) return;
  // Where the pixels match, the shift is rounded to whole ones, so a tx of 10.6 becomes 11.
  // Otherwise 1 / scale_ takes the quads back to units of the text before m applies.
  exact_ = m.upright() && m.a > 0 && same(m.a, scale_) && same(m.d, scale_);
  matrix_ = exact_ ? Matrix{1, 0, 0, 1, std::floor(m.tx + 0.5f), std::floor(m.ty + 0.5f)}
                   : m * Matrix{1 / scale_, 0, 0, 1 / scale_, 0, 0};

  findColors(look, layout, color, 0);
  shadow.alpha *= look.blend == Blend::add ? 0 : look.alpha;
  drawQuads(renderer, pages, look.blend, shadow);
  // What shines more than vertices can hold is added again.
  for (float less = 1; look.bright && less < std::max({look.red, look.green, look.blue}); ++less) {
    // With a red of 2.5 and a white span, the passes for less = 1 and 2 add 1.5 and 0.5. The empty
    // Shadow keeps the shadow to the first pass.
    findColors(look, layout, color, less);
    drawQuads(renderer, pages, Blend::add, {});
  }
}

void GlyphRun::findColors(const Look& look, const TextLayout& layout, Rgb color, float less) {
  colors_.clear();
  for (const TextSpan& span : layout.spans()) {
    Look own = look;
    own.multiply(span.color.value_or(color));
    if (less > 0) {
      own.red = std::max(0.f, own.red - less);
      own.green = std::max(0.f, own.green - less);
      own.blue = std::max(0.f, own.blue - less);
      own.blend = Blend::add;
    }
    colors_.push_back(own.color());
  }
}

void GlyphRun::drawQuads(Renderer& renderer, const GlyphPages& pages, Blend blend, const Shadow& shadow) {
  Look dark;
  dark.multiply(shadow.color);
  dark.alpha = shadow.alpha;
  const uint32_t shade = shadow.alpha > 0 ? dark.color() : 0;
  // When exact, a shadow moves by whole pixels and at least one, keeping its sign: 1 unit at scale
  // 0.4 gives 1, and -1 at 2.6 gives -3.
  const auto pixels = [this](float units) {
    if (!exact_ || std::abs(units) < 0.01f) return units * scale_;
    return std::copysign(std::max(1.f, std::round(std::abs(units) * scale_)), units);
  };
  const Point offset{pixels(shadow.offset.x), pixels(shadow.offset.y)};
  // Relies on place() having brought quads of one page together. Shadows are written first, so
  // that the letters of the same run cover them.
  for (size_t first = 0, end; first < quads_.size(); first = end) {
    end = first + 1;
    while (end < quads_.size() && quads_[end].page == quads_[first].page) ++end;
    const size_t count = end - first;
    Vertex* vertices = renderer.quads(pages.page(quads_[first].page), blend, shade ? 2 * count : count);
    if (shade) {
      write(vertices, first, count, offset, shade);
      vertices += 4 * count;
    }
    write(vertices, first, count, {}, 0);
  }
}

void GlyphRun::write(Vertex* v, size_t first, size_t count, Point offset, uint32_t shade) const {
  const Matrix& m = matrix_;
  for (size_t i = first; i < first + count; ++i, v += 4) {
    const Quad& quad = quads_[i];
    float x = quad.x + offset.x, y = quad.y + offset.y, width = quad.width, height = quad.height;
    uint16_t u = quad.u, t = quad.v, across = quad.across, high = quad.down;
    // A quad 10 wide becomes 12 and its texture range grows by kTexel on each side to match.
    // Underlines, whose across is 0, have no border and keep their size.
    if (!exact_ && across) {
      // Turned or stretched, the edge needs the empty border to fade into.
      x -= 1, y -= 1, width += 2, height += 2;
      u = uint16_t(u - kTexel), t = uint16_t(t - kTexel);
      across = uint16_t(across + 2 * kTexel), high = uint16_t(high + 2 * kTexel);
    }
    const uint32_t color = shade ? shade : colors_[quad.span];
    const float left = m.a * x + m.c * y + m.tx, top = m.b * x + m.d * y + m.ty;
    const float ax = m.a * width, ay = m.b * width, dx = m.c * height, dy = m.d * height;
    const uint16_t u1 = uint16_t(u + across), t1 = uint16_t(t + high);
    v[0] = {left, top, u, t, color};
    v[1] = {left + ax, top + ay, u1, t, color};
    v[2] = {left + ax + dx, top + ay + dy, u1, t1, color};
    v[3] = {left + dx, top + dy, u, t1, color};
  }
}

void GlyphRun::place(GlyphPages& pages, const TextLayout& layout) {
  quads_.clear();
  sets_.clear();
  pages_ = &pages;
  current_ = complete_ = true;
  GlyphSet* set = nullptr;
  const TextLayout::Letter* last = nullptr;
  uint16_t quarters = 0;
  bool onePage = true;
  for (const TextLayout::Line& line : layout.lines()) {
    const float left = std::round(line.left * scale_), baseline = std::round(line.baseline * scale_);
    for (size_t i = line.first; i < line.end; ++i) {
      const TextLayout::Letter& letter = layout.letters()[i];
      if (!letter.face || letter.blank) continue;
      // Letters that share face, span and bolder share a set. The bare pointer stays valid because
      // sets_ holds the shared one.
      if (!last || letter.face != last->face || letter.span != last->span || letter.bolder != last->bolder) {
        const TextSpan& span = layout.spans()[letter.span];
        quarters = quartersOf(span.size * layout.scale() * scale_);
        const std::shared_ptr<GlyphSet> found =
            pages.set(*letter.face, {quarters, letter.bolder, span.italic});
        if (std::find(sets_.begin(), sets_.end(), found) == sets_.end()) sets_.push_back(found);
        set = found.get();
      }
      last = &letter;
      const int phases = phasesOf(quarters, letter.wide);
      const float pen = left + (letter.x + letter.inset * layout.scale()) * scale_;
      // Rounds the pen to the nearest phase, then splits it into a whole pixel and a remainder in
      // quarters. With 4 phases, 10.6 gives 42 steps, pixel 10 and remainder 2. Left of 0, floor()
      // keeps the remainder from going negative: -0.3 gives pixel -1 and remainder 3.
      const int steps = int(std::floor(pen * float(phases) + 0.5f));
      const int pixel = int(std::floor(float(steps) / float(phases)));
      const GlyphSpot* spot =
          pages.spot(*set, *letter.face, letter.glyph, (steps - pixel * phases) * (4 / phases));
      if (!spot) complete_ = false;
      if (!spot || spot->width == 0) continue;
      onePage = onePage && (quads_.empty() || quads_[0].page == spot->page);
      quads_.push_back({float(pixel + spot->left), baseline - float(spot->top), float(spot->width),
                        float(spot->height), spot->u, spot->v, spot->across, spot->down, spot->page,
                        letter.span});
    }
    if (layout.underlined()) underline(layout, line);
  }
  if (!onePage)
    std::sort(quads_.begin(), quads_.end(), [](const Quad& a, const Quad& b) { return a.page < b.page; });
}

void GlyphRun::underline(const TextLayout& layout, const TextLayout::Line& line) {
  const std::vector<TextLayout::Letter>& letters = layout.letters();
  for (size_t i = line.first, end; i < line.end; i = end) {
    const uint32_t span = letters[i].span;
    for (end = i + 1; end < line.end && letters[end].span == span;) ++end;
    // The line borrows the page of the last quad, so one must exist. This also means that an
    // underline never brings in another page.
    if (!layout.spans()[span].underlined || quads_.empty()) continue;
    const float size = layout.spans()[span].size * layout.scale() * scale_;
    const float left = std::round((line.left + letters[i].x) * scale_);
    const TextLayout::Letter& last = letters[end - 1];
    const float right = std::round((line.left + last.x + last.width * layout.scale()) * scale_);
    const float y = std::round(line.baseline * scale_ + size * 0.11f);
    const uint16_t white = 2 * kTexel;
    quads_.push_back({left, y, right - left, std::max(1.f, std::round(size * 0.055f)), white, white, 0, 0,
                      quads_.back().page, span});
  }
}

}  // namespace quennary
