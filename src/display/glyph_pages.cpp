#include "display/glyph_pages.h"

#include <algorithm>
#include <cmath>

#include "display/fonts.h"
#include "platform/window.h"

namespace quennary {
namespace {

constexpr int kColumn = 256, kSpot = 4;
constexpr size_t kMostPages = 32;
// In pictures, at about 60 a second.
constexpr uint64_t kTidyEvery = 600, kLongUnused = 3600, kShortlyUnused = 120;

uint64_t keyOf(uint32_t face, GlyphStyle style) {
  return uint64_t(face) << 32 | uint64_t(style.quarters) << 2 | uint64_t(style.bolder) << 1 |
         uint64_t(style.slanted);
}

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

Picture emptyPage() {
  Picture picture(GlyphPages::kSide, GlyphPages::kSide);
  for (int y = 0; y < kSpot; ++y) std::fill_n(picture.at(0, y), kSpot * 4, uint8_t(255));
  return picture;
}

}  // namespace

GlyphPages::~GlyphPages() { forget(); }

void GlyphPages::begin(const Renderer& renderer) {
  picture_ = renderer.picture();
  spent_ = 0;
  forKeeps_ = renderer.drawsIntoTexture();
  unhurried_ = forKeeps_ || Fonts::shared().secondsPerPicture > 1;
  if (picture_ % kTidyEvery) return;
  releaseUnused(kLongUnused);
  // Pages that hold nothing any more go, but the first.
  for (size_t i = 1; i < pages_.size(); ++i) {
    const bool empty = std::all_of(pages_[i].gaps.begin(), pages_[i].gaps.end(),
                                   [](const auto& gaps) { return gaps[0].height == kSide - kSpot; });
    if (pages_[i].texture && empty) pages_[i] = {};
  }
}

std::shared_ptr<GlyphSet> GlyphPages::set(const Face& face, GlyphStyle style) {
  std::shared_ptr<GlyphSet>& set = sets_[keyOf(face.id(), style)];
  if (!set) {
    set = std::make_shared<GlyphSet>();
    set->face_ = face.id();
    set->style_ = style;
  }
  set->lastUsed_ = picture_;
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
  if (!unhurried_ && spent_ >= Fonts::shared().secondsPerPicture) return nullptr;
  const double began = runningSeconds();
  GlyphSpot spot;
  if (face.draw(glyph, set.style_, phase, drawn_) && drawn_.width > 0 &&
      reserve(set, drawn_.width + 2, drawn_.height + 2, spot)) {
    spot.left = int16_t(drawn_.left), spot.top = int16_t(drawn_.top);
    spot.width = int16_t(drawn_.width), spot.height = int16_t(drawn_.height);
    upload(spot);
  }
  spent_ += runningSeconds() - began;
  return &set.spots_.emplace(key, spot).first->second;
}

void GlyphPages::upload(const GlyphSpot& spot) {
  part_.width = spot.width + 2, part_.height = spot.height + 2;
  part_.pixels.assign(size_t(part_.width) * size_t(part_.height) * 4, 0);
  for (int y = 0; y < spot.height; ++y)
    for (int x = 0; x < spot.width; ++x)
      std::fill_n(part_.at(x + 1, y + 1), 4,
                  weights()[drawn_.coverage[size_t(y) * size_t(spot.width) + size_t(x)]]);
  pages_[spot.page].texture->update(spot.x - 1, spot.y - 1, part_);
}

bool GlyphPages::reserve(GlyphSet& set, int width, int height, GlyphSpot& spot) {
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
  spot.page = strip->page;
  spot.x = uint16_t(strip->x + strip->used + 1), spot.y = uint16_t(strip->y + 1);
  strip->used = uint16_t(strip->used + width);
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

void GlyphPages::release(GlyphSet& set) {
  set.alive_ = false;
  for (const GlyphSet::Strip& strip : set.strips_) {
    std::vector<Gap>& gaps = pages_[strip.page].gaps[strip.x / kColumn];
    auto next = std::find_if(gaps.begin(), gaps.end(), [&](const Gap& gap) { return gap.y > strip.y; });
    next = gaps.insert(next, Gap{strip.y, strip.height});
    // Neighbouring gaps become one; those without height are what full columns are left with.
    for (auto gap = gaps.begin(); gap + 1 != gaps.end();)
      if (gap->y + gap->height == gap[1].y) {
        gap->height = uint16_t(gap->height + gap[1].height);
        gaps.erase(gap + 1);
      } else {
        ++gap;
      }
  }
}

bool GlyphPages::releaseUnused(uint64_t pictures) {
  return std::erase_if(sets_, [&](const auto& each) {
           GlyphSet& set = *each.second;
           // What this picture shows must stay, whatever the limit.
           if (set.lastUsed_ + pictures > picture_) return false;
           release(set);
           return true;
         }) > 0;
}

bool GlyphPages::addPage() {
  size_t index = 0;
  while (index < pages_.size() && pages_[index].texture) ++index;
  if (index >= kMostPages) return false;
  if (index == pages_.size()) pages_.emplace_back();
  Page& page = pages_[index];
  // Nothing is kept for the case that the graphics context is lost: what is still shown is drawn again.
  page.texture = TexturePage::create(emptyPage(), [this] {
    forget();
    return emptyPage();
  });
  page.texture->whiteX = page.texture->whiteY = kSpot / 2;
  for (auto& gaps : page.gaps) gaps.assign(1, Gap{kSpot, kSide - kSpot});
  return true;
}

void GlyphPages::forget() {
  for (auto& [key, set] : sets_) set->alive_ = false;
  sets_.clear();
  for (Page& page : pages_)
    for (auto& gaps : page.gaps) gaps.assign(1, Gap{kSpot, kSide - kSpot});
}

}  // namespace quennary
