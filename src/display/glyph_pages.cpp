#include "display/glyph_pages.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "display/fonts.h"
#include "platform/window.h"

namespace quennary {
namespace {

constexpr int kColumn = 256, kSpot = 4;
constexpr size_t kMostPages = 32;
// In pictures, at about 60 a second.
constexpr uint64_t kTidyEvery = 600, kLongUnused = 3600, kShortlyUnused = 120, kUnheld = 30;

uint64_t keyOf(uint32_t face, GlyphStyle style) {
  return uint64_t(face) << 32 | uint64_t(style.quarters) << 2 | uint64_t(style.bolder) << 1 |
         uint64_t(style.slanted);
}

/// Places in a page as vertices count, and back.
uint16_t texelOf(int pixel) { return uint16_t(std::lround(double(pixel) * 65535 / GlyphPages::kSide)); }
int pixelOf(uint16_t texel) { return int(std::lround(double(texel) * GlyphPages::kSide / 65535)); }

/// Light letters on a dark ground look thinner than they are; a little more coverage gives them back their
/// weight.
const std::array<uint8_t, 256>& weights() {
  static const std::array<uint8_t, 256> table = [] {
    std::array<uint8_t, 256> made;
    for (size_t i = 0; i < made.size(); ++i)
      made[i] = uint8_t(std::lround(255 * std::pow(double(i) / 255, 0.85)));
    return made;
  }();
  return table;
}

/// A part of a page as the graphics system takes it: white, as opaque as the glyphs cover it.
Picture toPicture(const std::vector<uint8_t>& coverage, int x, int y, int width, int height) {
  Picture picture(width, height);
  for (int row = 0; row < height; ++row) {
    const uint8_t* const from = &coverage[size_t(y + row) * GlyphPages::kSide + size_t(x)];
    uint8_t* const to = picture.at(0, row);
    for (int i = 0; i < width * 4; ++i) to[i] = from[i / 4];
  }
  return picture;
}

}  // namespace

GlyphPages::~GlyphPages() {
  for (auto& [key, set] : sets_) set->alive_ = false;
}

void GlyphPages::begin(const Renderer& renderer) {
  const double now = runningSeconds();
  const double frame = renderer.frameNumber() == frameNumber_ + 1 ? now - began_ : 0;
  // Where frames are slow, words would have gaps for long.
  budget_ = std::max(Fonts::shared().secondsPerFrame, frame / 4);
  began_ = now;
  frameNumber_ = renderer.frameNumber();
  spent_ = 0;
  intoTexture_ = renderer.drawsIntoTexture();
  unlimited_ = intoTexture_ || Fonts::shared().secondsPerFrame > 1;
  if (frameNumber_ % kTidyEvery) return;
  releaseUnused(kLongUnused);
  emptyLastPage();
  // Pages that hold nothing any more go, but the first.
  const auto unused = [](const auto& gaps) { return gaps[0].height == kSide - kSpot; };
  for (size_t i = 1; i < pages_.size(); ++i)
    if (pages_[i].texture && std::ranges::all_of(pages_[i].gaps, unused)) pages_[i] = {};
}

/// What is left on the last page moves to gaps of those before it, or a few letters would keep all of it.
/// Texts see that their set is no longer alive, and find the glyphs at their new places.
void GlyphPages::emptyLastPage() {
  while (!pages_.empty() && !pages_.back().texture) pages_.pop_back();
  if (pages_.size() < 2) return;
  const size_t last = pages_.size() - 1;
  for (auto& [key, set] : sets_) {
    const auto moves = [last](const GlyphSet::Strip& strip) { return strip.page == last; };
    if (std::ranges::none_of(set->strips_, moves)) continue;
    const auto moved = std::make_shared<GlyphSet>(*set);
    set->alive_ = false;
    set = moved;
    for (GlyphSet::Strip& strip : set->strips_)
      if (moves(strip)) moveDown(*set, strip);
  }
}

void GlyphPages::moveDown(GlyphSet& set, GlyphSet::Strip& strip) {
  GlyphSet::Strip next{.height = strip.height, .used = strip.used};
  if (!findStrip(next)) return;
  if (next.page >= strip.page) return release(next);
  for (size_t row = 0; row < strip.height; ++row)
    std::copy_n(&pages_[strip.page].coverage[(strip.y + row) * kSide + strip.x], strip.used,
                &pages_[next.page].coverage[(next.y + row) * kSide + next.x]);
  fresh_.push_back({next.page, next.x, next.y, next.used, next.height});
  for (auto& [glyph, spot] : set.spots_) {
    const int across = pixelOf(spot.u) - strip.x, down = pixelOf(spot.v) - strip.y;
    if (spot.width == 0 || spot.page != strip.page || across < 0 || across >= strip.used || down < 0 ||
        down >= strip.height)
      continue;
    spot.page = next.page;
    spot.u = texelOf(next.x + across);
    spot.v = texelOf(next.y + down);
  }
  release(std::exchange(strip, next));
}

std::shared_ptr<GlyphSet> GlyphPages::set(const Face& face, GlyphStyle style) {
  std::shared_ptr<GlyphSet>& set = sets_[keyOf(face.id(), style)];
  if (!set) {
    set = std::make_shared<GlyphSet>();
    set->face_ = face.id();
    set->style_ = style;
  }
  set->lastUsed_ = frameNumber_;
  return set;
}

uint16_t GlyphPages::similar(const Face& face, GlyphStyle style) const {
  int best = 0, distance = style.quarters / 12 + 1;
  for (const auto& [key, set] : sets_) {
    const int away = std::abs(int(set->style_.quarters) - int(style.quarters));
    if (set->face_ == face.id() && away < distance && set->style_.bolder == style.bolder &&
        set->style_.slanted == style.slanted)
      best = set->style_.quarters, distance = away;
  }
  return uint16_t(best);
}

const GlyphSpot* GlyphPages::spot(GlyphSet& set, Face& face, uint32_t glyph, int phase) {
  const uint32_t key = glyph << 2 | uint32_t(phase);
  if (const auto found = set.spots_.find(key); found != set.spots_.end()) return &found->second;
  if (!unlimited_ && spent_ >= budget_) return nullptr;
  const double began = runningSeconds();
  GlyphSpot spot;
  if (face.draw(glyph, set.style_, phase, drawn_) && drawn_.width > 0) place(set, spot);
  spent_ += runningSeconds() - began;
  return &set.spots_.emplace(key, spot).first->second;
}

void GlyphPages::keep(size_t page, int x, int y) {
  const int width = drawn_.width + 2, height = drawn_.height + 2;
  uint8_t* row = &pages_[page].coverage[size_t(y) * kSide + size_t(x)];
  for (int line = 0; line < height; ++line, row += kSide) {
    std::fill_n(row, width, uint8_t(0));
    if (line == 0 || line == height - 1) continue;
    const uint8_t* from = &drawn_.coverage[size_t(line - 1) * size_t(drawn_.width)];
    for (int column = 0; column < drawn_.width; ++column) row[column + 1] = weights()[from[column]];
  }
  // Glyphs of one strip follow each other, and go up as one part.
  const auto before = std::find_if(fresh_.rbegin(), fresh_.rend(), [&](const Fresh& each) {
    return each.page == page && each.y == y && each.x + each.width == x;
  });
  if (before == fresh_.rend()) return fresh_.push_back({page, x, y, width, height});
  before->width += width;
  before->height = std::max(before->height, height);
}

void GlyphPages::uploadFresh() {
  for (const Fresh& part : fresh_) {
    const Page& page = pages_[part.page];
    if (page.texture)
      page.texture->update(part.x, part.y, toPicture(page.coverage, part.x, part.y, part.width, part.height));
  }
  fresh_.clear();
}

bool GlyphPages::place(GlyphSet& set, GlyphSpot& spot) {
  const int width = drawn_.width + 2, height = drawn_.height + 2;
  if (width > kColumn || height > kSide / 2) return false;
  // A few heights for each set, so that full stops do not take the room of capitals.
  const int step = std::max(4, int(set.style_.quarters) / 16), rounded = (height + step - 1) / step * step;
  auto strip = std::find_if(set.strips_.begin(), set.strips_.end(), [&](const GlyphSet::Strip& each) {
    return each.height == rounded && each.used + width <= kColumn;
  });
  if (strip == set.strips_.end()) {
    GlyphSet::Strip next{.height = uint16_t(rounded)};
    // A set that is out of use makes room sooner than another page is begun.
    if (!findStrip(next) && !(releaseUnused(kShortlyUnused) && findStrip(next)) &&
        !((addPage() || releaseUnused(1)) && findStrip(next)))
      return false;
    strip = set.strips_.insert(strip, next);
  }
  const int x = strip->x + strip->used, y = strip->y;
  strip->used = uint16_t(strip->used + width);
  keep(strip->page, x, y);

  spot = {.left = int16_t(drawn_.left),
          .top = int16_t(drawn_.top),
          .width = int16_t(drawn_.width),
          .height = int16_t(drawn_.height),
          .u = texelOf(x + 1),
          .v = texelOf(y + 1),
          .across = uint16_t(texelOf(x + 1 + drawn_.width) - texelOf(x + 1)),
          .down = uint16_t(texelOf(y + 1 + drawn_.height) - texelOf(y + 1)),
          .page = strip->page};
  return true;
}

bool GlyphPages::findStrip(GlyphSet::Strip& strip) {
  for (size_t page = 0; page < pages_.size(); ++page)
    for (size_t column = 0; pages_[page].texture && column < pages_[page].gaps.size(); ++column)
      for (Gap& gap : pages_[page].gaps[column])
        if (gap.height >= strip.height) {
          strip.page = uint8_t(page);
          strip.x = uint16_t(column * kColumn), strip.y = gap.y;
          gap.y = uint16_t(gap.y + strip.height), gap.height = uint16_t(gap.height - strip.height);
          return true;
        }
  return false;
}

void GlyphPages::release(const GlyphSet::Strip& strip) {
  // Turned or growing letters are drawn with what lies beside them, which others may not fill entirely.
  for (size_t row = 0; row < strip.height; ++row)
    std::fill_n(&pages_[strip.page].coverage[(strip.y + row) * kSide + strip.x], strip.used, uint8_t(0));
  if (strip.used > 0) fresh_.push_back({strip.page, strip.x, strip.y, strip.used, strip.height});
  std::vector<Gap>& gaps = pages_[strip.page].gaps[strip.x / kColumn];
  const auto next = std::find_if(gaps.begin(), gaps.end(), [&](const Gap& gap) { return gap.y > strip.y; });
  gaps.insert(next, Gap{strip.y, strip.height});
  // Neighbouring gaps become one; those without height are what full columns are left with.
  for (auto gap = gaps.begin(); gap + 1 != gaps.end();)
    if (gap->y + gap->height == gap[1].y) {
      gap->height = uint16_t(gap->height + gap[1].height);
      gaps.erase(gap + 1);
    } else {
      ++gap;
    }
}

bool GlyphPages::releaseUnused(uint64_t pictures) {
  return std::erase_if(sets_, [&](const auto& each) {
           GlyphSet& set = *each.second;
           // Those that no text holds belonged to a window that has closed, or to numbers that are soon there
           // again. What this frame shows must stay, whatever the limit.
           const uint64_t rest = each.second.use_count() > 1 ? pictures : std::min(pictures, kUnheld);
           if (set.lastUsed_ + rest > frameNumber_) return false;
           set.alive_ = false;
           for (const GlyphSet::Strip& strip : set.strips_) release(strip);
           return true;
         }) > 0;
}

bool GlyphPages::addPage() {
  size_t index = 0;
  while (index < pages_.size() && pages_[index].texture) ++index;
  if (index >= kMostPages) return false;
  if (index == pages_.size()) pages_.emplace_back();
  Page& page = pages_[index];
  page.coverage.assign(size_t(kSide) * kSide, 0);
  for (size_t y = 0; y < kSpot; ++y) std::fill_n(&page.coverage[y * kSide], kSpot, uint8_t(255));
  for (auto& gaps : page.gaps) gaps.assign(1, Gap{kSpot, kSide - kSpot});
  const auto refill = [this, index] { return toPicture(pages_[index].coverage, 0, 0, kSide, kSide); };
  page.texture = TexturePage::create(refill(), refill);
  page.texture->whiteX = page.texture->whiteY = kSpot / 2;
  return true;
}

}  // namespace quennary
